// Festivals: for some days the player can swap items, resources or heroes in the Fair Tent. Several festivals
// may run at once.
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
    const std::vector<Festival>& festivals() const { return m_festivals; }  // sorted by `order`
    // These return null or 0 if nothing is found. No exchange is found while no festival is open.
    const Festival* GetFestivalInfo(int festival) const;
    const Festival* GetFestivalInfoOpen() const;  // the first open one with a minute left, or the last one
    float GetSurplusTime(int festival) const;     // seconds
    const FestivalExchange* GetFestivalExchange(int festival, int exchange) const;
    int GetFestivalExchangeNum(int festival, int exchange) const;

    // How much the player has of a cost. `IsEnoughCoin` is false for kinds that can't be a cost, such as
    // whole heroes.
    static int64_t GetFestivalResNum(const Goods& cost);
    static bool IsEnoughCoin(const Goods& cost);
    static int GetPlayerResType(int type);  // a kind of `Resource`; 0: none, or sparks or pledges
    // How much more of a reward the player can hold; -1: no limit is checked.
    static int64_t roomFor(const Goods& reward);
    // Whether an entry of a list of costs or rewards is used. The first unused one ends the list.
    static bool IsFestivalResItem(const Goods& slot);
    static std::vector<Goods> filled(const FestivalGoods (&slots)[5]);
    // Whether one of `festivals` takes this item as a cost. Festivals that take heroes don't count. False
    // while no festival is open.
    bool IsFestivalItemValid(uint16_t item) const;

    // Checks a swap and requests it; `screen` opens again after a question. False if it isn't possible: then
    // nothing is sent.
    bool MyRequestFestivalExchange(int festival, int exchange, int count,
                                   const std::vector<uint32_t>& heroes = {}, FormBase* screen = nullptr);

    void UpdateFestivalBuilding() const;
    // Starts the guide to the festival if the player hasn't seen it yet. True if it has started.
    bool CheckFestivalGuide() const;

    // A festival item that was found in a battle and isn't shown yet; 0: none.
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

    std::vector<Festival> m_festivals, m_coming;  // `m_coming`: the new list until it is complete
    std::map<int, float> m_left;
    std::map<uint16_t, uint16_t> m_taken;  // items taken before the answer, and their old counts
    bool m_taking = false;
    uint16_t m_battleItem = 0;
};

extern PerAccount<PlayerFestival> playerFestivals;
