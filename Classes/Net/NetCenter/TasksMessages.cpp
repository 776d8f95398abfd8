#include "Classes/Net/NetCenter/TasksMessages.h"

#include "Classes/Net/NetMessage.h"

void RequestGainAchieveAward(int32_t task) { sendOnce(request(1902, task), {1904}); }
void RequestGainActiveTaskAward(int32_t task) { sendOnce(request(1908, task)); }
void RequestGainTargetTaskAward(int32_t task) { sendOnce(request(1947, task)); }

// Sent at once, since the screen that opens may request the task's reward right afterwards.
void RequesCompleteActiveTask(int32_t task) {
    send(request(1911, task));
    NetMessage::Instance()->SendAll();
}
void RequestBattleNum() { send(request(1054)); }
