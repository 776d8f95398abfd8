// The welfare house's page with gifts that members leave for each other. Each gift has several shares, and
// each member can take one.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/GuildDomainRecords.h"

class ConsortiaWelfareHouseFrame;
class D_Canvas;
class D_ListBox;

class WelfareGiftsPage {
public:
    using Gift = MSG_RESP_DOMAIN_REDPACKET_TEMP;

    explicit WelfareGiftsPage(ConsortiaWelfareHouseFrame* house) : m_house(house) {}

    void attach();                            // called once, when the house's layout is loaded
    void setText();                           // also called after a change of language
    void clear();                             // empties the list until the server has answered again
    void ask();                               // requests the whole list again
    void update(float seconds, bool isOpen);  // called once a second; `isOpen`: the page is chosen

    bool anyWaits() const;    // whether a gift has shares left, and the player hasn't taken his
    void taken(uint16_t id);  // the player has got his share of this gift
    void ShowRedPacketList(const MSG_RESP_DOMAIN_REDPACKET& m);

private:
    static bool waits(const Gift& gift) { return gift.shares && !gift.taken; }
    void add(const Gift& gift);
    D_Canvas* rowOf(uint16_t gift) const;  // null: there is no row for this id
    void showTimes();
    void markTab();  // marks the page's tab if a gift waits

    ConsortiaWelfareHouseFrame* m_house;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_list = nullptr;
    std::vector<Gift> m_gifts;
    bool m_listBegins = true;  // whether the next message begins a new list
};
