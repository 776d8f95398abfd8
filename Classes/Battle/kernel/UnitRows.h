// What a unit's table values mean: which house it is, whether it flies, how fast it walks.
#pragma once

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/Buildings.h"
#include "Classes/Data/HouseKinds.h"

namespace battle {

// Whether a unit is a building of this kind. False before its set-up.
inline bool isHouse(const CBaseObject& unit, HouseType house) { return unit.kind == int(house); }
inline bool isHouse(const CBaseObject& unit, HouseKind house) {
    return unit.kind * 100 + unit.subType == int(house);
}

// Whether a building produces or stores coins, or dew.
inline bool holdsMoney(const CBaseObject& unit) {
    return isHouse(unit, HouseKind::PennyMill) || isHouse(unit, HouseKind::CoinCellar);
}
inline bool holdsResources(const CBaseObject& unit) {
    return holdsMoney(unit) || isHouse(unit, HouseKind::DewPress) || isHouse(unit, HouseKind::DewCistern);
}

inline bool flies(const CBaseObject& unit) { return unit.moveKind == InAir; }

// From map units a second, as in tables, to hundredths of a map unit a frame.
constexpr uint16_t speedOf(int perSecond) { return uint16_t(perSecond * 100 / FramesASecond); }

// Reads the values that decide whether blows hit: of a hero, or of a level of a soldier or building.
template <class Row>
void readChances(CBaseObject& unit, const Row& row) {
    unit.roquet = int32_t(row.Roquet);
    unit.dodge = int32_t(row.Dodge);
    unit.crit = int32_t(row.Crit);
    unit.tenacity = int32_t(row.Tenacity);
    unit.hitDamage = int32_t(row.Hit_DMG);
}

// Reads a building's combat values. The caller sets its HP, `favourite` and `targets`.
inline void readRows(CBaseBuilding& building) {
    const T_BuildInfo& row = *building.row;
    const T_BuildLvlInfo& level = *building.lvlRow;
    building.kind = int8_t(row.Type);
    building.subType = row.SubType;
    building.attack = level.Defense_Attack;
    building.damageReduce = level.Defense_Numerical;
    building.attackInterval = level.Defense_Attack_Speed;
    building.baseRange = uint8_t(level.Defense_Range);
    building.minRange = level.Defense_Range2;
    building.attackClass = level.Defense_Attack_Type;
    building.defenseClass = level.Defense_Type;
}

}  // namespace battle
