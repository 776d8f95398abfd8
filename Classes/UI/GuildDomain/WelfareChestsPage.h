// The welfare house's page with chests, which members get when they have done enough together. Each
// member collects his own.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"

class ConsortiaWelfareHouseFrame;
class D_Canvas;

class WelfareChestsPage {
public:
    explicit WelfareChestsPage(ConsortiaWelfareHouseFrame* house) : m_house(house) {}

    void attach();                            // called once, when the house's layout is loaded
    void setText();                           // also called after a change of language
    void clear();                             // empties the page until the server has answered again
    void update(float seconds, bool isOpen);  // removes chests that expire; `isOpen`: the page is chosen
    void hideHint();                          // the hint is shown after a tap on the next chest

    bool isEmpty() const { return m_chests.empty(); }              // also true before the server has answered
    bool allTaken() const { return m_known && m_chests.empty(); }  // false before the server has answered

    void ShowBoxList(const MSG_RESP_DOMAIN_GUILDCHEST& m);
    void RespDomainBroadcast(const MSG_RESP_DOMAIN_BROADCAST& m);  // if a chest was earned, adds it
    void showMakers(const MSG_RESP_DOMAIN_CHEST_RANK& m);  // shows who has done the most for the chests today
    void taken();                                          // the player has got all chests
    void enableButton();  // enables the button that collects the chests, if there are any

private:
    struct DomainBoxInfo {
        float seconds;  // until the chest expires
        uint16_t id;
        uint8_t kind;  // as in `DomainChest`
    };
    void add(const DomainChest& chest);
    // The arguments are as in MSG_RESP_DOMAIN_GUILDCHEST.
    void showProgress(int progress, int level, int percent);
    void showCoolDown();  // shows the time until more chests can be earned, or the number of today's chests
    void showChests();
    std::vector<ItemInfo> parcels() const;  // the chests as items of the bag
    void _GetboxClick();

    ConsortiaWelfareHouseFrame* m_house;
    D_Canvas* m_page = nullptr;
    D_Canvas* m_info = nullptr;           // the part of the page with the guild's progress
    std::vector<DomainBoxInfo> m_chests;  // in the order in which they expire
    bool m_known = false;                 // the server has sent the list
    int m_today = 0;                      // how many chests the guild has earned today
    bool m_rests = false;                 // no more chests can be earned today
};
