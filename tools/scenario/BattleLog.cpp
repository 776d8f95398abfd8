#include "tools/scenario/BattleLog.h"

#include <cstdarg>
#include <cstdio>
#include <cstring>

#include "Classes/Battle/kernel/Battle.h"

namespace {

// For example "attacking hero 53", with the unit's number in this battle.
std::string name(const CBaseObject& unit) {
    const char* kind = "unit";
    switch (unit.type) {
        case UnitType::Building: kind = unit.isWall() ? "wall" : unit.kind == 4 ? "trap" : "building"; break;
        case UnitType::Soldier: kind = "soldier"; break;
        case UnitType::Hero: kind = "hero"; break;
        case UnitType::Spell: return "the player's spell " + std::to_string(unit.primaryId);
        case UnitType::Pet: kind = "pet"; break;
        case UnitType::Protector: kind = "guardian"; break;
        case UnitType::None: break;
    }
    const char* side = unit.is(UnitType::Building) ? ""
                       : unit.camp == CampAttacker ? "attacking "
                                                   : "defending ";
    return std::string(side) + kind + " " + std::to_string(unit.primaryId);
}
const char* sideOf(E_Game_Camp_State camp) { return camp == CampAttacker ? "attacker" : "defender"; }
const char* manner(E_GameAttack_State result) {
    return result == AttackCritical ? " badly" : result == AttackMissed ? " in vain" : "";
}

}  // namespace

BattleLog::BattleLog(Battle& battle, bool prints) : m_battle(battle), m_prints(prints) {
    battle.views.add(this);
}
BattleLog::~BattleLog() { m_battle.views.remove(this); }

void BattleLog::add(const void* data, size_t size) {
    const auto* bytes = static_cast<const unsigned char*>(data);
    for (size_t i = 0; i < size; ++i) m_digest = (m_digest ^ bytes[i]) * 0x100000001b3;
}

void BattleLog::line(const char* format, ...) {
    char text[256];
    va_list values;
    va_start(values, format);
    std::vsnprintf(text, sizeof text, format, values);
    va_end(values);
    add(text, std::strlen(text) + 1);
    ++m_lines;
    if (m_prints) std::printf("%7.2f  %s\n", m_battle.GetBattleMSecTime() / 1000.0, text);
}

// Writes no line, but adds the state of each unit to the digest.
void BattleLog::on(const battle::Frame& e) {
    add(&e.time, sizeof e.time);
    auto addUnit = [this](const CBaseObject& unit) {
        const double place[] = {unit.x, unit.y};
        const int32_t state[] = {unit.hp, unit.maxHp, unit.mp, int32_t(unit.status)};
        add(place, sizeof place);
        add(state, sizeof state);
    };
    const Region& region = m_battle.region;
    for (const auto* list : {&region.soldiers, &region.heroes, &region.pets})
        for (const CBaseSoldier* unit : *list) addUnit(*unit);
    for (const CBaseBuilding* building : region.buildings) addUnit(*building);
}

void BattleLog::on(const battle::Begins& e) {
    line("%s begins", std::string(gameState(e.mode).name).c_str());
}
void BattleLog::on(const battle::Ends&) { line("it is over"); }

void BattleLog::on(const battle::Enters& e) {
    line("%s (%d, level %d) enters with %d HP", name(e.unit).c_str(), e.unit.staticId, e.unit.level,
         e.unit.maxHp);
}
void BattleLog::on(const battle::HealthChanges& e) {
    line("%s has %d of %d HP", name(e.unit).c_str(), e.unit.hp, e.unit.maxHp);
}
void BattleLog::on(const battle::Falls& e) { line("%s falls", name(e.unit).c_str()); }
void BattleLog::on(const battle::Leaves& e) { line("%s leaves", name(e.unit).c_str()); }
void BattleLog::on(const battle::Returns& e) { line("%s returns with %d HP", name(e.unit).c_str(), e.hp); }

