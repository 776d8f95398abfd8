// Attacks, skills and health bars on the map: what is shown, and when.
#include "Classes/Battle/kernel/SkillValues.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "tests/Logic/HillTest.h"

using engine::Point;

namespace {

constexpr int HisStomp = 3111;
constexpr int Attackers = CampAttacker, Defenders = CampDefender;

struct BattleShowTest : HillTest {
    BattleShowTest() {
        textTables()._initLang();
        textTables().LoadTextInfo();
        SceneManager::GetInstance()->GetScene(SceneKind::Battle, Maps::HomeHill);
        soldier = fighter(ObjectSoldier, Panhead, {4500, 2500}, Attackers, 100);
        enemy = fighter(ObjectSoldier, Panhead, {4600, 2500}, Defenders, 100);
    }
    ~BattleShowTest() override {
        player->ClearActionList();
        map->ClearNode();
        for (GameObject* object : objects) GameObjectManager::Instance()->DestoryObject(object);
        SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
    }

    INode* fighter(E_GameObjectType type, int id, Point at, int side, int health, int rage = -1) {
        GameObject* object = GameObjectManager::Instance()->CreateObject(type, uint16_t(id));
        objects.push_back(object);
        INode* node = type == ObjectHero ? player->GetHeroNode(static_cast<Hero*>(object)) : stand(at);
        if (type == ObjectHero) {
            node->setPosition(at);
            map->AddNode(node);
        }
        node->SetData(object);
        player->PlayAction(node, ActionStand, 0);
        player->InitCurHp_Dander(node, health, rage, side);
        return node;
    }
    void pass(float time) {
        for (int i = 0; i < int(time * 30 + 0.5f); ++i) {
            player->OnSchedule(1 / 30.f);
            frames();
        }
    }
    static D_ProgressEx* bar(INode* node) {
        auto* group = node->findChild(HealthBar::GroupTag);
        return group ? static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag)) : nullptr;
    }
    static int health(INode* node) { return bar(node) ? bar(node)->GetCurrentValue() : -1; }
    // The numbers that float over units.
    std::vector<std::string> numbers() const {
        std::vector<std::string> texts;
        for (engine::Node* child : map->GetContentNode()->children())
            if (auto* label = dynamic_cast<D_Label*>(child)) texts.push_back(label->GetText());
        return texts;
    }

    ActionPlayer* player = ActionPlayer::GetInstance();
    std::vector<GameObject*> objects;
    INode *soldier, *enemy;
};

TEST_F(BattleShowTest, damage_is_shown_when_the_attack_has_hit) {
    player->Attack(soldier, enemy, {.damage = 30});
    EXPECT_EQ(soldier->facing, Facing::Right);
    EXPECT_EQ(soldier->GetStatus(), 0);  // the attack is still being shown
    pass(0.1f);
    EXPECT_EQ(bar(enemy), nullptr);
    pass(1);
    EXPECT_EQ(health(enemy), 70);
    EXPECT_TRUE(bar(enemy)->isVisible());
    EXPECT_TRUE(numbers().empty());
    pass(5.1f);
    EXPECT_FALSE(bar(enemy)->isVisible());

    // The next attack ends the previous one early, so that its damage isn't lost.
    player->Attack(soldier, enemy, {.damage = 10});
    player->Attack(soldier, enemy, {.damage = 10, .style = HitCritical});
    EXPECT_EQ(health(enemy), 60);
    pass(1);
    EXPECT_EQ(health(enemy), 50);
    EXPECT_EQ(numbers(), std::vector<std::string>{"-10"});
    player->Attack(soldier, enemy, {.style = HitMissed});
    pass(1.5f);
    EXPECT_EQ(numbers(), std::vector<std::string>{"MISS"});
    pass(2);
    EXPECT_TRUE(numbers().empty());
}

TEST_F(BattleShowTest, every_hit_shows_its_number) {
    using Texts = std::vector<std::string>;
    player->HurtNode(enemy, 10, 0, HitNormal);
    pass(0.6f);
    player->HurtNode(enemy, 15, 0, HitNormal);
    player->HurtNode(soldier, 5, 0, HitNormal);  // a unit beside the enemy
    EXPECT_EQ(numbers(), (Texts{"-10", "-15", "-5"}));
    pass(0.6f);
    EXPECT_EQ(numbers(), (Texts{"-15", "-5"}));
    pass(0.6f);
    EXPECT_TRUE(numbers().empty());
}

