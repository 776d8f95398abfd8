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

constexpr int BurlsStomp = 3111;  // a skill
constexpr int NoSkill = 0;        // the hit isn't from a skill

struct BattleShowTest : HillTest {
    BattleShowTest() {
        textTables()._initLang();
        textTables().LoadTextInfo();
        SceneManager::GetInstance()->GetScene(SceneKind::Battle, Maps::HomeHill);
        soldier = addSoldier({4500, 2500}, CampAttacker);
        enemy = addSoldier({4600, 2500}, CampDefender);
    }
    ~BattleShowTest() override {
        player->ClearActionList();
        map->ClearNode();
        for (GameObject* object : objects) GameObjectManager::Instance()->DestoryObject(object);
        SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
    }

    static constexpr int SoldiersHealth = 100, HeroesHealth = 900, FramesASecond = 30;

    INode* addSoldier(Point at, E_Game_Camp_State side) {
        INode* node = stand(at);
        node->SetData(make(ObjectSoldier, Panhead));
        constexpr int noRage = -1;
        return join(node, side, SoldiersHealth, noRage);
    }
    INode* addHero(E_HeroKind kind, Point at, E_Game_Camp_State side, int rage = 0) {
        GameObject* hero = make(ObjectHero, kind);
        INode* node = player->GetHeroNode(static_cast<Hero*>(hero));
        node->setPosition(at);
        map->AddNode(node);
        node->SetData(hero);
        return join(node, side, HeroesHealth, rage);
    }
    GameObject* make(E_GameObjectType type, uint16_t id) {
        objects.push_back(GameObjectManager::Instance()->CreateObject(type, id));
        return objects.back();
    }
    INode* join(INode* node, E_Game_Camp_State side, int health, int rage) {
        player->PlayAction(node, ActionStand, 0);
        player->InitCurHp_Dander(node, health, rage, side);
        return node;
    }
    void hurt(INode* node, int damage) { player->HurtNode(node, damage, NoSkill, HitNormal); }
    void pass(float seconds) {
        for (int i = 0; i < int(seconds * FramesASecond + 0.5f); ++i) {
            player->OnSchedule(1.f / FramesASecond);
            frames();
        }
    }
    static D_ProgressEx* bar(INode* node) {
        auto* group = node->findChild(HealthBar::GroupTag);
        return group ? static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag)) : nullptr;
    }
    // The health that a unit's bar shows; -1 without a bar.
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
    INode *soldier, *enemy;  // beside each other, with full health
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
    hurt(enemy, 10);
    pass(0.6f);
    hurt(enemy, 15);
    hurt(soldier, 5);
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
    const INode* friends = addSoldier({4700, 2500}, CampAttacker);
    const INode* passerBy = stand({4800, 2500}, PanheadFigure);
    EXPECT_EQ(colour(friends), colour(soldier));
    EXPECT_NE(colour(enemy), colour(soldier));
    EXPECT_NE(colour(passerBy), colour(soldier));
    EXPECT_NE(colour(passerBy), colour(enemy));
    EXPECT_EQ(friends->GetNodeInfo(), passerBy->GetNodeInfo());
    EXPECT_NE(enemy->GetNodeInfo(), friends->GetNodeInfo());  // in other colours
}

TEST_F(BattleShowTest, a_unit_disappears_when_the_deadly_hit_is_shown) {
    player->Attack(soldier, enemy, {.damage = SoldiersHealth});
    pass(0.1f);
    EXPECT_FALSE(enemy->hidden);
    pass(1);
    EXPECT_TRUE(enemy->hidden);
    player->ClearDeadNode();
    frames();
    EXPECT_EQ(map->nodes().size(), 1u);
}

TEST_F(BattleShowTest, damage_is_shown_even_if_the_attacker_is_removed_before) {
    player->Attack(soldier, enemy, {.damage = 40});
    map->RemoveNode(soldier);
    pass(0.2f);
    EXPECT_EQ(health(enemy), 60);
}

TEST_F(BattleShowTest, a_trap_disappears_together_with_its_victim) {
    INode* trap = addSoldier({4400, 2500}, CampDefender);
    player->Attack(trap, soldier, {.damage = SoldiersHealth, .suicide = true});
    pass(1);
    EXPECT_TRUE(trap->hidden);
    EXPECT_TRUE(soldier->hidden);
}

TEST_F(BattleShowTest, each_shell_of_a_tower_is_shown) {
    INode* tower = stand({4200, 2500}, Houses::SoupTower);
    const size_t people = map->nodes().size();
    for (int shells : {1, 2}) {
        const int variant = shells > 1 ? shells : 0;  // the usual variant, 0, shows one shell
        player->Attack(tower, enemy, {.variant = variant});
        size_t flying = 0;  // the most shells in the air at the same time
        for (int frame = 0; frame < 60; ++frame) {
            pass(1.f / FramesASecond);
            flying = std::max(flying, map->nodes().size() - people);
        }
        EXPECT_EQ(flying, size_t(shells));
    }
}

