// Shows a battle on the map: units walk, fight and die. The battle reports each event as soon as it has
// computed it; it is shown here when the attack or skill that causes it hits. The headings name the files of
// their functions.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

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

    // Sets the size of a cell on the current map.
    void InitCurMapInfo(int cellWidth, int cellHeight);
    // Sets the speed of the battle: 1, 2 or 4.
    void SetSpeedUp(int factor);
    int GetSpeedUp() const { return int(m_speed); }
    // Deletes all running actions and all data about units.
    void ClearActionList();
    // Called each frame, before the nodes move.
    void OnSchedule(float dt);

    // --- Figures of units: UnitNodes.cpp
    // These functions return null for heroes that the tables don't have. Figures without a description show
    // nothing.
    static constexpr int SoldierFigures = 5000;  // added to a soldier's kind: the node id of his figure
    // Returns the node id of a hero's figure, and sets `level` to the node's level for this hero.
    static int GetRealHoroId(int hero, int& level);
    // `WithGlow` adds the hero's glow.
    static constexpr bool WithGlow = true;
    INode* GetHeroNode(const Hero* hero, bool glow = false);
    INode* GetHeroNodeByHeroBaseId(int hero, bool glow = false);
    INode* GetSoldierNode(const Soldier* soldier, int level);
    // Preload pictures before they are needed. `own`: in the clothes of the player's side.
    static void preloadHero(int hero);
    static void preloadSoldier(int kind, bool own);
    static void preloadCast();  // the effect of casts that have none of their own
    // Shows to which side a fighter belongs: by the ring at its feet, soldiers also by their clothes, heroes
    // by an outline.
    void ShowSide(INode* node, bool own);
    INode* GetConsortiaBuilding(int building, int level);  // a building of a guild
    // For screens: returns a figure that has a shadow also without a map. Null for unknown nodes.
    engine::Node* GetNodeWithShadow(int node, int level);
    // Changes the figure to that of another hero.
    void UpdateHeroId(INode* node, int hero);
    // Returns `GetProtectorLv` of the node's hero; 0 for nodes that aren't heroes.
    static int GetProtectorLevel(const INode* node);
    // From now on the unit is drawn beside others that fight at the same position.
    void makeRoomFor(INode* node) { m_spacing.join(node); }
    // Sets a fighter's next target, to which it turns when it has stepped aside.
    void aim(const INode* node, INode* target) { m_spacing.aim(node, target); }

    // --- Attacks: ActionBlows.cpp
    // An attack: first the attacker's animation is played, then something may fly to the target, then the
    // damage is shown.
    struct Blow {
        int damage = 0;
        int style = HitNormal;            // a `HitStyle`
        int plunder = 0;                  // loot that the attacker gets
        bool area = false;                // one of several hits of the same attack
        bool suicide = false;             // the attacker dies in the attack
        int variant = 0;                  // variant of the attacker's action
        std::optional<engine::Point> at;  // where on the map it is aimed; without it, at the target
    };
    void Attack(INode* attacker, INode* target, const Blow& blow);
    // Shows that something was collected. `value` chooses the effect: the collected percentage of what the
    // building can store, or the number of things that were found there.
    void PlayCollectAction(INode* node, int value);

    // --- Skills: ActionSkills.cpp, and HeroTraps.cpp for heroes who live in a Carved Post
    // Shows a cast. Returns its serial number, which the skill's hits pass to `HurtNode` and others; -1
    // without a caster, or for an unknown skill. With `facing` -1, a caster who strikes turns to the target.
    int LaunchSkill(INode* caster, int skill, INode* target, int facing = -1);
    // Shows a further pulse of a skill. Its hits may pass the new serial number, which is returned, or `key`,
    // that of the cast. -1 for skills whose pulses aren't shown. With `facing` -1, the pulse has the caster's
    // direction.
    int PlayMassDestruction(INode* caster, int skill, int facing, int key);
    void HeroShapeshift(INode* node, int hero);  // gives a hero the figure of another hero
    // Tell the screen that the player's own guardian casts a skill, or how much rage he has. Nothing happens
    // if `user` is another player.
    void PlayProtectorSkill(int64_t user);
    void UpdateProtectorDander(int64_t user, int value);
    // Effects that are shown while a skill lasts: on a unit, or on the ground for skills that stay at one
    // point. If a skill has several such effects, `level` can choose one.
    void AddAttackBuffer(INode* node, int skill, int level, INode* caster);
    void RemoveAttackBuffer(INode* node, int skill, int level, INode* caster);
    void AddBuffer(INode* node, int skill, int level);
    void RemoveBuffer(INode* node, int skill, int level);
    void RemoveNodeBuffer(INode* node) { m_buffs.removeAll(node); }

    // --- Health: ActionHealth.cpp
    // The values change at once; bars, numbers and deaths follow when the attack or the skill hits. `serial`
    // is the skill's serial number; 0: no skill. "Dander" is a hero's rage.
    static constexpr int Counted = -99;  // as `serial`: already counted, only to be shown
    // Set a unit's maximum; a new unit has full health. `camp`: an `E_Game_Camp_State`. `rage` -1: none.
    void InitCurHp(INode* node, int maximum, int camp) { InitCurHp_Dander(node, maximum, -1, camp); }
    void InitCurHp_Dander(INode* node, int maximum, int rage, int camp);
    void SetCurHp(INode* node, int value);
    void SetDander(INode* node, int value);
    void UpdateDander(INode* node, int change);
    void HurtNode(INode* node, int damage, int serial, int style);  // `style`: a `HitStyle`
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
    // Whether numbers float over units that are hit or healed.
    void SetNumberPlayEnabled(bool on) { m_numbers = on; }
    bool GetNumberPlayEnabled() const { return m_numbers; }

    // --- Reading node descriptions while the game loads
    // Reads some descriptions with each call, and sets `count` to how many were read so far. Returns true
    // when all are read.
    bool CheckAll(int& count);
    int GetCheckCount() const;       // how many descriptions there are
    void Reset() { m_checked = 0; }  // lets `CheckAll` begin again

