#include "Classes/Net/NetCenter/RewardTaskMessages.h"

#include "Classes/Net/Message.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/CmdMgr.h"

void RequestGainbattletaskaward(uint16_t task) { sendOnce(request(1917, int32_t(task)), {.answer = 1916}); }
void RequestSpeedbattletask(uint16_t task) { sendAnyway(request(1920, int32_t(task)), {.answer = 1914}); }
void RequestRefreshbattletask() { sendOnce(request(1921), {.answer = 1914}); }
void RequestDonateresourcetask(uint16_t task) { sendAnyway(request(1923, int32_t(task)), {.answer = 1916}); }
void RequestGoSendGetTask(int16_t version) { send(request(1927, int32_t(uint16_t(version)))); }

void RequestDonatesoldiertask(uint16_t task, const std::vector<DonateSoldier>& soldiers) {
    if (!task) return;
    for (size_t next = 0; next < soldiers.size();) {
        auto m = request<MSG_REQUEST_DONATESOLDIERTASK>();
        m.task = task;
        while (next < soldiers.size() && size_t(m.count) < std::size(m.soldiers))
            m.soldiers[m.count++] = soldiers[next++];
        send(m);
    }
}

void RequestBattletaskguide() {
    send(request(1926));
    NC::Notify(NC::BoardMended);
}
