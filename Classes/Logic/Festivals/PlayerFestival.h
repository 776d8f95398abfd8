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

    // --- Current festivals. Parameters named `festival` and `exchange` are ids.
    bool IsOpen() const;                                                    // whether any festival is open
    const std::vector<Festival>& festivals() const { return m_festivals; }  // sorted by `order`
    // These return null or 0 if nothing is found. No exchange is found while no festival is open.
    const Festival* GetFestivalInfo(int festival) const;
    const Festival* GetFestivalInfoOpen() const;  // the first open one with a minute left, or the last one
    float GetSurplusTime(int festival) const;     // seconds until it ends
    const FestivalExchange* GetFestivalExchange(int festival, int exchange) const;
    // How often the player has made this exchange.
    int GetFestivalExchangeNum(int festival, int exchange) const;

    // --- Costs and rewards
    // How much the player has of a cost. `IsEnoughCoin` is false for kinds that can't be a cost, such as
    // whole heroes.
    static int64_t GetFestivalResNum(const Goods& cost);
    static bool IsEnoughCoin(const Goods& cost);
    // Returns the `Resource::Kind` of an `E_RewardType`; 0: it is no resource, or sparks or pledges.
    static int GetPlayerResType(int type);
    // How much more of a reward the player can hold; -1: no limit is checked.
    static int64_t roomFor(const Goods& reward);
    // Whether an entry of a list of costs or rewards is used. The first unused one ends the list.
    static bool IsFestivalResItem(const Goods& slot);
    static std::vector<Goods> filled(const FestivalGoods (&slots)[5]);  // the used entries
    // Whether one of `festivals` takes this item as a cost. Festivals that take heroes don't count. False
    // while no festival is open.
    bool IsFestivalItemValid(uint16_t item) const;

    // Requests a swap, `count` times. `heroes`: ids of the heroes whom the player gives away. If his bag has
    // no cell for a reward, it offers more cells, and shows `screen` again afterwards. Returns false if
    // nothing was sent.
    bool MyRequestFestivalExchange(int festival, int exchange, int count,
                                   const std::vector<uint32_t>& heroes = {}, FormBase* screen = nullptr);

    // --- In the town
    void UpdateFestivalBuilding() const;  // shows the Fair Tent while a festival is open
    // Starts the guide to the festival if the player hasn't seen it yet. True if it has started.
    bool CheckFestivalGuide() const;

    // --- After battles
    // A festival item that was found in a battle and isn't shown yet; 0: none.
    uint16_t battleItem() const { return m_battleItem; }
    void CleanFestivalBattleItemEvent() { m_battleItem = 0; }

    // --- Events
    void Update(float seconds);       // counts the times down; when a festival ends, requests the list anew
    void clear(bool newUser);         // called by `PerAccount`; `newUser` makes no difference
    void itemCounted(uint16_t item);  // called whenever the count of an item in the bag has changed
    void Server_RespFestivalInfo(const Festival& message);
    void Server_RespFestivalExchange(const MSG_RESP_FESTIVAL_EXCHANGE& message);
    void Server_RespFestivalBattleItem(const MSG_RESP_FESTIVAL_BATTLE_ITEM& message);

    static inline Signal<> changed;  // a new list of festivals has arrived
    static inline Signal<> swapped;  // the server has made a swap
    static inline Signal<> emptied;  // a login is about to clear the festivals

private:
    // Whether the player can hold the rewards of `count` swaps. If not, it shows a message.
    bool hasRoomFor(const FestivalExchange& exchange, int count, FormBase* screen) const;
    void takeItems(const std::vector<Goods>& costs, int count);
    void giveBack();                                       // undoes `takeItems`
    void storeTimes(const MSG_RESP_FESTIVAL_EXCHANGE& m);  // how often the player has made this exchange

    std::vector<Festival> m_festivals, m_coming;  // `m_coming`: the new list until it is complete
    std::map<int, float> m_left;                  // seconds until each festival ends, by id
    // The items that were taken for a swap before the server's answer, and how many the player had before.
    std::map<uint16_t, uint16_t> m_heldBefore;
    bool m_isTaking = false;  // `takeItems` is changing the counts, so `itemCounted` ignores them
    uint16_t m_battleItem = 0;
};

extern PerAccount<PlayerFestival> playerFestivals;
