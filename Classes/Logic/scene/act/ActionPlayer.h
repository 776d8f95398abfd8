// Shows on a map what happens to those who are there: they walk, fight and fall. Battles tell it all of that
// as it is computed; here it takes the time that it takes to be seen.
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

    // For the map that is shown now.
    void InitCurMapInfo(int cellWidth, int cellHeight);
    // Everything on the map takes place 1, 2 or 4 times as fast.
    void SetSpeedUp(int factor);
    int GetSpeedUp() const { return int(m_speed); }
    // Forgets all that is under way: the battle is over.
    void ClearActionList();
    // Each frame, before anybody moves.
    void OnSchedule(float dt);

    // --- Who is shown. Null for somebody whom the tables or the pictures don't know.
    // The number of a hero's figure, and which of its levels.
    static int GetRealHoroId(int hero, int& level);
    // With extras: the glow of his quality, at his feet and around him.
    INode* GetHeroNode(const Hero* hero, bool extras);
    INode* GetHeroNodeByHeroBaseId(int hero, bool extras);
    INode* GetSoldierNode(const Soldier* soldier, int level);
    // Their pictures, before they are seen.
    static void preloadHero(int hero);
    static void preloadSoldier(int kind, bool own);
    static void preloadCast();  // what anybody shows who casts a skill
    // Who fights shows for whom: soldiers by what they wear, heroes by nothing but the ring they stand in.
    void ShowSide(INode* node, bool own);
    INode* GetConsortiaBuilding(int building, int level);
    // For screens: the figure on its shadow, which lives without a map.
    engine::Node* GetNodeWithShadow(int node, int level);
    // He has become another hero, and goes on with what he did.
    void UpdateHeroId(INode* node, int hero);
    // 0 for anybody but a hero.
    static int GetProtectorLevel(const INode* node);
    // He is seen beside others who fight at the same place.
    void makeRoomFor(INode* node) { m_spacing.join(node); }
    void aim(const INode* node, INode* target) { m_spacing.aim(node, target); }

    // --- Blows. The attacker strikes, something may fly, and only then is the blow felt.
    struct Blow {
        int damage = 0;
        int style = HitNormal;
        int plunder = 0;
        bool area = false;                // one of several hits of the same blow
        bool suicide = false;             // the attacker dies by it
        int variant = 0;                  // of his action
        std::optional<engine::Point> at;  // on the map; else it goes for the target itself
    };
    void Attack(INode* attacker, INode* target, const Blow& blow);
    void PlayCollectAction(INode* node, int value);

    // --- Skills. They answer a number by which the hits that follow name them, or -1.
    int LaunchSkill(INode* caster, int skill, INode* target, int facing = -1);
    // Hits may name it by the key, too.
    int PlayMassDestruction(INode* caster, int skill, int facing, int key);
    void HeroShapeshift(INode* node, int hero);
    void PlayProtectorSkill(int64_t user);
    void UpdateProtectorDander(int64_t user, int value);
    // What is seen while a skill lasts: on somebody, or on the ground for skills that stay there.
    void AddAttackBuffer(INode* node, int skill, int level, INode* caster);
    void RemoveAttackBuffer(INode* node, int skill, int level, INode* caster);
    void AddBuffer(INode* node, int skill, int level);
    void RemoveBuffer(INode* node, int skill, int level);
    void RemoveNodeBuffer(INode* node) { m_buffs.removeAll(node); }

    // --- Health. What the battle has computed counts at once; bars, numbers and deaths follow when the blow
    // or the skill is felt.
    static constexpr int Counted = -99;  // as the skill of a change whose turn to be seen has come
    void InitCurHp(INode* node, int maximum, int camp) { InitCurHp_Dander(node, maximum, -1, camp); }
    void InitCurHp_Dander(INode* node, int maximum, int rage, int camp);
    void SetCurHp(INode* node, int value);
    void SetDander(INode* node, int value);
    void UpdateDander(INode* node, int change);
    void HurtNode(INode* node, int damage, int serial, int style);
    void ModifyHp(INode* node, int amount, int serial, INode* source = nullptr);
    void ReviveNode(INode* node, int serial, int health);
    // Somebody who is going to get up again will have more.
    void ModifyReviveNodeHP(INode* node, int amount);
    void NodeDead(INode* node, bool onlyWhenEmpty);
    // Whoever still stands on this side is glad.
    void Cheer(bool own);
    // Enemies whose bars are empty leave the map.
    void ClearDeadNode();
    void SetNumberPlayEnabled(bool on) { m_numbers = on; }
    bool GetNumberPlayEnabled() const { return m_numbers; }

    // --- Reads descriptions ahead while the game loads: some more with each call. True when all are read.
    bool CheckAll(int& count);
    int GetCheckCount() const;
    void Reset() { m_checked = 0; }

private:
    struct Health {
        HealthBar::Look look;
        int now = -1;
        int dying = 0;  // deaths that haven't been seen yet
        bool built = false;
        HealthBar bar;
        float hideIn = 0;
        engine::Weak<INode> corpse;
        std::vector<int> tooMuch, afterDeath;  // heals that wait until they fit, or until he is back
        int revival = 0;                       // gets up with so much as soon as he has fallen
    };
    enum class HitOutcome { Lives, Nothing, TooMuch, Empty };

    // Skills whose hits look like something of their own.
    struct HurtList {
        engine::Weak<INode> caster;
        int list;
    };
    struct Special {  // its list plays for every hit
        int serial, look;
        engine::Weak<INode> caster;
    };
    struct TimeSkill {  // lies on the ground
        engine::Weak<INode> caster, node;
        int look;
    };

    ActionPlayer();

    // Blows
    void AddToActionList(INode* node, const ActionDataPtr& record) { m_pending[node].push_back(record); }
    void DoNodeAction(INode* node);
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
    int enter(INode* caster, int look);
    bool DoTimeSkill(INode* caster, int look, const INode* target);
    INode* bearerOf(INode* node);

    // Carved Posts: the hero who lives in one comes out for his skill.
    struct TrapHero {
        engine::Ptr<INode> node;
        std::vector<engine::Weak<INode>> glow;
        float left = 0;  // seconds until he goes in again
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

    ActionDataPtr m_blow;  // the last one
    engine::Weak<INode> m_areaAttacker, m_caster;
    // Until their node has finished its own move. It stays alive so long, or nobody would feel its blow.
    std::map<engine::Ptr<INode>, std::vector<ActionDataPtr>> m_pending;

    int m_serial = 0;
    std::map<int, std::weak_ptr<ActionData>> m_launched;
    std::vector<Special> m_special;
    std::map<int, HurtList> m_hurts;  // by serial, like the next ones
    std::map<int, int> m_absorbs, m_massKeys;
    std::vector<TimeSkill> m_timeSkills;
    NodeTable<TrapHero> m_trapHeroes;
    FighterSpacing m_spacing;
    HitNumbers m_hits;
    Impacts m_impacts;

    NodeTable<Health> m_health;
    UnitBuffs m_buffs;
    bool m_numbers = true;

    // What the descriptions say: figures whose blows hit an area; skills of each kind.
    std::set<int> m_areaNodes, m_multiSkills, m_timedSkills, m_massSkills;
    std::map<int, int> m_hurtLists, m_absorbLists;
    int m_checked = 0;  // descriptions so far
};
