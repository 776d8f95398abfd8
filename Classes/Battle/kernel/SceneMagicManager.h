// Skills: who casts what and when, whom it hits, and for how long. A cast flies first, or works for a while
// in pulses, or works once. Each time it changes the health of the units that it hits, and gives them its
// buffs.
//
// Spells.cpp casts skills and runs them, SpellEffects.cpp applies them to units, and Buffs.cpp has the buffs.
#pragma once

#include <array>
#include <map>
#include <optional>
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
    bool isCast() const { return currentSkill != 0; }  // false: free for the next spell

    INode* node = nullptr;  // for the display; the battle doesn't use it
};

// A skill that is being cast, or that works for a while.
struct T_LastSpell {
    CBaseObject* caster = nullptr;
    const T_SkillInfo* skill = nullptr;
    uint32_t key = 0;  // caster and skill: see `GetHeroSpellID`
    CBaseObject* target = nullptr;
    uint8_t x = 0, y = 0;  // the cell that it hits
    E_Game_Camp_State camp = CampDefender;
    uint8_t pulses = 0;               // number of pulses so far; after 255 it counts on from 1
    uint8_t hits = 0;                 // units that it has hit, at most 255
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
    // Casts the hero's talents for this event, and those of his pet. Other units have none.
    void HeroCastTalent(CBaseObject& hero, E_Battle_State event);
    // Casts the guardian's skill from the position of `hero`, if the guardian's MP are full.
    bool ProtectorCastSkill(CBaseSoldier& protector, CBaseObject& hero);
    // Checks event, chance, cooldown and number of casts. `show`: whether the cast has an animation. `force`
    // casts even while silenced or stunned.
    bool CastMagicFromSystem(uint16_t skill, bool show, CBaseObject& caster, E_Battle_State event,
                             bool force = false);
    static constexpr bool Shown = true, Unseen = false;  // values of `show`
    // Gives a unit the buff of the building that has hit it.
    void CastBufferFromBuilding(CBaseObject& building, CBaseObject& unit, uint16_t skill);

    // --- The player's spells: six at a time
    using PlayerSpells = std::array<PlayerSpell, 6>;
    const PlayerSpells& playerSpells() const { return m_playerSpells; }
    // Positions are in map units. `node`: the spell's figure, which the battle only passes on.
    bool CastMagicFromPlayer(INode* node, uint16_t skill, battle::Point at);
    void SetMagicPostion(int slot, battle::Point at);  // `slot`: an index of `playerSpells`
    void StopMagicFromPlayer(const INode* node);       // forgets the figure; the spell continues

    // If a skill has killed the unit: casts its last talents, revives it if it has a second life, and counts
    // the loss.
    void AffectObjectLoss(CBaseObject& unit);

    // The key of a cast: a caster runs each of his skills once at a time.
    static uint32_t GetHeroSpellID(const CBaseObject& caster, uint16_t skill) {
        return skill + caster.primaryId * 65535u;
    }

private:
    // --- Spells.cpp
    struct Flying {
        CBaseObject* caster;
        const T_SkillInfo* skill;
        CBaseObject* target;
        uint8_t x, y;  // the target's cell when the skill was cast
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
    struct Aim {
        CBaseObject* target;
        battle::Point cell;  // the target's cell; of a large target, the cell nearest to the caster
    };

    // False if the caster is silenced or stunned.
    bool CanCastMagic(const CBaseObject& caster, const T_SkillInfo& skill) const;
    // Casts without the checks of `CastMagicFromSystem`, but finds a target first.
    bool CastMagicFromHero(const T_SkillInfo& skill, bool show, CBaseObject& caster, bool force);
    // Empty: no target is in reach.
    std::optional<Aim> findTarget(const T_SkillInfo& skill, CBaseObject& caster);
    bool isReady(const T_SkillInfo& skill, uint32_t key) const;
    T_LastSpell spellOf(const T_SkillInfo& skill, CBaseObject& caster, CBaseObject* target) const;
    void CastSpell(T_LastSpell& spell);  // applies the spell once: called for each pulse, or only at the cast
    // Ends a cast, and notifies the views.
    void EndSpell(CBaseObject& caster, CBaseObject* target, uint16_t skill);
    void freeCaster(CBaseObject& caster);  // the cast is over, and a player's spell can be used again
    void RemoveSpell(uint32_t key);        // ends a spell that flies or works
    void UpdateDelayMagic();               // updates the spells that fly
    void UpdateLastSpell();                // updates the spells that work for a while
    void CastSummon(const T_LastSpell& spell);
    void UpdateLastSummon();                           // removes summoned heroes whose time is over
    void ReclaimSummonHero(const CBaseObject& owner);  // removes the summoned heroes who die with `owner`
    void dismiss(uint16_t summoned);                   // removes a summoned hero, by his primary id

