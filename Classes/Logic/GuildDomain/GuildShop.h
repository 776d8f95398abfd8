// What the player has bought in his guild's shop today, by the goods' numbers.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"

class Message;

class GuildPurchases {
public:
    int GetGuildShopItemBuyNum(uint16_t good) const;
    void Server_RespGuildShopDB(const Message& message);
    void Server_RespGuildShopBuy(const Message& message);

private:
    std::map<uint16_t, uint16_t> m_bought;
};

extern PerAccount<GuildPurchases> playerGuildPurchases;

void InstallGuildShop();
