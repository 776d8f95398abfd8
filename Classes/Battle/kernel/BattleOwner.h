// Callbacks of a battle on a base, at fixed points of a frame that are the same on every device. Through them
// waves of monsters come in, and losses and results go out to players and servers. Don't end the battle in a
// callback about a loss: its units are still in use.
#pragma once

#include "Classes/Battle/kernel/Units.h"

struct QZ_Hero_Data;

class BattleOwner {
public:
    virtual ~BattleOwner() = default;

    // --- The course of a frame: called in this order
    virtual void CheckMagicTouch() {}  // on AI frames: moves the spells that the player drags
    virtual void AddFPS() {}           // before units move: counts the frame for the server
    // On AI frames of modes with waves: adds the wave that is due. Returns whether all waves have come. An
    // owner that ends the battle itself after the last wave returns false then, too.
    virtual bool addDueWave(uint16_t /*frame*/) { return true; }
    // Sends the player's operations to the server.
    virtual void SendFPS() {}
    // Ends the attack some time after the attacker's last unit has died.
    virtual void CheckFinishFlag() {}

    // Makes the record and the figure of a summoned hero; `by`: the unit that summons him.
    virtual GameObject* ShowSummoned(const QZ_Hero_Data&, const CBaseObject& /*by*/) { return nullptr; }

    // --- Resets, before or after a battle
    // Forgets the player's operations.
    virtual void ClearOperationData() {}
    // Cancels the end that `CheckFinishFlag` waits for.
    virtual void InitFinishFlag() {}

    // --- Losses, each unit once. `id`: for soldiers their kind, for heroes and buildings their `objectId`.
    static constexpr uint16_t NoBarracks = 0xffff;  // the `barracks` of attacking soldiers
    static constexpr uint8_t NoPercent = 255;  // the `percent` for walls, and in modes that don't show it
    virtual void BattleLosingSoldier(E_Game_Camp_State, uint16_t /*id*/, uint16_t /*barracks*/) {}
    virtual void BattleLosingHero(E_Game_Camp_State, uint16_t /*id*/) {}
    // `hp`: the building's `fullHp`. `percent`: how much of the base is destroyed.
    virtual void BattleLosingBuilding(E_Game_Camp_State, uint16_t /*id*/, int32_t /*hp*/,
                                      uint8_t /*percent*/) {}
    virtual void MonsterSoldierDead(uint16_t /*id*/) {}
    virtual void MonsterHeroDead(uint16_t /*id*/) {}
    // How much of the base is destroyed, and the stars for that. Called before `BattleLosingBuilding`.
    virtual void SetDamageStar(uint8_t /*percent*/, uint8_t /*stars*/) {}
    // Checks whether the attack is over. Called when a unit dies whose loss was counted before or doesn't
    // count, as for most summoned heroes.
    virtual void CheckFinishAttack() {}

    // --- The end, ten frames after it was decided
    virtual void FinishAttack() {}
    virtual void RequestFinishBattle() {}  // for modes whose rules say `BattleFinish::Watch`
    virtual void FlameBattleEnd(bool /*won*/) {}
};