void BattleLog::on(const battle::Walks& e) {
    const battle::Point to = e.unit.GetMoveTarget();
    line("%s goes to %d, %d", name(e.unit).c_str(), int(to.x), int(to.y));
}
void BattleLog::on(const battle::Stops& e) { line("%s stops", name(e.unit).c_str()); }
void BattleLog::on(const battle::GoesOn& e) { line("%s goes on", name(e.unit).c_str()); }
void BattleLog::on(const battle::Appears& e) { line("%s is somewhere else", name(e.unit).c_str()); }
void BattleLog::on(const battle::Aims& e) {
    line("%s aims at %s", name(e.unit).c_str(), name(e.target).c_str());
}

void BattleLog::on(const battle::Strikes& e) {
    if (e.drained) line("%s gains %d HP by it", name(e.unit).c_str(), e.drained);
}
void BattleLog::on(const battle::Hits& e) {
    line("%s hits %s%s for %lld%s", name(e.unit).c_str(), name(e.target).c_str(), manner(e.result),
         static_cast<long long>(e.damage), e.robbed ? ", and robs" : "");
}
void BattleLog::on(const battle::Rebounds& e) {
    line("%s takes %lld back", name(e.unit).c_str(), static_cast<long long>(e.damage));
}
void BattleLog::on(const battle::GainsMP& e) { line("%s has %d MP", name(e.unit).c_str(), e.unit.mp); }
void BattleLog::on(const battle::Shoots& e) {
    line("%s shoots at %s, lands in %d frames", name(e.tower).c_str(), name(e.target).c_str(), e.frames);
}

void BattleLog::on(const battle::Casts& e) { line("%s casts %d", name(e.unit).c_str(), e.skill.Id); }
void BattleLog::on(const battle::Pulses& e) {
    line("%d of %s works again", e.skill.Id, name(e.unit).c_str());
}
void BattleLog::on(const battle::SpellEnds& e) { line("%d of %s ends", e.skill, name(e.unit).c_str()); }
void BattleLog::on(const battle::SpellMoves& e) { line("%s moves", name(e.spell).c_str()); }
void BattleLog::on(const battle::SpendsMP& e) { line("%s spends its MP", name(e.unit).c_str()); }
void BattleLog::on(const battle::Hurts& e) {
    line("%s %s %lld by skill %d%s", name(e.unit).c_str(), e.damage < 0 ? "heals" : "takes",
         static_cast<long long>(e.damage < 0 ? -e.damage : e.damage), e.skill.Id, manner(e.result));
}
void BattleLog::on(const battle::BuffBegins& e) {
    line("%s bears %d of skill %d", name(e.unit).c_str(), e.kind, e.skill.Id);
}
void BattleLog::on(const battle::BuffEnds& e) {
    line("%s is rid of %d of skill %d", name(e.unit).c_str(), e.kind, e.skill.Id);
}
void BattleLog::on(const battle::ChangesShape& e) { line("%s looks like %d", name(e.unit).c_str(), e.hero); }

void BattleLog::BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t) {
    line("the %s has lost a soldier (%d)", sideOf(camp), id);
}
void BattleLog::BattleLosingHero(E_Game_Camp_State camp, uint16_t id) {
    line("the %s has lost hero %d", sideOf(camp), id);
}
void BattleLog::BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t, uint8_t) {
    line("the %s has lost building %d", sideOf(camp), id);
}
void BattleLog::MonsterSoldierDead(uint16_t id) { line("a monster (%d) is gone", id); }
void BattleLog::MonsterHeroDead(uint16_t id) { line("monster %d is gone", id); }
void BattleLog::SetDamageStar(uint8_t percent, uint8_t stars) {
    line("%d %% destroyed, %d stars", percent, stars);
}
void BattleLog::FinishAttack() { line("the attack is finished"); }
void BattleLog::RequestFinishBattle() { line("the battle is finished"); }
void BattleLog::FlameBattleEnd(bool won) { line("the battle is %s", won ? "won" : "lost"); }
