// Notices that run across the screen: news of the game, and the operators' notices, which can be repeated
// with pauses.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Platform/base/Signal.h"

class ScrollingNotices {
public:
    static inline Signal<> checked;  // `PickNoticeInfo` may return another notice now

    // Shows a piece of the game's own news at once, and one time only. The game's older news are deleted; the
    // operators' notices continue afterwards.
    void callOut(const std::string& text);
    void Server_RespNotice(const MSG_ZDOP_DO_SEND_NOTICE_REQ& message);
    void Server_RespDelNotice(const MSG_ZDOP_DO_DEL_NOTICE_REQ& message);
    // Called once a second: ends the running notice when its time is over. If none is running, starts one
    // that is due.
    void _noticeUpdate();

    // The notice that is running, or null.
    const MsgNoticeInfo* PickNoticeInfo() const;
    // Called when a notice has crossed the screen: starts the next one that is due.
    void NoticeInfoPlayEnd(uint32_t id);

private:
    size_t indexOf(uint32_t id) const;  // index in the queue; the queue's size if the notice isn't there
    // Starts the first notice that is due, beginning at the index `from` and going once through the queue.
    void playNext(size_t from);
    void NoticeInfoPlayDel(uint32_t id);                       // deletes a notice, also the running one
    bool _noticeCheckTime(const MsgNoticeInfo& notice) const;  // whether the notice is due

    std::vector<MsgNoticeInfo> m_queue;
    uint32_t m_ownNews = 0;             // number of the game's own news so far
    std::optional<uint32_t> m_playing;  // id of the running notice
};

extern PerAccount<ScrollingNotices> scrollingNotices;
