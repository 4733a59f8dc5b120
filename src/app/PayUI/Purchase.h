#pragma once

struct PayRow;

// Buying a product with money: through the phone's store, or in a development build by a test request that charges
// nothing. Either way the goods come from the game server, as SPaySuccess.
namespace Purchase {

// In the money of the edition. The table names won, and st_const_data what each of its prices is in yen and in yuan.
int priceOf(const PayRow& product);

bool isTest();
bool isUnderWay();
// Does nothing while another is under way.
void start(const PayRow& product);
// A store need not tell when the player has left it.
void stopWaiting();

}  // namespace Purchase
