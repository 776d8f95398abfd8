// Gift bags: packs for money or sparks, and gifts for the player's progress. The server sends the list in
// parts when the player wants to see it.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Platform/base/Signal.h"

// An offer on a page. `task` is its id. The `GiftTask` with this id has the player's progress.
using GiftOffer = MSG_RESP_GIFTTASK_SUBCOMMENT_TEMP;

// A page with its offers. Its `mark` is its id, which also determines its `GiftKind`.
struct T_GetGiftTaskCommentInfo : GiftPage {
    float left;  // seconds until the page's countdown ends
    std::vector<GiftOffer> offers;
};

class GiftTasks {
public:
    using Page = T_GetGiftTaskCommentInfo;

    bool isOn() const { return m_on; }              // whether there are any offers
    int icon() const { return m_icon; }             // number of the icon on the town's button
    bool isComplete() const { return m_complete; }  // whether the whole list has arrived
    // Requests the list, unless it is up to date or on its way.
    void DoRequestGiftTaskInfo();

    const std::vector<Page>& pages() const { return m_pages; }
    // These return null or an empty text for unknown ids.
    const Page* GetGiftTaskComment(uint8_t mark) const;
    const GiftOffer* GetSubConmmentByTaskId(uint16_t task) const;
    const GiftTask* GetGiftTask(uint16_t task) const;
    std::string GetGiftTaskDetailComment(uint8_t mark) const;
    const MSG_RESP_GIFTTASK_EXTENDURLINFO* GetGiftTaskExtendUrlInfo(uint8_t mark) const;
    // On a page whose offers have to be taken in order: the first that isn't taken, else the last offer.
    const GiftTask* GetContinuityCurGiftTask(uint8_t mark) const;

    // Called when the store has sold something. If that is a pack or an offer that was locked before, marks
    // it as taken without waiting for the server.
    void OnVerifyPurchaseBack(int product);

    void update(float seconds);  // counts the pages' times down
    void Server_RespStatus(const MSG_RESP_GIFTTASKSTATUS& message);
    void Server_RespComment(const MSG_RESP_GIFTTASKCOMMENT& message);
    void Server_RespSubComment(const MSG_RESP_GIFTTASKSUBCOMMENT& message);
    void Server_RespInfo(const MSG_RESP_GIFTTASKINFO& message);
    void Server_RespUpdate(const MSG_RESP_UPDATEGIFTTASKINFO& message);
    void Server_RespDetailComment(const MSG_RESP_GIFTTASKDETAILCOMMENT& message);
    void Server_RespExtendUrlInfo(const MSG_RESP_GIFTTASK_EXTENDURLINFO& message);

    static inline Signal<> pagesChanged;        // the list is complete, or pages were removed
    static inline Signal<uint8_t> pageChanged;  // the player's progress on the page with this mark

private:
    // Removes pages of packs and weekly gifts on which everything is sold. Returns true if there was one.
    bool _refreshMarkStatus(const std::set<uint8_t>& marks);
    void _removeMark(uint8_t mark);
    void changed(const std::set<uint8_t>& marks);  // called when the progress on these pages has changed

    bool m_on = false, m_complete = false;
    bool m_requested = false;  // the list was requested, and hasn't changed on the server since
    int m_icon = 1;
    std::vector<Page> m_pages;
    std::map<uint16_t, GiftTask> m_tasks;           // by task
    std::map<uint16_t, uint8_t> m_marks;            // the mark of each task's page, by task
    std::map<uint32_t, uint16_t> m_tasksByProduct;  // offers with the mark `GiftLocked` or `GiftPack`
    std::map<uint8_t, std::string> m_details;       // the pages' long texts, by mark
    std::map<uint8_t, MSG_RESP_GIFTTASK_EXTENDURLINFO> m_pictures;  // pictures and discounts, by mark
};

extern PerAccount<GiftTasks> giftTasks;

void RequestBuyGift(uint16_t task);  // pays sparks
void RequestGainGiftTaskReward(uint16_t task);
