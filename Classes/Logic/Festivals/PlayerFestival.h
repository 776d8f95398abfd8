// Festivals: for some days things, money or heroes can be swapped in the Fair Tent. Several may run at once.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "Classes/Platform/base/Signal.h"

class FormBase;

class PlayerFestival {
public:
    using Festival = MSG_RESP_FESTIVAL_INFO;
    bool IsOpen() const;
    const std::vector<Festival>& festivals() const { return m_festivals; }  // in their order
    // Null, or 0, for what isn't there.
    const Festival* GetFestivalInfo(int festival) const;
    const Festival* GetFestivalInfoOpen() const;  // one with some time left, if there is one
    float GetSurplusTime(int festival) const;     // seconds
    const FestivalExchange* GetFestivalExchange(int festival, int exchange) const;
    int GetFestivalExchangeNum(int festival, int exchange) const;

    // What the player has of a kind of cost. He never has enough of whole heroes and pets.
    static int64_t GetFestivalResNum(const Goods& cost);
    static bool IsEnoughCoin(const Goods& cost);
    static int GetPlayerResType(int type);  // the kind of resource; 0: none
    // How much more of a reward the player can have; -1: as much as he likes.
    static int64_t roomFor(const Goods& reward);
    // Lists of costs and rewards end at the first that isn't.
    static bool IsFestivalResItem(const Goods& slot);
    static std::vector<Goods> filled(const FestivalGoods (&slots)[5]);
    // Some festival wants it.
    bool IsFestivalItemValid(uint16_t item) const;

    // Checks and sends it; the screen is shown again after questions. False, and nothing has happened, when
    // it isn't possible.
    bool MyRequestFestivalExchange(int festival, int exchange, int count,
                                   const std::vector<uint32_t>& heroes = {}, FormBase* screen = nullptr);

    void UpdateFestivalBuilding() const;
    // Whoever hasn't heard of this festival is led to it. True when he is.
    bool CheckFestivalGuide() const;

    // What the last battle has brought; 0: nothing. It is shown once.
    uint16_t battleItem() const { return m_battleItem; }
    void CleanFestivalBattleItemEvent() { m_battleItem = 0; }

    void Update(float seconds);
    void clear(bool newUser);
    void itemCounted(uint16_t item);
    void Server_RespFestivalInfo(const Festival& message);
    void Server_RespFestivalExchange(const MSG_RESP_FESTIVAL_EXCHANGE& message);
    void Server_RespFestivalBattleItem(const MSG_RESP_FESTIVAL_BATTLE_ITEM& message);

    static inline Signal<> changed, swapped, emptied;

private:
    bool fits(const FestivalExchange& exchange, int count, FormBase* screen) const;
    void giveBack();
    void countExchange(const MSG_RESP_FESTIVAL_EXCHANGE& m);

    std::vector<Festival> m_festivals, m_coming;  // the latter until their last has come
    std::map<int, float> m_left;
    std::map<uint16_t, uint16_t> m_taken;  // things that are paid before the answer; what there was of them
    bool m_taking = false;
    uint16_t m_battleItem = 0;
};

extern PerAccount<PlayerFestival> playerFestivals;
