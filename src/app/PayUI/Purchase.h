#pragma once

struct PayRow;

// Buying a product with money: through the phone's store, or in a development build by a test request that charges
// nothing. Either way the goods come from the game server, as SPaySuccess.
namespace Purchase {

bool isTest();
bool isUnderWay();
// Does nothing while another is under way.
void start(const PayRow& product);

}  // namespace Purchase
