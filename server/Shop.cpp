// The sparks that the store sells, and the delivery of all its products.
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

struct Product {
    int id;
    const char *name, *price, *prices;  // `price`: in dollars; `prices`: in other currencies
    int sparks, extra;                  // `extra`: further sparks, for free
};
constexpr Product products[] = {
    {1, "A Handful of Sparks", "0.99", "EUR:0.99|GBP:0.89", 100, 0},
    {2, "A Pocket of Sparks", "4.99", "EUR:4.99|GBP:4.49", 500, 50},
    {3, "A Hat of Sparks", "19.99", "EUR:19.99|GBP:17.99", 2'000, 400},
};

std::string list(World&, Query&) {
    std::string text;
    for (const Product& p : products)
        text += std::string(text.empty() ? "[" : ",") + R"({"pc_id":")" + std::to_string(p.id) +
                R"(","pc_name":")" + p.name + R"(","pc_point":")" + std::to_string(p.sparks) +
                R"(","pc_free_point":")" + std::to_string(p.extra) + R"(","pc_flag":"0","pcc_price_usd":")" +
                p.price + R"(","pcc_price_cfg":")" + p.prices + R"("})";
    return text + "]";
}

std::string buy(World& world, Query& query) {
    Account* buyer = world.find(std::atoll(query["user"].c_str()));
    const int wanted = std::atoi(query["product"].c_str());
    if (!buyer) return {};
    if (wanted == SeasonProduct) {
        put(*buyer, CallingCard, SeasonCards);
        return "sold";
    }
    for (const Product& product : products) {
        if (product.id != wanted) continue;
        earn(*buyer, Sparks, product.sparks + product.extra);
        buyer->send(MSG_RESP_CHARGESUCCEED{{}, product.sparks + product.extra});
        countBoughtSparks(*buyer, product.sparks);
        return "sold";
    }
    return sellGift(*buyer, wanted) || sellLimitedPack(*buyer, wanted) || sellTinPig(*buyer, wanted) ? "sold"
                                                                                                     : "";
}

// The award for VIP players. It is always refused, since nobody is one here.
void refuseAward(Account& me) {  // message 1035
    me.send(MSG_RESP_GAINVIPAWARD{.head = {}, .refused = MSG_RESP_GAINVIPAWARD::NoVipLevel, .hero = -1});
}

}  // namespace

void InstallShop() {
    onPage("/cashshop", list);
    onPage("/buy", buy);
    on(1035, refuseAward);
}

}  // namespace sample
