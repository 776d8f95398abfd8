// Skills: who casts what and when, whom it hits, what it leaves behind. A cast flies first, or works for a
// while in pulses, or works once. Each time it changes the health of the units that it hits, and gives them
// its buffs.
//
// The code stands in three places: Spells.cpp casts and runs them, SpellEffects.cpp applies them, Buffs.cpp
// keeps what they leave on units.
#pragma once

#include <array>
#include <map>
#include <set>
#include <vector>

#include "Classes/Battle/kernel/SkillValues.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/Skills.h"

class Battle;
class INode;
struct QZ_Hero_Data;

// The events that cast skills: `Condition` in the skill table.
enum E_Battle_State : uint8_t {
    OnStrike = 0,  // before a blow; also spells of the player
    OnEntering = 1,
    OnSetUp = 2,
    OnDeath = 3,
    AfterStrike = 4,
    OnBeingHit = 5,
    OnReady = 6,  // in AI steps
    ByProtector = 7,
    OnHealth = 8,  // while the HP are between two percentages
    OnCritical = 9,
    OnDodge = 10,
    Always = 255,  // casts whatever the skill's condition is
};

// A spell that the player has cast. It stands on the map, and some can be dragged.
struct PlayerSpell final : CBaseObject {
    PlayerSpell() : CBaseObject(UnitType::Spell) {}
    INode* node = nullptr;  // for the display; the battle doesn't use it
};

// A running spell.
struct T_LastSpell {
    CBaseObject* caster = nullptr;
    const T_SkillInfo* skill = nullptr;
    uint32_t key = 0;  // caster and skill: see `GetHeroSpellID`
    CBaseObject* target = nullptr;
    uint8_t x = 0, y = 0;  // the cell that it hits
    E_Game_Camp_State camp = CampDefender;
    uint8_t pulses = 0, hits = 0;     // so far
    uint32_t nextPulse = 0, end = 0;  // battle time in milliseconds
    std::set<uint16_t> buffed, hit;   // primary ids of units
};

// A buff on a unit.
struct T_LastBuffer {
    const T_SkillInfo* skill = nullptr;
    uint32_t key = 0;
    E_Game_Camp_State camp = CampDefender;
    CBaseObject* caster = nullptr;   // null after the caster's death
    double power = 0;                // the caster's attack when the buff began
    uint32_t nextBeat = 0, end = 0;  // battle time in milliseconds
};

class SceneMagicManager {
public:
    explicit SceneMagicManager(Battle& battle);

    void Update();  // in every AI step
    void EndBattle();

    // --- Casting. False if nothing was cast.
    bool HeroCastSkill(CBaseObject& hero, E_Battle_State event);  // the hero's skill, if his MP are full
    void HeroCastTalent(CBaseObject& hero, E_Battle_State event);
    bool ProtectorCastSkill(CBaseSoldier& protector, CBaseObject& hero);
    // Checks event, chance, cooldown and number of casts. `force` casts even while silenced or stunned.
    bool CastMagicFromSystem(uint16_t skill, bool show, CBaseObject& caster, E_Battle_State event,
                             bool force = false);
    // Gives a unit the buff of the building that has hit it.
    void CastBufferFromBuilding(CBaseObject& building, CBaseObject& unit, uint16_t skill);

    // --- The player's spells: six at a time
    bool CastMagicFromPlayer(INode* node, uint16_t skill, battle::Point at);
    void SetMagicPostion(int slot, battle::Point at);
    void StopMagicFromPlayer(const INode* node);
    const std::array<PlayerSpell, 6>& playerSpells() const { return m_playerSpells; }

    // If a skill has killed the unit: casts its last talents, revives it if it has a second life, and counts
    // the loss.
    void AffectObjectLoss(CBaseObject& unit);

    static uint32_t GetHeroSpellID(const CBaseObject& caster, uint16_t skill) {
        return skill + caster.primaryId * 65535u;
    }

private:
    // --- Spells.cpp
    struct Flying {
        CBaseObject* caster;
        const T_SkillInfo* skill;
        CBaseObject* target;
        uint8_t x, y;
        E_Game_Camp_State camp;
        uint32_t arrival;  // battle time in milliseconds
    };
    struct Summon {
        uint32_t expiry;  // battle time in milliseconds
        uint16_t owner;   // primary id of his summoner
        bool diesWithSummoner;
    };
    struct CastRecord {
        uint16_t last = 0;  // battle time of the last cast, in tenths of a second
        uint16_t count = 0;
    };
    struct Aim;

