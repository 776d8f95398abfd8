// Shows a battle on the map: units walk, fight and die. The battle reports each event as soon as it has
// computed it; it is shown here when the attack or skill that causes it hits.
#pragma once

#include <map>
#include <optional>
#include <set>

#include "Classes/Logic/scene/act/ActionData.h"
#include "Classes/Logic/scene/act/FighterSpacing.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/act/HitNumbers.h"
#include "Classes/Logic/scene/act/Impacts.h"
#include "Classes/Logic/scene/act/NodeTable.h"
#include "Classes/Logic/scene/act/UnitBuffs.h"
#include "Classes/Logic/scene/act/UnitMoves.h"

class Hero;
class Soldier;
struct T_SkillInfo;

class ActionPlayer : public UnitMoves {
public:
    static ActionPlayer* GetInstance();

    // Sets the cell size of the current map.
    void InitCurMapInfo(int cellWidth, int cellHeight);
    // Sets the speed of the battle: 1, 2 or 4.
    void SetSpeedUp(int factor);
    int GetSpeedUp() const { return int(m_speed); }
    // Deletes all running actions and all data about units.
    void ClearActionList();
    // Called each frame, before the nodes move.
    void OnSchedule(float dt);

    // --- Figures of units. Null for heroes that the tables don't have; figures without a description show
    // nothing
    static constexpr int SoldierFigures = 5000;  // added to a soldier's kind: the node id of his figure
    // Returns the node id of a hero's figure, and sets `level` to the node's level.
    static int GetRealHoroId(int hero, int& level);
    // `WithGlow` adds the hero's glow.
    static constexpr bool WithGlow = true;
    INode* GetHeroNode(const Hero* hero, bool glow = false);
    INode* GetHeroNodeByHeroBaseId(int hero, bool glow = false);
    INode* GetSoldierNode(const Soldier* soldier, int level);
    // Preload pictures before they are needed.
    static void preloadHero(int hero);
    static void preloadSoldier(int kind, bool own);
    static void preloadCast();  // the effect of casts that have none of their own
    // Shows to which side a fighter belongs: by the ring at its feet, soldiers also by their clothes, heroes
    // by an outline.
    void ShowSide(INode* node, bool own);
    INode* GetConsortiaBuilding(int building, int level);
    // For screens: returns a figure with its shadow, which needs no map.
    engine::Node* GetNodeWithShadow(int node, int level);
    // Changes the figure to that of another hero.
    void UpdateHeroId(INode* node, int hero);
    // Returns `GetProtectorLv` of the node's hero; 0 for nodes that aren't heroes.
    static int GetProtectorLevel(const INode* node);
    // From now on the unit is drawn beside others that fight at the same position.
    void makeRoomFor(INode* node) { m_spacing.join(node); }
    void aim(const INode* node, INode* target) { m_spacing.aim(node, target); }

    // --- Attacks. The attacker's animation is played, something may fly, and then the damage is shown
    struct Blow {
        int damage = 0;
        int style = HitNormal;
        int plunder = 0;
        bool area = false;                // one of several hits of the same attack
        bool suicide = false;             // the attacker dies in the attack
        int variant = 0;                  // variant of the attacker's action
        std::optional<engine::Point> at;  // where on the map it is aimed; without it, at the target
    };
    void Attack(INode* attacker, INode* target, const Blow& blow);
    void PlayCollectAction(INode* node, int value);

    // --- Skills. Both functions return a serial number, which the skill's hits pass to `HurtNode` and
    // others; -1 on failure
    int LaunchSkill(INode* caster, int skill, INode* target, int facing = -1);
    // The skill's hits may also pass `key` as their serial number.
    int PlayMassDestruction(INode* caster, int skill, int facing, int key);
    void HeroShapeshift(INode* node, int hero);
    void PlayProtectorSkill(int64_t user);  // tells the screen that the player's own guardian casts
    // Tells the screen the MP of the player's own guardian.
    void UpdateProtectorDander(int64_t user, int value);
    // Effects that are shown while a skill lasts: on a unit, or on the ground for skills that stay at one
    // point.
    void AddAttackBuffer(INode* node, int skill, int level, INode* caster);
    void RemoveAttackBuffer(INode* node, int skill, int level, INode* caster);
    void AddBuffer(INode* node, int skill, int level);
    void RemoveBuffer(INode* node, int skill, int level);
    void RemoveNodeBuffer(INode* node) { m_buffs.removeAll(node); }

