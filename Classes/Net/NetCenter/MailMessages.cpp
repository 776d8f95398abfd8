#include "Classes/Net/NetCenter/MailMessages.h"

#include "Classes/Net/NetMessage.h"

namespace {

struct MSG_REQUEST_SENDEMAIL {
    Head<MSG_REQUEST_SENDEMAIL, 1101> head;
    uint32_t sequence;
    uint64_t userId;
    char name[32];
    char text[256];
};
static_assert(sizeof(MSG_REQUEST_SENDEMAIL) == 304);

struct MSG_REQUEST_REPLAYINFO {
    Head<MSG_REQUEST_REPLAYINFO, 1710> head;
    uint32_t sequence;
    uint64_t unused;
    int32_t values[3];
    uint32_t spare;
};
static_assert(sizeof(MSG_REQUEST_REPLAYINFO) == 32);

}  // namespace

void RequestEmailInfo(uint32_t page) { send(request(1102, int32_t(page))); }
void RequestReadEmail(int32_t report) { sendAnyway(request(1105, report)); }
void RequestDeleteEmailInfo(int32_t notice) { send(request(1104, notice)); }
void RequestGoodsEmailInfo() { send(request(1117)); }
void RequestEmailGoods(int32_t parcel) { sendOnce(request(1107, parcel)); }
void RequestAuto_EmailGoods() { sendOnce(request(1132)); }

void RequestSendEmail(uint64_t userId, const std::string& name, const std::string& text) {
    auto m = request<MSG_REQUEST_SENDEMAIL>();
    m.userId = userId;
    setText(m.name, name);
    setText(m.text, text);
    send(m);
}

void RequestReplayInfo(int32_t first, int32_t second, int32_t third) {
    auto m = request<MSG_REQUEST_REPLAYINFO>();
    m.values[0] = first;
    m.values[1] = second;
    m.values[2] = third;
    send(m);
}
