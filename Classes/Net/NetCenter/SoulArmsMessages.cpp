#include "Classes/Net/NetCenter/SoulArmsMessages.h"

#include "Classes/Net/PairRequest.h"

void RequestSoulArmsInfo() { send(request(3750)); }
bool RequestActivateSoulArms(uint16_t id) { return sendOnce(requestPair(3753, id)); }
void RequestEquipSoulArms(uint16_t mark, uint16_t id) { send(requestPair(3755, mark, id)); }
void RequestUpgradeSoulArms(int id) { sendOnce(requestPair(3757, id)); }
bool RequestSoulArmsResetSkill(int id, E_SoulArmsSkillStep step) {
    return sendOnce(requestPair(3763, id, step));
}

void RequestAdvanceSoulArms(MSG_REQUEST_ADVANCE_SOULARMS& message) {
    message.sequence = nextSequence();
    sendOnce(message);
}

bool RequestSoulArmsRefreshAttribute(int id, E_RefineSoulArms payment, const std::vector<int>& locked) {
    auto m = request<MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE>();
    m.id = uint16_t(id);
    m.kind = uint8_t(payment);
    for (int index : locked)
        if (m.lockedCount < std::size(m.locked)) m.locked[m.lockedCount++] = uint8_t(index);
    return sendOnce(m);
}
