// What battles on bases and in the arena have in common: the units, who attacks whom, damage, skills, one
// clock and one seed.
#pragma once

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/kernel/SceneBattleOperation.h"
#include "Classes/Battle/kernel/SceneBattlePolicy.h"
#include "Classes/Battle/kernel/SceneMagicManager.h"

class Battle {
public:
    static constexpr int AIFrames = 6;  // units think in every sixth frame

    Battle(const BattleTables& tables, AStarWalk& walk);
    Battle(const Battle&) = delete;
    Battle& operator=(const Battle&) = delete;
    virtual ~Battle();

    const BattleTables& tables;
    AStarWalk& walk;  // also draws the random numbers
    BattleViews views;
    Region region;
    SceneBattlePolicy policy;
    SceneBattleOperation operation;
    SceneMagicManager magic;

    // The mode that is played, and its rules.
    E_Game_State mode() const { return m_mode; }
    const GameStateInfo& state() const { return gameState(m_mode); }
    // The number of the current frame.
    uint16_t GetCurrFPS() const { return m_frame; }
    uint32_t GetBattleMSecTime() const { return m_time; }

    // --- Seed: a new one in every frame, and for instance when the player acts, so that one random number
    // too many doesn't change all later ones.
    void SetRandomSeed(uint32_t seed) { walk.randomize(m_seed = seed); }
    // Adds 33 to the seed, as all devices and servers do.
    void NextRandomize() { SetRandomSeed(m_seed + 33); }

    // --- What differs between kinds of battles
    virtual void SetBattleBegin() {}                     // called when the attacker acts: starts his time
    virtual void FightLossTotal(CBaseObject& unit) = 0;  // counts a unit as lost
    virtual int32_t CalculateResource(CBaseObject&) { return 0; }  // the loot from new damage to a building
    // Called when a hero dies: counts the deaths of bosses.
    virtual void AddRevivalBossNum(const CBaseObject&) {}
    // Adds a hero whom the unit `beside` summons. If `shown` is null, the owner makes his record.
    virtual CBaseSoldier* CreateHero(const QZ_Hero_Data& data, GameObject* shown, CBaseObject* beside,
                                     E_Game_Camp_State camp) = 0;

    // --- What happens to units in all kinds of battles
    template <class Event>
    void tell(const Event& event) const {
        views.tell(event);
    }
    void halt(CBaseObject& unit);  // stops the unit and clears its path
    struct Blow {
        battle::Point cell;  // where the blow lands
        // `area`: a shell has struck, which may hit several units. `trap`: a trap has struck.
        bool area = false, trap = false;
        // In the arena the attacker turns after the blow, and keeps a dead target until its next step.
        bool onRoad = false;
    };
    // A whole blow: whether it hits, the damage, and the talents of both units. It is in Strike.cpp.
    void strike(CBaseObject& attacker, CBaseObject& target, const Blow& blow);
    // Handles the death of a unit, unless a second life revives it.
    void fall(CBaseObject& unit);
    // Returns the part of the damage that `target` reflects to its attacker. Uses up its `reflectOnce`.
    static int64_t reflected(CBaseObject& target, int64_t damage);
    // Gives MP for a blow or a skill, and tells the views.
    void gainMP(CBaseObject& unit, int amount, uint16_t skill = 0);
    void AddProtectorMP(CBaseObject& hero, int amount);  // gives MP to the hero's guardian
    // Gives MP to a hero who was hit by a blow or a skill, and to his guardian.
    void gainMPWhenHit(CBaseObject& hero, const CBaseObject& attacker, uint16_t skill = 0);

    int GetHeroBattlePower(const CBaseSoldier& hero) const;

protected:
    // Sets a hero's combat values from his table row, and adds what he has brought along.
    void setHeroValues(CBaseSoldier& hero, const T_HeroInfo& row);
    bool guardianInit(CBaseSoldier& guardian);  // false if the hero table has no row for him
    // Lets a pet die and revive together with its hero.
    void syncLife(CBaseSoldier& pet, const CBaseSoldier& owner);
    void face(CBaseObject& unit, battle::Point cell) const;
    // Hurts the attacker by what the target reflects, and returns the damage that is left for the target.
    int64_t reflect(CBaseObject& attacker, CBaseObject& target, int64_t damage);

    E_Game_State m_mode = StateNone;
    uint32_t m_seed = 0;
    uint32_t m_time = 0;  // milliseconds
    uint16_t m_frame = 0;
};
