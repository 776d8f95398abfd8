#include "Classes/Net/NetCenter/TaskMessages.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Say.h"
#include "engine/base/FormatText.h"

namespace {

// Why an extra reward didn't come.
void RespRebatAchievement(const Message& message) {
    struct MSG_RESP_REBATEACHIEVEMENT_REWARD {  // 1941
        MsgHead head;
        int8_t result;
        uint8_t spare;
        uint16_t item;
    };
    enum { NoCell = 2, StackFull = 3 };
    constexpr uint32_t textNoCell = 42058, textStackFull = 42064;
    const auto m = message.as<MSG_RESP_REBATEACHIEVEMENT_REWARD>();
    if (m.result == NoCell) say(textNoCell);
    const T_ItemInfo* item = m.result == StackFull ? itemTables().GetItemDBInfo(m.item) : nullptr;
    if (item) say(engine::formatText(GetTextInfo(textStackFull), GetTextInfo(uint32_t(item->NameId))));
}

}  // namespace

void RequestGainAchieveAward(int32_t task) { send(request(1902, task)); }
void RequestGainActiveTaskAward(int32_t task) { send(request(1908, task)); }
void RequestGainTargetTaskAward(int32_t task) { send(request(1947, task)); }
// Now: the screen that it is about may ask for the task's reward right after.
void RequesCompleteActiveTask(int32_t task) {
    const auto m = request(1911, task);
    NetMessage::Instance()->SendNetMessage(m.head, true);
}
void RequestBattleNum() { send(request(1054)); }

void InstallTaskMessages() {
    const auto on = [](uint16_t id, void (Achievements::*respond)(const Message&)) {
        Messages::on(id, [respond](const Message& message) { ((*playerAchievements).*respond)(message); });
    };
    on(1901, &Achievements::Server_RespAchievementInfo);
    on(1904, &Achievements::Server_RespUpdateAchievementInfo);
    on(1907, &Achievements::Server_RespActiveTaskInfo);
    on(1909, &Achievements::Server_RespUpdateActiveTask);
    on(1910, &Achievements::Server_RespActiveTaskComment);
    on(1940, &Achievements::Server_RespDeleteAchievement);
    on(1943, &Achievements::Server_RespRebateachievementInfo);
    Messages::on(1941, RespRebatAchievement);
}