private:
    struct Health {
        HealthBar::Look look;
        int now = -1;        // health as the battle has computed it; -1: the unit is new
        int dying = 0;       // deaths that weren't shown yet
        bool built = false;  // whether `bar` was built
        HealthBar bar;       // what was shown so far
        float hideIn = 0;    // seconds until the bar is hidden; 0: the bar isn't about to be hidden
        engine::Weak<INode> corpse;
        // Healing that is shown later: when the bar has room for it, or after a revival.
        std::vector<int> tooMuch, afterDeath;
        int revival = 0;  // if not 0, the unit is revived with this health after its death
    };
    enum class HitOutcome {
        Lives,    // the bar has changed, and isn't empty
        Nothing,  // no damage, or the unit has no bar
        TooMuch,  // the bar has no room for this heal
        Empty,    // the bar is empty now
    };

    // In these structs, `look` is a skill's `Mark`.
    struct HurtList {  // a skill whose hits each play another list than the cast
        engine::Weak<INode> caster;
        int list;
    };
    struct Special {  // a skill whose own list is played for each of its hits
        int serial, look;
        engine::Weak<INode> caster;
    };
    struct TimeSkill {  // a skill that stays at a point of the map, where `node` shows it
        engine::Weak<INode> caster, node;
        int look;
    };

    ActionPlayer();

    // Blows
    void AddToActionList(INode* node, const ActionDataPtr& record);
    void showPending();
    void DoNodeAction(INode* node);  // shows the node's blows and skills that have waited
    void OnACLPlayEndEvent(const ActionDataPtr& record);
    void ShowActinResult(const ActionDataPtr& record);  // shows the hits of a blow or skill
    void showImpact(INode* node, const ActionData& record);
    int strike(INode* node, const ActionData& record, int facing);
    bool joinBlow(const INode* attacker, INode* target, int damage, const Blow& blow);

    // Skills
    // The skill with this serial number; null if it has already hit.
    ActionDataPtr launched(int serial) const;
    void strikeToCast(INode* caster, INode* node, const ActionDataPtr& record, int facing);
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
    // Changes a unit's health bar: positive damage hurts, negative heals.
    HitOutcome ShowActinResult2(INode* node, int damage, int plunder, int style);
    void PlayNumber(INode* node, int value, int style);
    bool heal(INode* node, int amount);
    void replay(INode* node, std::vector<int> Health::*queue);
    void leaveCorpse(INode* node, Health& health);

    ActionDataPtr m_blow;                // the last blow, if it hasn't hit yet
    engine::Weak<INode> m_areaAttacker;  // the last attacker, if its attacks hit an area
    engine::Weak<INode> m_caster;        // the last unit that struck to cast a skill; null after an attack
    // Blows and skills that wait for the end of their attacker's animation. The key keeps the attacker alive,
    // since its blow would be lost otherwise.
    std::map<engine::Ptr<INode>, std::vector<ActionDataPtr>> m_pending;

    int m_serial = 0;                                     // the last serial number of a skill
    std::map<int, std::weak_ptr<ActionData>> m_launched;  // skills that will hit, by serial number
    std::vector<Special> m_special;
    std::map<int, HurtList> m_hurts;  // by the skill's serial number
    std::map<int, int> m_absorbs;     // the list that each heal of a skill plays, by its serial number
    std::map<int, int> m_massKeys;    // serial numbers, by the `key` of `PlayMassDestruction`
    std::vector<TimeSkill> m_timeSkills;
    NodeTable<TrapHero> m_trapHeroes;  // the heroes of Carved Posts, by the post's node
    FighterSpacing m_spacing;
    HitNumbers m_hits;
    Impacts m_impacts;

    NodeTable<Health> m_health;
    UnitBuffs m_buffs;
    bool m_numbers = true;  // whether numbers float over units that are hit or healed

    // From the files in `xml/act`, which explain them: figures whose attacks hit an area, and the `Mark`s of
    // some kinds of skills.
    std::set<int> m_areaNodes, m_multiSkills, m_timedSkills, m_massSkills;
    std::map<int, int> m_hurtLists, m_absorbLists;  // action lists, by `Mark`
    int m_checked = 0;                              // number of descriptions read so far
};