TEST_F(BattleShowTest, units_have_the_colour_of_their_side) {
    const auto colour = [](const INode* node) {
        return static_cast<engine::Sprite*>(node->GetShadow())->getTextureRect().origin.x;
    };
    const INode* friends = fighter(ObjectSoldier, Panhead, {4700, 2500}, Attackers, 100);
    const INode* passerBy = stand({4800, 2500}, PanheadFigure);
    EXPECT_EQ(colour(friends), colour(soldier));
    EXPECT_NE(colour(enemy), colour(soldier));
    EXPECT_NE(colour(passerBy), colour(soldier));
    EXPECT_NE(colour(passerBy), colour(enemy));
    EXPECT_EQ(friends->GetNodeInfo(), passerBy->GetNodeInfo());
    EXPECT_NE(enemy->GetNodeInfo(), friends->GetNodeInfo());  // in other colours
}

TEST_F(BattleShowTest, a_unit_disappears_when_the_deadly_hit_is_shown) {
    player->Attack(soldier, enemy, {.damage = 100});
    pass(0.1f);
    EXPECT_FALSE(enemy->hidden);
    pass(1);
    EXPECT_TRUE(enemy->hidden);
    player->ClearDeadNode();
    frames();
    EXPECT_EQ(map->nodes().size(), 1u);

    // If an attacker is removed before his hit is shown, its damage is shown all the same.
    INode* other = fighter(ObjectSoldier, Panhead, {4600, 2500}, Defenders, 100);
    player->Attack(soldier, other, {.damage = 40});
    map->RemoveNode(soldier);
    pass(0.2f);
    EXPECT_EQ(health(other), 60);

    INode* trap = fighter(ObjectSoldier, Panhead, {4400, 2500}, Defenders, 50);
    player->Attack(trap, other, {.damage = 60, .suicide = true});
    pass(1);
    EXPECT_TRUE(trap->hidden);
    EXPECT_TRUE(other->hidden);
}

TEST_F(BattleShowTest, each_shell_of_a_tower_is_shown) {
    INode* tower = stand({4200, 2500}, Houses::SoupTower);
    const size_t people = map->nodes().size();
    for (int shells : {1, 2}) {
        size_t flying = 0;
        player->Attack(tower, enemy, {.variant = shells > 1 ? shells : 0});
        for (int i = 0; i < 60; ++i) {
            pass(0.034f);
            flying = std::max(flying, map->nodes().size() - people);
        }
        EXPECT_EQ(flying, size_t(shells));
    }
}

TEST_F(BattleShowTest, all_hits_of_a_skill_are_shown_together) {
    INode* burl = fighter(ObjectHero, Burl, {4550, 2560}, Attackers, 900, 10000);
    INode* second = fighter(ObjectSoldier, Panhead, {4640, 2520}, Defenders, 100);
    const int launch = player->LaunchSkill(burl, HisStomp, burl);
    EXPECT_GT(launch, 0);
    player->HurtNode(enemy, 20, launch, HitNormal);
    player->HurtNode(second, 100, launch, HitCritical);
    pass(0.1f);
    EXPECT_EQ(bar(enemy), nullptr);
    pass(1);
    EXPECT_EQ(health(enemy), 80);
    EXPECT_EQ(numbers(), (std::vector<std::string>{"-20", "-100"}));
    EXPECT_TRUE(second->hidden);
    player->HurtNode(enemy, 20, launch, HitNormal);  // the skill is over, so that this hit is shown at once
    EXPECT_EQ(health(enemy), 60);
    EXPECT_EQ(player->LaunchSkill(burl, 9999, enemy), -1);
    EXPECT_EQ(player->LaunchSkill(nullptr, HisStomp, enemy), -1);

    // A stunned unit has stars around its head until its last stun ends.
    player->AddBuffer(enemy, HisStomp, Buff::Stun);
    player->AddBuffer(enemy, HisStomp, Buff::Stun);
    const size_t dizzy = enemy->children().size();
    player->RemoveBuffer(enemy, HisStomp, Buff::Stun);
    EXPECT_EQ(enemy->children().size(), dizzy);
    player->RemoveBuffer(enemy, HisStomp, Buff::Stun);
    EXPECT_EQ(enemy->children().size(), dizzy - 1);
}