    // --- Health. The values change at once; bars, numbers and deaths follow when the attack or the skill
    // hits
    static constexpr int Counted = -99;  // as `serial`: already counted, only to be shown
    void InitCurHp(INode* node, int maximum, int camp) { InitCurHp_Dander(node, maximum, -1, camp); }
    void InitCurHp_Dander(INode* node, int maximum, int rage, int camp);
    void SetCurHp(INode* node, int value);
    void SetDander(INode* node, int value);
    void UpdateDander(INode* node, int change);
    void HurtNode(INode* node, int damage, int serial, int style);
    void ModifyHp(INode* node, int amount, int serial, INode* source = nullptr);
    void ReviveNode(INode* node, int serial, int health);
    // Adds to the health with which a dying unit will be revived. If the unit isn't about to be revived, it
    // is healed.
    void ModifyReviveNodeHP(INode* node, int amount);
    enum class Death { AtOnce, WhenBarIsEmpty };
    void NodeDead(INode* node, Death death);
    // The living heroes and soldiers of this side cheer.
    void Cheer(bool own);
    // Removes from the map the enemies that have no health bar, or an empty one.
    void ClearDeadNode();
    void SetNumberPlayEnabled(bool on) { m_numbers = on; }
    bool GetNumberPlayEnabled() const { return m_numbers; }

    // --- Reads node descriptions while the game loads, some with each call; true when all are read
    bool CheckAll(int& count);
    int GetCheckCount() const;
    void Reset() { m_checked = 0; }

private:
    struct Health {
        HealthBar::Look look;
        int now = -1;
        int dying = 0;  // deaths that weren't shown yet
        bool built = false;
        HealthBar bar;
        float hideIn = 0;
        engine::Weak<INode> corpse;
        // Healing that is shown later: when the bar has room for it, or after a revival.
        std::vector<int> tooMuch, afterDeath;
        int revival = 0;  // if not 0, the unit is revived with this health after its death
    };
    enum class HitOutcome { Lives, Nothing, TooMuch, Empty };

    // For skills whose hits have an effect of their own: the list that each hit plays.
    struct HurtList {
        engine::Weak<INode> caster;
        int list;
    };
    struct Special {  // a skill whose list is played for each of its hits
        int serial, look;
        engine::Weak<INode> caster;
    };
    struct TimeSkill {  // a skill that stays at a point of the map
        engine::Weak<INode> caster, node;
        int look;
    };

    ActionPlayer();

    // Blows
    void AddToActionList(INode* node, const ActionDataPtr& record);
    void DoNodeAction(INode* node);  // shows the node's blows and skills that have waited
    void OnACLPlayEndEvent(const ActionDataPtr& record);
    void ShowActinResult(const ActionDataPtr& record);
    void showImpact(INode* node, const ActionData& record);
    int strike(INode* node, const ActionData& record, int facing);
    bool joinBlow(const INode* attacker, INode* target, int damage, const Blow& blow);

    // Skills
    ActionDataPtr launched(int serial) const;
    void _PlaySkillAction(INode* node, const ActionDataPtr& record);
    bool PlaySkillHurtAction(INode* node, int serial, int damage, int style);
    bool PlayAbsorbAction(INode* source, INode* healed, int amount, int serial);
    int registerSkill(INode* caster, int look);
    bool DoTimeSkill(INode* caster, int look, const INode* target);
    INode* bearerOf(INode* node);

    // A hero who lives in a Carved Post and comes out to cast his skill.
    struct TrapHero {
        engine::Ptr<INode> node;
        std::vector<engine::Weak<INode>> glow;
        float left = 0;  // seconds until the hero returns into his building
    };
    static bool IsHeroTrap(const INode* node);
    INode* ShowHeroTrap(INode* trap, const T_SkillInfo& skill);
    void OnHideHeroTrap(TrapHero hero);
    void stepTraps(float dt);

    // Health
    void changeHealth(INode* node, int change);
    Health* CreateNodeHpProgress(INode* node);
    HitOutcome ShowActinResult2(INode* node, int damage, int plunder, int style);
    void PlayNumber(INode* node, int value, int style);
    bool heal(INode* node, int amount);
    void replay(INode* node, std::vector<int> Health::*queue);
    void leaveCorpse(INode* node, Health& health);

    ActionDataPtr m_blow;  // the last blow, if it hasn't hit yet
    engine::Weak<INode> m_areaAttacker, m_caster;
    // Blows and skills that wait for the end of their attacker's animation. The key keeps the attacker alive,
    // since its blow would be lost otherwise.
    std::map<engine::Ptr<INode>, std::vector<ActionDataPtr>> m_pending;

    int m_serial = 0;
    std::map<int, std::weak_ptr<ActionData>> m_launched;
    std::vector<Special> m_special;
    std::map<int, HurtList> m_hurts;  // by the skill's serial number
    // `m_absorbs`: the list that each heal of a skill plays, by the skill's serial number. `m_massKeys`:
    // serial numbers, by the `key` of `PlayMassDestruction`.
    std::map<int, int> m_absorbs, m_massKeys;
    std::vector<TimeSkill> m_timeSkills;
    NodeTable<TrapHero> m_trapHeroes;
    FighterSpacing m_spacing;
    HitNumbers m_hits;
    Impacts m_impacts;

    NodeTable<Health> m_health;
    UnitBuffs m_buffs;
    bool m_numbers = true;

    // From the files in `xml/act`: figures whose attacks hit an area, and skills of each kind.
    std::set<int> m_areaNodes, m_multiSkills, m_timedSkills, m_massSkills;
    std::map<int, int> m_hurtLists, m_absorbLists;
    int m_checked = 0;  // number of descriptions read so far
};
