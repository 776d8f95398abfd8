#include "Classes/Logic/Notice/ScrollingNotices.h"

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

PerAccount<ScrollingNotices> scrollingNotices{PlayerHub::Clear::ScrollingNotices};

namespace {
uint32_t now() { return GetMainPlayer()->GetServerTime(); }
bool isInTime(const MsgNoticeInfo& notice) { return notice.start <= now() && now() <= notice.end; }
}  // namespace

void ScrollingNotices::Server_RespNotice(const MSG_ZDOP_DO_SEND_NOTICE_REQ& message) {
    MsgNoticeInfo notice = message.notice;
    if (notice.playsLeft == 0 || text(notice.text).empty()) return;
    notice.lastPlay = 0;
    m_queue.push_back(notice);
    _noticeUpdate();
}

void ScrollingNotices::callOut(const std::string& words) {
    constexpr uint32_t firstOwnId = 0x8000'0000;  // the ids of operators' notices count from 1
    std::erase_if(m_queue, [](const MsgNoticeInfo& notice) { return notice.id >= firstOwnId; });
    MsgNoticeInfo notice{};
    notice.id = firstOwnId + m_ownNews++;
    notice.end = UINT32_MAX;
    notice.playsLeft = 1;
    notice.lastPlay = now();
    setText(notice.text, words);
    m_queue.push_back(notice);
    m_playing = notice.id;
    checked();
}

void ScrollingNotices::Server_RespDelNotice(const MSG_ZDOP_DO_DEL_NOTICE_REQ& message) {
    NoticeInfoPlayDel(message.notice);
    _noticeUpdate();
}

size_t ScrollingNotices::indexOf(uint32_t id) const {
    size_t i = 0;
    while (i < m_queue.size() && m_queue[i].id != id) ++i;
    return i;
}

const MsgNoticeInfo* ScrollingNotices::PickNoticeInfo() const {
    const size_t i = m_playing ? indexOf(*m_playing) : m_queue.size();
    return i < m_queue.size() ? &m_queue[i] : nullptr;
}

bool ScrollingNotices::_noticeCheckTime(const MsgNoticeInfo& notice) const {
    return isInTime(notice) && (notice.lastPlay == 0 || now() >= uint64_t(notice.lastPlay) + notice.interval);
}

void ScrollingNotices::playNext(size_t from) {
    for (size_t i = 0; i < m_queue.size(); ++i) {
        MsgNoticeInfo& notice = m_queue[(from + i) % m_queue.size()];
        if (!_noticeCheckTime(notice)) continue;
        notice.lastPlay = now();
        m_playing = notice.id;
        return;
    }
}

void ScrollingNotices::_noticeUpdate() {
    if (now() == 0) return;
    const MsgNoticeInfo* playing = PickNoticeInfo();
    if (playing && isInTime(*playing)) return;
    if (playing) NoticeInfoPlayDel(playing->id);
    playNext(0);
    // Also needed without a new notice, to remove the old one from the screen.
    checked();
}

void ScrollingNotices::NoticeInfoPlayEnd(uint32_t id) {
    m_playing.reset();
    size_t next = indexOf(id);
    if (next < m_queue.size()) {
        if (--m_queue[next].playsLeft == 0)
            // Afterwards, `next` is the index of the following notice.
            m_queue.erase(m_queue.begin() + long(next));
        else
            ++next;
    }
    playNext(next);
}

void ScrollingNotices::NoticeInfoPlayDel(uint32_t id) {
    if (const size_t i = indexOf(id); i < m_queue.size()) m_queue.erase(m_queue.begin() + long(i));
    if (m_playing == id) m_playing.reset();
}
