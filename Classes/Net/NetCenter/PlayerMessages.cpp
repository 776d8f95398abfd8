#include "Classes/Net/NetCenter/PlayerMessages.h"

#include "Classes/Net/Message.h"
#include "Classes/Platform/base/NetHooks.h"

void RequestActive() { send(request(1003)); }
void RequestNoticeVersion() { send(request(1139, 0)); }
void RequestVelmoraCash() {
    struct MSG_REQUEST_VELMORACASH {
        Head<MSG_REQUEST_VELMORACASH, 4001> head;
        uint32_t sequence;
        int64_t userId;
    };
    static_assert(sizeof(MSG_REQUEST_VELMORACASH) == 16);
    if (!me()) return;
    auto m = request<MSG_REQUEST_VELMORACASH>();
    m.userId = me();
    send(m);
}
