#pragma once

struct PayRow;

// Buys products with money: through the phone's store, or in a development build by a test request that charges
// nothing. Either way the goods come from the game server, as SPaySuccess.
namespace Purchase {

// The price in the edition's currency. The products' table has it in won; st_const_data has the same price in yen and
// in yuan.
int priceOf(const PayRow& product);

bool isTest();
bool isUnderWay();
// Does nothing while another purchase is under way.
void start(const PayRow& product);
// Gives up waiting for the purchase that is under way, as a store need not report that the player has left it.
void stopWaiting();

}  // namespace Purchase
