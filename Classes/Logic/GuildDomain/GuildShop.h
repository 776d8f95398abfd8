// How often the player has bought each good of his guild's shop today.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_GUILD_SHOP_BUY;
struct MSG_RESP_GUILD_SHOP_DB;

class GuildPurchases {
public:
    static inline Signal<> changed;  // also sent when a new day begins

    int GetGuildShopItemBuyNum(uint16_t good) const;  // `good`: a row of `T_Consortia_Good_Info`
    void Server_RespGuildShopDB(const MSG_RESP_GUILD_SHOP_DB& message);
    void Server_RespGuildShopBuy(const MSG_RESP_GUILD_SHOP_BUY& message);

private:
    std::map<uint16_t, uint16_t> m_bought;  // how often the player has bought each good
};

extern PerAccount<GuildPurchases> playerGuildPurchases;
