#include "Classes/Logic/GuildDomain/GuildShop.h"

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/Say.h"

PerAccount<GuildPurchases> playerGuildPurchases{PlayerHub::Clear::GuildShop};

int GuildPurchases::GetGuildShopItemBuyNum(uint16_t good) const {
    const auto bought = m_bought.find(good);
    return bought == m_bought.end() ? 0 : bought->second;
}

void GuildPurchases::Server_RespGuildShopDB(const MSG_RESP_GUILD_SHOP_DB& m) {
    for (const auto& good : Message::entries(m.goods, m.count)) m_bought[good.good] = good.times;
    changed();
}

void GuildPurchases::Server_RespGuildShopBuy(const MSG_RESP_GUILD_SHOP_BUY& m) {
    constexpr uint32_t textTooPoor = 115124, textBought = 115125;
    using Answer = MSG_RESP_GUILD_SHOP_BUY;
    switch (Answer::Result(m.result)) {
        case Answer::Done:
            m_bought[m.good] = m.times;
            say(textBought);
            break;
        case Answer::TooPoor: say(textTooPoor); break;
    }
    changed();
}

void InstallGuildShop() {
    GuildPurchases* shop = &*playerGuildPurchases;
    PlayerHub::on(PlayerHub::Daily::GuildShop, [=] {
        *shop = {};
        GuildPurchases::changed();
    });
    Messages::on(*shop, &GuildPurchases::Server_RespGuildShopDB);
    Messages::on(*shop, &GuildPurchases::Server_RespGuildShopBuy);
}