TEST_F(BattleShowTest, healing_is_shown_after_the_damage_before_it) {
    player->HurtNode(soldier, 20, 0, HitNormal);
    player->ModifyHp(soldier, 50, 0);
    EXPECT_EQ(health(soldier), 80);
    player->HurtNode(soldier, 40, 0, HitNormal);
    EXPECT_EQ(health(soldier), 90);
    EXPECT_EQ(numbers(), (std::vector<std::string>{"-20", "+50", "-40"}));
    player->ModifyHp(soldier, INT32_MAX, 0);
    EXPECT_EQ(health(soldier), 90);
}

TEST_F(BattleShowTest, a_revival_is_shown_only_after_the_death) {
    player->HurtNode(soldier, 60, 0, HitNormal);
    player->Attack(enemy, soldier, {.damage = 40});
    player->ReviveNode(soldier, 0, 80);
    player->ModifyHp(soldier, 10, 0);
    pass(0.1f);
    EXPECT_EQ(health(soldier), 40);
    pass(1);
    EXPECT_FALSE(soldier->hidden);
    EXPECT_EQ(health(soldier), 90);

    player->HurtNode(soldier, 90, 0, HitNormal);
    EXPECT_TRUE(soldier->hidden);
    player->ReviveNode(soldier, 0, 50);
    EXPECT_FALSE(soldier->hidden);
    EXPECT_EQ(health(soldier), 50);
}

TEST_F(BattleShowTest, a_hero_inside_a_post_is_visible_while_he_casts_a_skill) {
    NormalMap* field = SceneManager::GetInstance()->FindScene(SceneKind::Battle)->GetMapLayer();
    field->RemoveMapNode();
    // In this state a post stores the kind of its hero instead of his id.
    GameLogic::Instance()->SetGameState(StateRaidReplay);
    auto* post = static_cast<Building*>(
        GameObjectManager::Instance()->CreateObject(ObjectBuilding, Houses::CarvedPost));
    objects.push_back(post);
    post->SetLvl(1);
    post->SetStored(Burl);
    INode* carved = NodeManager::GetInstance()->GetNode(Houses::CarvedPost);
    field->AddNode(carved, post);

    EXPECT_GT(player->LaunchSkill(carved, HisStomp, enemy), 0);
    const auto isOut = [&] {
        constexpr int heroInPost = 1700;  // the figure of the hero while he stands in his post
        return std::ranges::any_of(field->nodes(),
                                   [](INode* node) { return node->GetNodeId() == heroInPost; });
    };
    pass(1.2f);
    player->LaunchSkill(carved, HisStomp, enemy);
    pass(1.2f);
    EXPECT_TRUE(isOut());
    pass(0.8f);
    EXPECT_FALSE(isOut());
    GameLogic::Instance()->SetGameState(StateLogin);
}

TEST_F(BattleShowTest, the_battle_screen_is_told_of_the_health_of_own_heroes) {
    static std::vector<std::array<int, 3>> heard;  // static, since listeners can't be removed
    NC::AddListener(NC::HealthBegins, [] {
        heard.push_back({NC::HealthBegins, int(NC::GetCurrentArg<unsigned>(1)), NC::GetCurrentArg<int>(2)});
    });
    NC::AddListener(NC::HealthChanges, [] {
        heard.push_back({NC::HealthChanges, NC::GetCurrentArg<int>(2), NC::GetCurrentArg<int>(3)});
    });
    INode* marta = fighter(ObjectHero, MartaRye, {4450, 2560}, Attackers, 900, 0);
    fighter(ObjectHero, Burl, {4650, 2560}, Defenders, 900, 0);
    player->HurtNode(marta, 100, 0, HitNormal);
    EXPECT_EQ(heard,
              (std::vector<std::array<int, 3>>{{NC::HealthBegins, 0, 900}, {NC::HealthChanges, 900, 800}}));
    player->SetDander(marta, 12000);
    auto* rage =
        static_cast<D_ProgressEx*>(marta->findChild(HealthBar::GroupTag)->findChild(HealthBar::RageTag));
    EXPECT_EQ(rage->GetCurrentValue(), 10000);
    pass(6);
    EXPECT_TRUE(bar(marta)->isVisible());
}

}  // namespace