TEST_F(BattleShowTest, all_hits_of_a_skill_are_shown_together) {
    INode* burl = addHero(Burl, {4550, 2560}, CampAttacker, HealthBar::MostRage);
    INode* second = addSoldier({4640, 2520}, CampDefender);
    const int stomp = player->LaunchSkill(burl, BurlsStomp, burl);
    EXPECT_GT(stomp, 0);
    player->HurtNode(enemy, 20, stomp, HitNormal);
    player->HurtNode(second, SoldiersHealth, stomp, HitCritical);
    pass(0.1f);
    EXPECT_EQ(bar(enemy), nullptr);
    pass(1);
    EXPECT_EQ(health(enemy), 80);
    EXPECT_EQ(numbers(), (std::vector<std::string>{"-20", "-100"}));
    EXPECT_TRUE(second->hidden);
    player->HurtNode(enemy, 20, stomp, HitNormal);  // the skill is over, so that this hit is shown at once
    EXPECT_EQ(health(enemy), 60);

    constexpr int failed = -1, unknownSkill = 9999;
    EXPECT_EQ(player->LaunchSkill(burl, unknownSkill, enemy), failed);
    EXPECT_EQ(player->LaunchSkill(nullptr, BurlsStomp, enemy), failed);
}

TEST_F(BattleShowTest, a_stunned_unit_has_stars_around_its_head_until_its_last_stun_ends) {
    player->AddBuffer(enemy, BurlsStomp, Buff::Stun);
    player->AddBuffer(enemy, BurlsStomp, Buff::Stun);
    const size_t withStars = enemy->children().size();
    player->RemoveBuffer(enemy, BurlsStomp, Buff::Stun);
    EXPECT_EQ(enemy->children().size(), withStars);
    player->RemoveBuffer(enemy, BurlsStomp, Buff::Stun);
    EXPECT_EQ(enemy->children().size(), withStars - 1);
}

TEST_F(BattleShowTest, healing_is_shown_after_the_damage_before_it) {
    hurt(soldier, 20);
    player->ModifyHp(soldier, 50, NoSkill);
    EXPECT_EQ(health(soldier), 80);
    hurt(soldier, 40);
    EXPECT_EQ(health(soldier), 90);
    EXPECT_EQ(numbers(), (std::vector<std::string>{"-20", "+50", "-40"}));
    player->ModifyHp(soldier, INT32_MAX, NoSkill);
    EXPECT_EQ(health(soldier), 90);
}

TEST_F(BattleShowTest, a_revival_is_shown_only_after_the_death) {
    hurt(soldier, 60);
    player->Attack(enemy, soldier, {.damage = 40});
    player->ReviveNode(soldier, NoSkill, 80);
    player->ModifyHp(soldier, 10, NoSkill);
    pass(0.1f);
    EXPECT_EQ(health(soldier), 40);
    pass(1);
    EXPECT_FALSE(soldier->hidden);
    EXPECT_EQ(health(soldier), 90);

    hurt(soldier, 90);
    EXPECT_TRUE(soldier->hidden);
    player->ReviveNode(soldier, NoSkill, 50);
    EXPECT_FALSE(soldier->hidden);
    EXPECT_EQ(health(soldier), 50);
}

TEST_F(BattleShowTest, a_hero_inside_a_post_is_visible_while_he_casts_a_skill) {
    NormalMap* field = SceneManager::GetInstance()->FindScene(SceneKind::Battle)->GetMapLayer();
    field->RemoveMapNode();
    // In this state a post stores the kind of its hero instead of his id.
    GameLogic::Instance()->SetGameState(StateRaidReplay);
    auto* post = static_cast<Building*>(make(ObjectBuilding, Houses::CarvedPost));
    post->SetLvl(1);
    post->SetStored(Burl);
    INode* carved = NodeManager::GetInstance()->GetNode(Houses::CarvedPost);
    field->AddNode(carved, post);

    EXPECT_GT(player->LaunchSkill(carved, BurlsStomp, enemy), 0);
    const auto isOut = [&] {
        constexpr int glow = 1700;  // the node around a hero who has left his post
        return std::ranges::any_of(field->nodes(), [](INode* node) { return node->GetNodeId() == glow; });
    };
    // The hero stays outside for 1.8 s after his last skill.
    pass(1.2f);
    player->LaunchSkill(carved, BurlsStomp, enemy);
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
    INode* marta = addHero(MartaRye, {4450, 2560}, CampAttacker);
    addHero(Burl, {4650, 2560}, CampDefender);
    hurt(marta, 100);
    EXPECT_EQ(heard,
              (std::vector<std::array<int, 3>>{{NC::HealthBegins, 0, HeroesHealth},
                                               {NC::HealthChanges, HeroesHealth, HeroesHealth - 100}}));
    player->SetDander(marta, HealthBar::MostRage + 2000);
    auto* rage =
        static_cast<D_ProgressEx*>(marta->findChild(HealthBar::GroupTag)->findChild(HealthBar::RageTag));
    EXPECT_EQ(rage->GetCurrentValue(), HealthBar::MostRage);
    pass(6);
    EXPECT_TRUE(bar(marta)->isVisible());
}

}  // namespace
