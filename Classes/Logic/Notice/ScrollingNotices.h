// Notices of the operators that run across the screen: each in its time, as often as it says, with pauses.
#pragma once

#include <optional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"
#include "Classes/Platform/base/Signal.h"
struct MSG_ZDOP_DO_DEL_NOTICE_REQ;
struct MSG_ZDOP_DO_SEND_NOTICE_REQ;

struct MsgNoticeInfo {
    uint8_t spare0[12];
    uint32_t start, end;  // by the server's clock
    uint32_t id;
    uint8_t spare24[12];
    uint32_t interval;  // seconds from one play to the next
    int32_t playsLeft;  // below 0: until its time is over
    uint32_t lastPlay;  // 0: never
    uint8_t spare48[64];
    char text[512];
};
static_assert(sizeof(MsgNoticeInfo) == 624 && offsetof(MsgNoticeInfo, text) == 112);

class ScrollingNotices {
public:
    static inline Signal<> checked;  // whether another one runs now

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
    std::optional<uint32_t> m_playing;
};

extern PerAccount<ScrollingNotices> scrollingNotices;
