// Life in the town: heroes at their porches, soldiers around their barracks, and people who walk from house
// to house.
#include <set>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "tests/support/GameTest.h"

using engine::Point;

namespace {

constexpr int Townsman = 6001;  // the node of the people who walk from house to house

struct LifeTest : GameTest {
    LifeTest() {
        enterMainCity();
        map = SceneManager::GetInstance()->GetSelfScene()->map();
        battles = life->battles;
    }
    ~LifeTest() override { life->battles = battles; }

    std::vector<INode*> townsfolk() const {
        std::vector<INode*> found;
        map->ForeachNode([&](INode* node) {
            if (node->GetNodeId() == Townsman) found.push_back(node);
        });
        return found;
    }
    // Moves the people of the town `steps` times, at every third call of `AI`, and gives them time to walk.
    void live(int steps) {
        for (int i = 0; i < 3 * steps; ++i) {
            life->AI(0.2f);
            seconds(0.2f);
        }
    }
    // Returns the player's buildings of a kind.
    std::vector<Building*> all(uint16_t kind) const {
        std::vector<Building*> found;
        for (auto [id, building] : player->GetBuildingList())
            if (building->GetBaseID() == kind) found.push_back(building);
        return found;
    }

    GameAIManager* life = GameAIManager::Instance();
    GameAIManager::Battles battles;  // the game's own, which are restored at the end
    NormalMap* map;
};

TEST_F(LifeTest, heroes_are_shown_on_their_porches) {
    // Hero 1 stands on the first porch, hero 2 on the second, and so on.
    const auto porches = all(Houses::HeroPorch);
    for (size_t i = 0; i < porches.size(); ++i) {
        const Hero* hero = player->GetHeroById(uint32_t(i + 1));
        ASSERT_TRUE(hero && hero->GetNode()) << i;
        EXPECT_EQ(hero->site, porches[i]->GetID());
        EXPECT_TRUE(map->NodesIsOverlapped(hero->GetNode(), porches[i]->GetNode()));
    }
}

TEST_F(LifeTest, soldiers_do_not_breathe_in_step) {
    seconds(0.5f);
    std::set<std::pair<int, float>> moments;  // of the animation of each standing soldier
    for (const Building* yard : all(Houses::DrillYard))
        for (const Soldier* soldier : player->GetSoldiersList(yard->GetID()))
            if (const INode* node = soldier->GetNode(); node && !node->IsMoving())
                moments.emplace(node->GetPlayState()->frame, node->GetPlayState()->elapsed);
    EXPECT_GT(moments.size(), 5u);
}

TEST_F(LifeTest, a_hero_replaces_another_on_his_porch_and_recovers_there) {
    constexpr int onPorches = 1505;  // the message's number; for carved posts it has another one
    constexpr int nobody = -1, otherId = 6;
    Hero *first = player->GetHeroById(1), *other = player->GetHeroById(otherId);
    other->reviveTime = 30;
    MSG_RESP_SETHEROBASE posted{.head = {onPorches}, .building = first->site, .hero = otherId};
    receive(posted);
    EXPECT_EQ(first->site, 0);
    EXPECT_FALSE(first->GetNode());
    ASSERT_TRUE(other->GetNode());
    EXPECT_TRUE(NodeTips::find(other->GetNode(), Tip::Health));
    player->_heroUpdate(29);
    EXPECT_EQ(other->reviveTime, 1);
    player->_heroUpdate(1);
    EXPECT_EQ(other->reviveTime, 0);
    EXPECT_FALSE(NodeTips::find(other->GetNode(), Tip::Health));

    posted.hero = nobody;
    receive(posted);
    EXPECT_FALSE(other->GetNode());
}

TEST_F(LifeTest, a_hero_who_has_died_is_drawn_in_front_of_his_porch) {
    constexpr int id = 2;
    Hero* hero = player->GetHeroById(id);
    INode *fallen = hero->GetNode(), *porch = player->GetBuilding(hero->site)->GetNode();
    fallen->setPosition(porch->getPosition() + Point{0, 500});  // behind the roof
    map->PlaceNode(fallen);
    ASSERT_LT(fallen->drawOrder, porch->drawOrder);
    player->DeadBattleRecordLostHero({id});
    EXPECT_GT(fallen->drawOrder, porch->drawOrder);
}

TEST_F(LifeTest, townsfolk_work_and_then_walk_on) {
    const size_t first = townsfolk().size();
    EXPECT_GE(first, 3u);
    EXPECT_LE(first, 8u);
    live(1);
    int atWork = 0;  // they work with the movements of an attack
    for (INode* node : townsfolk()) atWork += ActionPlayer::GetActionType(node) == ActionAttack;
    EXPECT_GT(atWork, 0);
    live(30);
    int walking = 0;
    for (INode* node : townsfolk()) walking += node->IsMoving();
    EXPECT_GT(walking, 0);
    EXPECT_LE(townsfolk().size(), 9u);  // with a goblin, who has the same figure
}

TEST_F(LifeTest, soldiers_follow_their_barracks_when_it_is_moved) {
    constexpr int most = 26;  // soldiers in one barracks
    Building* barracks = all(Houses::DrillYard)[0];
    const auto& soldiers = player->GetSoldiersList(barracks->GetID());
    EXPECT_EQ(soldiers.size(), size_t(most));
    const auto there = [&] {
        return std::count_if(soldiers.begin(), soldiers.end(), [&](const Soldier* soldier) {
            return map->NodesIsOverlapped(soldier->GetNode(), barracks->GetNode());
        });
    };
    EXPECT_EQ(there(), most);

    life->barrackTouched(barracks);
    int cheering = 0;
    for (const Soldier* soldier : soldiers)
        cheering += ActionPlayer::GetActionType(soldier->GetNode()) == ActionCheer;
    EXPECT_GT(cheering, 20);
    seconds(2.5f);  // until they have cheered

    constexpr uint16_t farColumn = 27, farRow = 11;
    player->MoveEndGameObject(barracks, farColumn, farRow);
    SceneManager::GetInstance()->GetSelfScene()->ReplaceNode(barracks);
    EXPECT_LT(there(), 5);
    live(40);
    EXPECT_GT(there(), 22);
}

TEST_F(LifeTest, the_battle_of_a_town_starts_and_ends_only_once) {
    std::vector<int> started, ended;  // the game states of battles
    life->battles = {.start = [&](int state) { started.push_back(state); },
                     .end = [&](int state) { ended.push_back(state); }};
    life->setCurrHome(player);
    EXPECT_TRUE(started.empty() && ended.empty());
    life->startBattle();
    life->startBattle();
    EXPECT_EQ(started, std::vector<int>{StateMainCity});
    EXPECT_TRUE(ended.empty());
    life->setCurrHome(player);
    EXPECT_EQ(started.size(), 1u);
    EXPECT_EQ(ended, std::vector<int>{StateMainCity});
}

}  // namespace
