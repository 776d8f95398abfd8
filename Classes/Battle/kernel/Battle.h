// What all battles are made of, those on a base as well as those in the arena: the field with its units, who
// attacks whom, the numbers and the skills, one clock and one seed.
#pragma once

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/kernel/SceneBattleOperation.h"
#include "Classes/Battle/kernel/SceneBattlePolicy.h"
#include "Classes/Battle/kernel/SceneMagicManager.h"

class Battle {
public:
    Battle(const BattleTables& tables, AStarWalk& walk);
    Battle(const Battle&) = delete;
    Battle& operator=(const Battle&) = delete;
    virtual ~Battle() = default;

    const BattleTables& tables;
    AStarWalk& walk;  // and the generator
    BattleViews views;
    Region region;
    SceneBattlePolicy policy;
    SceneBattleOperation operation;
    SceneMagicManager magic;

    // The rules of the mode that is played.
    E_Game_State mode() const { return m_mode; }
    const GameStateInfo& state() const { return gameState(m_mode); }
    uint16_t GetCurrFPS() const { return m_frame; }
    uint32_t GetBattleMSecTime() const { return m_time; }

    // --- Seed: another one in every frame and for everybody who enters, so that one draw too many anywhere
    // is forgotten soon.
    void SetRandomSeed(uint32_t seed) { walk.randomize(m_seed = seed); }
    void NextRandomize() { SetRandomSeed(m_seed + 33); }

    // --- What kinds of battles do each in their own way
    virtual void SetBattleBegin() {}                               // the attacker has begun
    virtual void FightLossTotal(CBaseObject& unit) = 0;            // books who has fallen
    virtual int32_t CalculateResource(CBaseObject&) { return 0; }  // what a damaged building loses
    virtual void AddRevivalBossNum(const CBaseObject&) {}
    virtual CBaseSoldier* CreateHero(const QZ_Hero_Data& data, GameObject* shown, CBaseObject* beside,
                                     E_Game_Camp_State camp) = 0;

    // --- What happens to units everywhere
    template <class Event>
    void tell(const Event& event) const {
        views.tell(event);
    }
    void halt(CBaseObject& unit);  // stops it, and it forgets its way
    struct Blow {
        battle::Point cell;
        bool area = false, trap = false;
        // In the arena one turns to his target after the blow, and doesn't forget a fallen one at once.
        bool onRoad = false;
    };
    // From the roll to the last talent: what it does to both.
    void strike(CBaseObject& attacker, CBaseObject& target, const Blow& blow);
    // After its last breath: gets up again if it has a second life, else leaves the field.
    void fall(CBaseObject& unit);
    // The part of a hit that goes back to who struck.
    static int64_t reflected(CBaseObject& target, int64_t damage);
    // Gives MP for a blow or a skill, and tells it.
    void gainMP(CBaseObject& unit, int amount, uint16_t skill = 0);
    void AddProtectorMP(CBaseObject& hero, int amount);  // for the hero's guardian

    int GetHeroBattlePower(const CBaseSoldier& hero) const;

protected:
    // What a hero's row says of how he fights, and what he has brought along.
    void takeOver(CBaseSoldier& hero, const T_HeroInfo& row);
    bool guardianInit(CBaseSoldier& guardian);  // false without a row
    // A pet falls and returns with its hero.
    void shareFate(CBaseSoldier& pet, const CBaseSoldier& owner);
    void face(CBaseObject& unit, battle::Point cell) const;

    E_Game_State m_mode = StateNone;
    uint32_t m_seed = 0;
    uint32_t m_time = 0;  // milliseconds
    uint16_t m_frame = 0;
};