    // --- SpellEffects.cpp
    struct Choice;
    using Units = std::vector<CBaseObject*>;
    // Applies a spell to `single`, unless that is null, and to as many units around the cell `impact` as the
    // skill says.
    void AffectSpell(CBaseObject* single, battle::Point impact, T_LastSpell& spell);
    Units chooseUnits(CBaseObject* single, battle::Point impact, T_LastSpell& spell);
    void gather(E_Game_Camp_State camp, const Choice& choice, Units& found);
    // Adds a unit at the end of the list; with `shuffle`, one in three at a random place.
    void InsertItor(Units& list, CBaseObject* unit, bool shuffle);
    bool inShape(const CBaseObject& caster, battle::Point impact, const CBaseObject& unit,
                 const T_SkillInfo& skill) const;
    // Changes the HP of one unit. Without a caster, `power` replaces his strength. `shared`: how many units
    // share the damage. False for a miss, after which no buffs follow.
    bool _affectSpell(CBaseObject* caster, double power, CBaseObject& target, const T_SkillInfo& skill,
                      int shared = 1);
    // The caster jumps to the target, or pulls it to himself: see `SkillTransfer`.
    void _affectTransfer(CBaseObject& caster, CBaseObject& target, const T_SkillInfo& skill);

    // --- Buffs.cpp
    using UnitBuffs = std::map<uint32_t, T_LastBuffer>;  // see `m_single`
    // Gives a unit the buffs of a spell, unless it is immune to one of them.
    void AffectBuffer(CBaseObject& caster, CBaseObject& target, T_LastSpell& spell);
    // Whether the unit can have one more buff from skills of this family.
    bool CheckBufferMark(const CBaseObject& unit, uint16_t mark) const;
    // `apply` false: undoes the buff.
    void _affect_Buffer(CBaseObject& unit, const T_LastBuffer& buffer, bool apply);
    // `kind`: a `Buff::Kind`. `value`: its `BufferValue`.
    void applyBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value);
    void undoBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value);
    void changeHealth(CBaseObject& unit, const T_SkillInfo& skill, int percent);
    // When a buff is applied, the unit also gains the HP by which its maximum rises.
    void changeMaxHP(CBaseObject& unit, int percent, bool apply);
    // Applies what a buff does on each heartbeat. Returns the battle time of the next one.
    uint32_t DealHeartbeat(CBaseObject& unit, const T_LastBuffer& buffer);
    void UpdateLastBuffer();  // runs all buffs, and removes those of dead units
    void runBuff(CBaseObject& unit, UnitBuffs& buffs, uint32_t key);
    void endBuff(CBaseObject& unit, UnitBuffs& buffs, UnitBuffs::iterator buff);
    // Tells the views that the unit's buffs of this kind end. The buffs themselves stay.
    void RemoveBufferEffect(CBaseObject& unit, int kind);
    // Ends buffs by the `BufferEffect` of their skills: bit k of `mask` stands for effect k + 1.
    void DisperseBuffer(CBaseObject& unit, uint16_t mask);
    bool Transformer(CBaseSoldier& unit, uint16_t hero);  // gives the unit another hero's skill
    void UnTransformer(CBaseObject& unit);
    void PushRevivalNode(CBaseObject& unit);  // the unit will be revived soon
    void DealRevivalNode();                   // revives the units whose time has come

    Battle& m_battle;
    PlayerSpells m_playerSpells;
    // By caster and skill: see `GetHeroSpellID`.
    std::map<uint32_t, Flying> m_flying;
    std::map<uint32_t, T_LastSpell> m_spells;
    std::map<uint32_t, CastRecord> m_casts;
    std::map<uint16_t, Summon> m_summons;  // by the summoned hero's primary id
    int m_summoning = 0;                   // how many calls of `CastSummon` are running, each inside the last
    std::set<uint16_t> m_deadTalents;      // units whose last talents were cast since the last `Update`

    // Buffs by the unit's primary id: `m_single` has one of each kind, by this kind; `m_stacked` those that
    // add up, by a number that rises with each of them.
    std::map<uint16_t, UnitBuffs> m_single, m_stacked;
    uint32_t m_lastStacked = 0;               // the number of the latest buff in `m_stacked`
    Units m_revivals;                         // dead units that will be revived, in this order
    const CBaseObject* m_reviving = nullptr;  // the unit that is being revived
};
