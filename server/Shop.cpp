// The sparks that the store sells for real money, and the delivery of all its products.
#include <cstdlib>
#include <string>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/VipMessages.h"
#include "server/Activity.h"
#include "server/Feature.h"
#include "server/Gifts.h"
#include "server/Heroes.h"
#include "server/Pages.h"

namespace sample {

namespace {

// Sparks that the store sells. Its other products are sold by the features that deliver them.
struct Product {
    int id;
    const char *name, *dollars, *otherPrices;
    int sparks, freeSparks = 0;
};
constexpr Product products[] = {
    {.id = 1,
     .name = "A Handful of Sparks",
     .dollars = "0.99",
     .otherPrices = "EUR:0.99|GBP:0.89",
     .sparks = 100},
    {.id = 2,
     .name = "A Pocket of Sparks",
     .dollars = "4.99",
     .otherPrices = "EUR:4.99|GBP:4.49",
     .sparks = 500,
     .freeSparks = 50},
    {.id = 3,
     .name = "A Hat of Sparks",
     .dollars = "19.99",
     .otherPrices = "EUR:19.99|GBP:17.99",
     .sparks = 2'000,
     .freeSparks = 400},
};

// The page with all products with sparks, as JSON.
std::string list(World&, Query&) {
    std::string text;
    for (const Product& p : products)
        text += std::string(text.empty() ? "[" : ",") + R"({"pc_id":")" + std::to_string(p.id) +
                R"(","pc_name":")" + p.name + R"(","pc_point":")" + std::to_string(p.sparks) +
                R"(","pc_free_point":")" + std::to_string(p.freeSparks) +
                R"(","pc_flag":"0","pcc_price_usd":")" + p.dollars + R"(","pcc_price_cfg":")" +
                p.otherPrices + R"("})";
    return text + "]";
}

// Like the functions of other features that sell something, these two return false if they don't sell this
// product.
bool sellCallingCards(Account& buyer, int product) {
    if (product != SeasonProduct) return false;
    put(buyer, CallingCard, SeasonCards);
    return true;
}

bool sellSparks(Account& buyer, int product) {
    const auto* sold = std::ranges::find(products, product, &Product::id);
    if (sold == std::end(products)) return false;
    const int sparks = sold->sparks + sold->freeSparks;
    earn(buyer, Sparks, sparks);
    buyer.send(MSG_RESP_CHARGESUCCEED{.sparks = sparks});
    countBoughtSparks(buyer, sold->sparks);
    return true;
}

// The page that a store opens after a payment. It returns "sold" if the player got the product.
std::string buy(World& world, Query& query) {
    Account* buyer = world.find(std::atoll(query["user"].c_str()));
    const int product = std::atoi(query["product"].c_str());
    const bool sold = buyer && (sellCallingCards(*buyer, product) || sellSparks(*buyer, product) ||
                                sellGift(*buyer, product) || sellLimitedPack(*buyer, product) ||
                                sellTinPig(*buyer, product));
    return sold ? "sold" : "";
}

// The award for VIP players. It is always refused, since nobody is one here.
void refuseAward(Account& me) {  // message 1035
    me.send(MSG_RESP_GAINVIPAWARD{.refused = MSG_RESP_GAINVIPAWARD::NoVipLevel, .hero = -1});
}

}  // namespace

void InstallShop() {
    onPage("/cashshop", list);
    onPage("/buy", buy);
    on(1035, refuseAward);
}

}  // namespace sample
