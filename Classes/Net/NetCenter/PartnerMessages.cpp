#include "Classes/Net/NetCenter/PartnerMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

struct MSG_REQUEST_FRIENDINFO {
    Head<MSG_REQUEST_FRIENDINFO, 1215> head;
    uint32_t sequence;
    int64_t userId;
};
static_assert(sizeof(MSG_REQUEST_FRIENDINFO) == 16);

struct MSG_REQUEST_REFUSEGIFT {
    Head<MSG_REQUEST_REFUSEGIFT, 1030> head;
    uint32_t sequence;
    uint8_t spare8[8];
    uint8_t refuse, spare17[7];
};
static_assert(sizeof(MSG_REQUEST_REFUSEGIFT) == 24);

// Returns a record with the ids of the player and his friend.
template <class Record>
Record requestTo(int64_t friendId, uint16_t id) {
    auto m = request<Record>(id);
    m.userId = me();
    m.friendId = friendId;
    return m;
}

void sendRacingNum(uint16_t id, int64_t friendId, uint16_t value) {
    auto m = requestTo<MSG_REQUEST_RACINGNUM>(friendId, id);
    m.value = value;
    send(m);
}

}  // namespace

void RequestVelmoraFriendRank(uint8_t page) {
    auto m = request<MSG_REQUEST_FRIENDRANK>();
    m.page = page;
    send(m);
}

void RequestVelmoraFriendInfo(int64_t userId) {
    auto m = request<MSG_REQUEST_FRIENDINFO>();
    m.userId = userId;
    send(m);
}

void RequestAddFriendPraise(int64_t userId) { send(requestTo<MSG_REQUEST_BETWEEN>(userId, 1212)); }
void RequestFriendRacingInfo(int64_t friendId) { send(requestTo<MSG_REQUEST_BETWEEN>(friendId, 1766)); }
void RequestBlagRacingNum(int64_t friendId, uint16_t value) { sendRacingNum(1718, friendId, value); }
void RequestAcceptRacingNum(int64_t friendId, uint16_t value) { sendRacingNum(1720, friendId, value); }

void RequestNotifyFriendRacingTime(int64_t userId, const std::string& title, const std::string& text,
                                   MSG_REQUEST_NOTIFYFRIEND::Flag flag) {
    auto m = request<MSG_REQUEST_NOTIFYFRIEND>();
    m.userId = userId;
    setText(m.title, title);
    setText(m.text, text);
    m.flag = flag;
    send(m);
}

void RequestRefuseGiftFlag(bool refuse) {
    auto m = request<MSG_REQUEST_REFUSEGIFT>();
    m.refuse = refuse;
    send(m);
}
