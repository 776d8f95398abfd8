// The mode that holds a battle on a base. Whatever comes from outside enters here, at fixed points of a
// frame, so that it comes at the same point on every device: the player's operations, and the monsters of the
// defence modes. And it hears what it has to report to players and servers. It may push units at any of these
// points, but must not end the battle before `FinishAttack` or one of its kind.
#pragma once

#include "Classes/Battle/kernel/Units.h"

struct QZ_Hero_Data;

class BattleOwner {
public:
    virtual ~BattleOwner() = default;

    // --- Points of a frame, in their order
    virtual void CheckMagicTouch() {}  // on AI frames: spells that the player drags
    virtual void AddFPS() {}           // before anybody moves
    // On AI frames of the modes with waves: sends the one that is due. True once all of them have come.
    virtual bool CheckDefendFrame(uint16_t) { return true; }
    virtual void SendFPS() {}
    virtual void CheckFinishFlag() {}

    // What the display shows for a hero whom a skill calls.
    virtual GameObject* ShowSummoned(const QZ_Hero_Data&, const CBaseObject& /*by*/) { return nullptr; }

    // --- A new battle
    virtual void ClearOperationData() {}
    virtual void InitFinishFlag() {}

    // --- Who is lost, each once
    static constexpr uint16_t NoBarracks = 0xffff;
    static constexpr uint8_t NoPercent = 255;
    virtual void BattleLosingSoldier(E_Game_Camp_State, uint16_t /*id*/, uint16_t /*barracks*/) {}
    virtual void BattleLosingHero(E_Game_Camp_State, uint16_t /*id*/) {}
    virtual void BattleLosingBuilding(E_Game_Camp_State, uint16_t /*id*/, int32_t /*hp*/,
                                      uint8_t /*percent*/) {}
    virtual void MonsterSoldierDead(uint16_t /*id*/) {}
    virtual void MonsterHeroDead(uint16_t /*id*/) {}
    virtual void SetDamageStar(uint8_t /*percent*/, uint8_t /*stars*/) {}
    virtual void CheckFinishAttack() {}  // somebody has fallen again: is anybody left to come?

    // --- The end, ten frames after it was decided
    virtual void FinishAttack() {}
    virtual void RequestFinishBattle() {}  // where a screen of the mode watches
    virtual void FlameBattleEnd(bool /*won*/) {}
};
