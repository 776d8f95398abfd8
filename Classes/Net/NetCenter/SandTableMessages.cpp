#include "Classes/Net/NetCenter/SandTableMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

// How many bytes of MSG_REQUEST_SHAREDFIELD each of these requests contains.
enum SharedLength : uint16_t { AttackLength = 24, GatherLength = 32, UpgradeLength = 40 };
static_assert(UpgradeLength == sizeof(MSG_REQUEST_SHAREDFIELD));

MSG_REQUEST_SHAREDFIELD requestShared(uint16_t id, int64_t field, SharedLength length, int32_t cell = 0) {
    auto m = request<MSG_REQUEST_SHAREDFIELD>(id);
    m.head.length = length;
    m.user = me();
    m.field = field;
    m.cell = cell;
    return m;
}

}  // namespace

void RequestSandTableInfo(uint16_t bossVersion) {
    auto m = request<MSG_REQUEST_SANDTABLEINFO>();
    m.user = me();
    m.bossVersion = bossVersion;
    send(m);
}

void RequestSandTablePvpField(SharedFieldsWanted reason) {
    auto m = request<MSG_REQUEST_SANDTABLEPVPFIELD>();
    m.reason = reason;
    m.user = me();
    send(m);
}

void RequestCollectPvpField(int64_t field) {
    sendOnce(requestShared(SandTableRequests::CollectShared, field, GatherLength));
}
void RequestSandTablePlayer(int64_t field) {
    send(requestShared(SandTableRequests::FightOwner, field, AttackLength));
}
void RequestUpdatePvpField(int64_t field, int32_t cell) {
    sendOnce(requestShared(SandTableRequests::UpgradeShared, field, UpgradeLength, cell));
}

void RequestMovePlotPoint(int32_t cell, int steps) {
    auto m = request<MSG_REQUEST_MOVEPLOTPOINT>();
    m.cell = cell;
    m.steps = uint32_t(steps);
    send(m);
}

void RequestSandTableOwnerInfo(int cell) {
    auto m = request<MSG_REQUEST_SANDTABLEOWNERINFO>();
    m.user = me();
    m.cell = uint8_t(cell);
    send(m);
}

void RequestAdvancedEventTrigger(SandTableTrigger kind, int cell) {
    auto m = request<MSG_REQUEST_ADVANCEDEVENTTRIGGER>();
    m.kind = kind;
    m.cell = int16_t(cell);
    sendOnce(m);
}

void RequestBossInviteFriend() { send(request<MSG_REQUEST_BOSSINVITEFRIEND>()); }

void RequestSTBossAttack(BossAttack attack, int64_t helper) {
    auto m = request<MSG_REQUEST_STBOSSATTACK>(SandTableRequests::AttackBoss);
    m.paid = attack == PaidAttack;
    m.helper = helper;
    send(m);
}

void RequestBossFriendLineUp(int64_t user) {
    auto m = request<MSG_REQUEST_STBOSSATTACK>(SandTableRequests::AskForHelper);
    m.helper = user;
    send(m);
}