    bool CanCastMagic(const CBaseObject& caster, const T_SkillInfo& skill) const;
    bool CastMagicFromHero(const T_SkillInfo& skill, bool show, CBaseObject& caster, bool force);
    bool findTarget(const T_SkillInfo& skill, CBaseObject& caster, Aim& aim);
    bool isReady(const T_SkillInfo& skill, uint32_t key) const;
    T_LastSpell spellOf(const T_SkillInfo& skill, CBaseObject& caster, CBaseObject* target) const;
    void CastSpell(T_LastSpell& spell);
    void EndSpell(CBaseObject& caster, CBaseObject* target, uint16_t skill);
    void RemoveSpell(uint32_t key);
    void UpdateDelayMagic();  // spells that fly
    void UpdateLastSpell();   // spells that work for a while
    void CastSummon(const T_LastSpell& spell);
    void UpdateLastSummon();
    void ReclaimSummonHero(const CBaseObject& owner);  // removes the summoned heroes who die with `owner`
    void dismiss(uint16_t summoned);

    // --- SpellEffects.cpp
    struct Choice;
    void AffectSpell(CBaseObject* single, battle::Point impact, T_LastSpell& spell, bool shaped);
    void gather(E_Game_Camp_State camp, const Choice& choice, std::vector<CBaseObject*>& found);
    // Adds a target to the list.
    void InsertItor(std::vector<CBaseObject*>& list, CBaseObject* unit, bool shuffle);
    bool inShape(const CBaseObject& caster, battle::Point impact, const CBaseObject& unit,
                 const T_SkillInfo& skill) const;
    // Without a caster, `power` replaces his strength. False for a miss, after which no buffs follow.
    bool _affectSpell(CBaseObject* caster, double power, CBaseObject& target, const T_SkillInfo& skill,
                      int shared);
    void _affectTransfer(CBaseObject& caster, CBaseObject& target, const T_SkillInfo& skill);

    // --- Buffs.cpp
    using UnitBuffs = std::map<uint32_t, T_LastBuffer>;
    void AffectBuffer(CBaseObject& caster, CBaseObject& target, T_LastSpell& spell);
    bool mayAffect(const CBaseObject& unit, int kind, int value) const;
    // Whether the unit can have one more buff from skills of this family.
    bool CheckBufferMark(const CBaseObject& unit, uint16_t mark) const;
    // `apply` false: undoes the buff.
    void _affect_Buffer(CBaseObject& unit, const T_LastBuffer& buffer, bool apply);
    void applyBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value);
    void undoBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value);
    void changeHealth(CBaseObject& unit, const T_SkillInfo& skill, int percent);
    void changeMaxHP(CBaseObject& unit, int percent, bool heals);
    uint32_t DealHeartbeat(CBaseObject& unit, const T_LastBuffer& buffer);
    void UpdateLastBuffer();
    void RemoveBufferEffect(CBaseObject& unit, int kind);
    // Ends buffs by the `BufferEffect` of their skills: bit k of `mask` stands for effect k + 1.
    void DisperseBuffer(CBaseObject& unit, uint16_t mask);
    bool Transformer(CBaseSoldier& unit, uint16_t hero);  // gives the unit another hero's skill
    void UnTransformer(CBaseObject& unit);
    void PushRevivalNode(CBaseObject& unit);  // the unit will be revived soon
    void DealRevivalNode();                   // revives the units whose time has come

    Battle& m_battle;
    std::array<PlayerSpell, 6> m_playerSpells;
    std::map<uint32_t, Flying> m_flying;       // by key
    std::map<uint32_t, T_LastSpell> m_spells;  // by key
    std::map<uint32_t, CastRecord> m_casts;    // by key
    std::map<uint16_t, Summon> m_summons;      // by primary id
    std::set<uint16_t> m_deadTalents;          // units whose last talents were cast since the last `Update`

    // Buffs by the unit's primary id: `m_single` has one of each kind, `m_stacked` those that add up, in
    // order.
    std::map<uint16_t, UnitBuffs> m_single, m_stacked;
    uint32_t m_lastStacked = 0;
    std::vector<CBaseObject*> m_revivals;
    const CBaseObject* m_reviving = nullptr;  // the unit that is being revived
};
