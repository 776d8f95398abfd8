#include "Classes/Net/NetCenter/ActivityMessages.h"

#include "Classes/Net/Message.h"

void RequesCompleteActiveTask(int32_t task) {
    struct MSG_REQUEST_COMPLETEACTIVETASK {  // 1911
        MsgHead head;
        uint32_t sequence;
        int32_t task;
    };
    auto m = request<MSG_REQUEST_COMPLETEACTIVETASK>(1911);
    m.task = task;
    send(m);
}

void RequestBattleNum() {
    struct MSG_REQUEST_BATTLENUM {  // 1054
        MsgHead head;
        uint32_t sequence;
    };
    send(request<MSG_REQUEST_BATTLENUM>(1054));
}
