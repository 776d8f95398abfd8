// Notices of the operators that run across the screen: each in its time, as often as it says, with pauses.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Platform/base/Signal.h"

class ScrollingNotices {
public:
    static inline Signal<> checked;  // whether another one runs now

    void callOut(const std::string& text);  // the game's own news, once
    void Server_RespNotice(const MSG_ZDOP_DO_SEND_NOTICE_REQ& message);
    void Server_RespDelNotice(const MSG_ZDOP_DO_DEL_NOTICE_REQ& message);
    // Once a second: ends what is over, and begins what is due.
    void _noticeUpdate();

    // The one that runs; null without one.
    const MsgNoticeInfo* PickNoticeInfo() const;
    // It has crossed the screen; the next one takes its place.
    void NoticeInfoPlayEnd(uint32_t id);

private:
    size_t position(uint32_t id) const;
    void playNext(size_t from);
    void NoticeInfoPlayDel(uint32_t id);
    bool _noticeCheckTime(const MsgNoticeInfo& notice) const;

    std::vector<MsgNoticeInfo> m_queue;
    uint32_t m_ownNews = 0;  // so far
    std::optional<uint32_t> m_playing;
};

extern PerAccount<ScrollingNotices> scrollingNotices;
