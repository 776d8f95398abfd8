// The levels of the player's buildings for team defence. An upgrade counts for all buildings of a kind.
#include <utility>

#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Net/RoleInfo.h"

const std::map<uint16_t, std::shared_ptr<Building>>& TeamDefend::kinds() {
    if (m_kinds.empty())
        for (const auto& [id, row] : teamTables().teamDefendBuildings()) {
            auto kind = std::make_shared<Building>();
            kind->SetBaseID(uint16_t(id));
            kind->SetID(int(m_kinds.size()) + 1);
            const auto known = m_levels.find(uint8_t(id));
            kind->SetLvl(known == m_levels.end() ? uint8_t(1) : known->second);
            kind->SetWorkTime(0);
            m_kinds[uint16_t(id)] = std::move(kind);
        }
    return m_kinds;
}

Building* TeamDefend::kind(uint16_t baseId) {
    const auto found = kinds().find(baseId);
    return found == m_kinds.end() ? nullptr : found->second.get();
}

Building* TeamDefend::GetUpgradeBuilding() {
    for (const auto& [id, kind] : kinds())
        if (!kind->IsIdle()) return kind.get();
    return nullptr;
}

void TeamDefend::SetTeamDefendLevelUp(uint8_t id, uint32_t seconds) {
    if (Building* building = kind(id)) building->SetWorkTime(int32_t(seconds));
}

void TeamDefend::SetTeamDefendLevel(uint8_t id, uint8_t level) {
    m_levels[id] = level;
    if (Building* building = kind(id)) building->SetLvl(level);
}

void TeamDefend::fill(const MSG_RESP_ROLEINFO& role) {
    m_firstRewards = role.teamDefendReward;
    for (const auto& entry : role.teamDefendLevels)
        if (entry.kind && entry.level) SetTeamDefendLevel(entry.kind, entry.level);
    if (role.teamDefendUpgrade) SetTeamDefendLevelUp(role.teamDefendUpgrade, role.teamDefendUpgradeTime);
}

void TeamDefend::Server_RespTeamDefendBuildingLevelUp(const MSG_RESP_TEAMDEFEND_LEVELUP& m) {
    if (m.result != m.Begun) return;
    SetTeamDefendLevelUp(m.kind, m.seconds);
    kindChanged(m.kind);
}

void TeamDefend::levelReached(uint8_t id, uint8_t level) {
    SetTeamDefendLevel(id, level);
    constexpr uint32_t finished = 0;
    SetTeamDefendLevelUp(id, finished);
    kindChanged(id);
}

void TeamDefend::Server_RespTeamDefendBuildingLevelUpSpeedUp(const MSG_RESP_TEAMDEFEND_LEVELBOUGHT& m) {
    if (m.result == m.Reached) levelReached(m.kind, m.level);
}
void TeamDefend::Server_RespTeamDefendBuildingLevelUpComplete(const MSG_RESP_TEAMDEFEND_LEVELREACHED& m) {
    levelReached(m.kind, m.level);
}
