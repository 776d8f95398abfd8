// Counts lost units, the destroyed part of the base, and the loot.
#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Data/SharedRules.h"

using battle::isHouse;
using battle::truncated;

void SceneBattleProcessor::FightLossTotal(CBaseObject& unit) {
    const BattleRules& rules = state().rules;
    if (!rules.countsLosses) return;
    if (unit.lossCounted) {
        if (!rules.defendersReturn || unit.camp == CampAttacker) m_owner->CheckFinishAttack();
        return;
    }
    unit.lossCounted = true;

    if (CBaseBuilding* fallen = building(&unit)) {
        if (unit.camp == CampDefender) buildingLost(*fallen);
        return;
    }
    // If the player defends, his losses are reported as the attacker's; the real attackers are monsters.
    const bool monster = state().playerDefends && unit.camp == CampAttacker;
    const E_Game_Camp_State camp = state().playerDefends ? CampAttacker : unit.camp;
    if (unit.is(UnitType::Soldier)) {
        const uint16_t barracks = unit.camp == CampAttacker ? BattleOwner::NoBarracks : walker(&unit)->siteId;
        if (monster)
            m_owner->MonsterSoldierDead(unit.staticId);
        else
            m_owner->BattleLosingSoldier(camp, unit.staticId, barracks);
    } else if (unit.is(UnitType::Hero)) {
        if (monster)
            m_owner->MonsterHeroDead(unit.objectId);
        else
            m_owner->BattleLosingHero(camp, unit.objectId);
    }
}

static uint8_t destroyedPercent(int64_t destroyed, int64_t all) {
    constexpr double eps = 0.00001;  // against rounding errors
    if (all == 0) return 100;
    return uint8_t(truncated((double(destroyed) / double(all) + eps) * 100));
}

void SceneBattleProcessor::buildingLost(CBaseBuilding& fallen) {
    uint8_t percent = BattleOwner::NoPercent;
    if (!fallen.isWall()) {
        if (!isHouse(fallen, HouseType::Trap)) m_destroyedHP += fallen.maxHp;  // traps don't count
        if (isHouse(fallen, HouseKind::GreatLamp)) m_mainBuildingFell = true;
        if (state().rules.showsDamage) {
            percent = destroyedPercent(m_destroyedHP, m_countedHP);
            // Because of `eps`, the percentage may be 100 while a little is left.
            const bool isAllDestroyed = m_destroyedHP >= m_countedHP;
            const int stars = isAllDestroyed ? 3 : std::min(starsFor(percent, m_mainBuildingFell), 2);
            m_owner->SetDamageStar(percent, uint8_t(stars));
        }
        constexpr bool hasFallen = true;
        policy.BuildingCastBuffer(fallen, hasFallen);
    }
    region.RemoveBuilding(fallen);
    m_owner->BattleLosingBuilding(state().playerDefends ? CampAttacker : CampDefender, fallen.objectId,
                                  fallen.fullHp, percent);
}

int32_t SceneBattleProcessor::CalculateResource(CBaseObject& unit) {
    CBaseBuilding* store = building(&unit);
    if (!store || !battle::holdsResources(*store) || store->lossCounted || store->maxHp < 1) return 0;
    const int32_t most = truncated(m_plunderScale * 0.0001 * store->value);
    const int32_t amount =
        truncated(double(most) * (store->maxHp - store->hp) / store->maxHp - store->robbed);
    if (amount <= 0) return 0;
    store->robbed += amount;
    (battle::holdsMoney(*store) ? m_robbedMoney : m_robbedCrystal)[store->objectId] += amount;
    return amount;
}

// Called when a wall has fallen. Attackers whose target is another wall choose a new target, unless that wall
// is nearly down or they prefer walls.
void SceneBattleProcessor::AttackerNone() {
    const auto& side = policy.side(CampAttacker);
    for (const auto* list : {&side.soldiers, &side.heroes})
        for (CBaseSoldier* unit : battle::inOrder(*list)) {
            const CBaseObject* wall = unit->hp > 0 ? unit->target : nullptr;
            if (!wall || !wall->isWall() || unit->favourite == AnyWall) continue;
            constexpr double nearlyDown = 0.03;  // part of its HP at which a unit still destroys the wall
            if (wall->hp > wall->maxHp * nearlyDown) unit->target = nullptr;
        }
}

void SceneBattleProcessor::AddRevivalBossNum(const CBaseObject& unit) {
    if (state().rules.bossReturns && unit.camp == CampDefender && unit.origin == CBaseObject::PresetHP)
        ++m_bossDeaths;
}
