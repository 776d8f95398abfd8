#include "Classes/Battle/kernel/Units.h"

#include <algorithm>

#include "Classes/Data/Buildings.h"

using battle::atLeastZero;
using battle::FltEps;
using battle::Point;

uint8_t CBaseObject::GetNodeWidth() const { return row ? row->Lattice1 : uint8_t(1); }
uint8_t CBaseObject::GetBaseWidth() const {
    return row ? uint8_t(row->Lattice1 + 2 * row->Lattice2) : uint8_t(1);
}

uint8_t CBaseObject::GetRace() const {
    const bool hasBonuses = raceBonus || raceResist;
    return hasBonuses && race >= 1 && race <= 8 ? uint8_t(1 << (race - 1)) : uint8_t(0);
}

int64_t CBaseObject::DamageHP(int64_t amount) {
    if (amount > 0) {
        if (buffs.maxDamage > 0) amount = std::min<int64_t>(amount, buffs.maxDamage);
        amount = std::min<int64_t>(amount, hp);
    } else if (amount < 0) {
        amount = std::max<int64_t>(amount, hp - maxHp);  // a mode may have set its HP above the maximum
    }
    hp -= int32_t(amount);
    return amount;
}

int64_t CBaseObject::ReboundDamageHP(int64_t amount) {
    return DamageHP(buffs.maxRebound >= 0 ? std::min<int64_t>(amount, buffs.maxRebound) : amount);
}

int32_t CBaseObject::restoreHP(int64_t dealt) {
    const int64_t share = battle::truncated64(double(dealt) * battle::percent(buffs.restoreHP));
    const int32_t healed = int32_t(std::clamp<int64_t>(share, 0, std::max(maxHp - hp, 0)));
    hp += healed;
    return healed;
}

uint16_t CBaseObject::AddMP(int amount) {
    if (getMPFull()) return 0;
    const double factor = mpGain * atLeastZero(buffs.gainMP) * 0.01 + 1e-7 + FltEps;
    const int gained = std::min<int>(uint16_t(battle::truncated(amount * factor)), MaxMP - mp);
    mp = uint16_t(mp + gained);
    return uint16_t(gained);
}

void CBaseObject::ModifyMP(int16_t amount) { mp = uint16_t(std::clamp(mp + amount, 0, int(MaxMP))); }

uint32_t CBaseObject::getAttackSpeed() const {
    return uint32_t(battle::truncated(attackInterval * (atLeastZero(buffs.attackSpeed) + FltEps)));
}

double CBaseObject::getDamage_Reduce() const {
    return (1 - damageReduce * 0.0001) * atLeastZero(buffs.damageTaken);
}

// Each further point adds less to the chance; 1,000 points give 50 percent.
int16_t CBaseObject::chance(int32_t level) {
    level = std::max(level, 0);
    return int16_t(battle::truncated(level / (level + 1000.0) * 10000));
}

double CBaseObject::GetHitDamage() const {
    return 1.5 + std::max(0, hitDamage + buffs.hitDamage) * 0.0001 + FltEps;
}

void CBaseObject::clear() {
    buffs = {};
    status = 0;
    secondLife = false;
}

// --- Walking

void CBaseSoldier::AddMovePoint(Point at) {
    if (pathLength >= MaxPoints) return;
    path[pathLength++] = {int16_t(battle::truncated(at.x)), int16_t(battle::truncated(at.y))};
    moveState = MoveState::Moving;
}

void CBaseSoldier::ClearPath() {
    pathCursor = pathLength = 0;
    moveState = MoveState::Idle;
}

Point CBaseSoldier::pointAt(int i) const {
    if (i < 0 || i >= pathLength) return NoPoint;
    return {std::abs(float(path[size_t(i)].x)), std::abs(float(path[size_t(i)].y))};
}
Point CBaseSoldier::GetMoveTarget() const { return pointAt(pathLength - 1); }
Point CBaseSoldier::GetNextPoint() const { return pointAt(pathCursor); }

int16_t CBaseSoldier::GetMoveSpeed() const {
    return int16_t(battle::truncated(speed * (std::clamp(buffs.move, 0.0, 5.0) + FltEps)));
}

uint8_t CBaseSoldier::GetDir(Point from, Point to) {
    // Slightly too small, but all devices use these values.
    constexpr double turn = 6.2831850051879883, sixteenthOfTurn = 0.39269906282424927;
    double angle = battle::atan2(to.y - from.y, to.x - from.x);
    if (angle < 0) angle += turn;
    const int sixteenth = battle::truncated(angle / sixteenthOfTurn);
    return uint8_t((6 - (sixteenth + 1) / 2 + 8) % 8);
}

void CBaseSoldier::Run() {
    if (moveState == MoveState::Stopped) return;
    moveState = MoveState::Idle;
    const int pace = GetMoveSpeed();
    if (pathCursor >= pathLength || !getAction() || pace <= 0) return;

    const bool jumps = path[pathCursor].x < 0;
    const Point next = GetNextPoint();
    moveState = jumps ? MoveState::Jumping : MoveState::Moving;
    if (is(UnitType::Hero)) SetSelfDir(next);

    const int step = jumps ? 3 * pace : pace;
    const double dx = next.x - x, dy = next.y - y, distance = std::sqrt(dx * dx + dy * dy);
    if (distance * 100 > step) {
        x += dx / distance * step / 100;
        y += dy / distance * step / 100;
        return;
    }
    setPosition(next);
    if (++pathCursor >= pathLength) ClearPath();
}
