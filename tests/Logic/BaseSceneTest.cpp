// A base on its map: where units are, in which order they are drawn, how they walk, and how the ground looks.
#include "Classes/Data/Buildings.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/map/AreaBase.h"
#include "Classes/Logic/scene/map/DefenseView.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"

using engine::Point;
using engine::Ptr;

namespace {

using namespace Houses;
using Maps::HomeHill;

struct BaseSceneTest : ScreenTest {
    BaseSceneTest() {
        scene->SetMap(MapManager::GetInstance()->GetMap(HomeHill));
        map = scene->map();
        constexpr int behindScreens = -1;
        engine::Director::scene()->addChild(map, behindScreens);
        map->CameraMoveTo(4608, 2560, AtOnce);  // near the nodes of the tests
    }
    ~BaseSceneTest() override {
        scene->ResetAll();
        map->remove();
        for (Building* building : buildings) GameObjectManager::Instance()->DestoryObject(building);
    }

    // Returns null if the cells aren't free.
    Building* build(int id, int column, int row) {
        auto* made =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, uint16_t(id)));
        made->SetLvl(1);
        made->SetPos(uint16_t(column), uint16_t(row));
        buildings.push_back(made);
        return scene->AddBuilding(made) ? made : nullptr;
    }
    // Adds a soldier, and counts in `arrivals` how often he reaches a point.
    INode* soldier(Point at) {
        INode* node = NodeManager::GetInstance()->GetNode(ActionPlayer::SoldierFigures + Panhead);
        node->setPosition(at);
        node->Play(ActionStand);
        constexpr float speed = 50;  // map units a second
        map->AddNode(node, nullptr, LayerByPosition, speed);
        node->SetMoveEndEvent(engine::bind(map, [this](INode*) {
            ++arrivals;
            return true;
        }));
        return node;
    }

    static constexpr float AtOnce = 0;
    Ptr<BaseScene> scene = Ptr<BaseScene>::adopt(new BaseScene);
    NormalMap* map;
    std::vector<Building*> buildings;
    int arrivals = 0;
};

TEST_F(BaseSceneTest, buildings_need_free_cells_and_lower_ones_are_drawn_in_front) {
    Building* back = build(PennyMill, 30, 30);
    Building* front = build(SlingerTower, 40, 40);
    Building* beside = build(PennyMill, 40, 30);
    for (Building* building : {back, front, beside}) {
        ASSERT_TRUE(building && building->GetNode());
        INode* node = building->GetNode();
        EXPECT_EQ(Building::of(node), building);
        EXPECT_EQ(map->grid().GetNodeByCell(MainArea, building->GetX(), building->GetY()), node);
        EXPECT_TRUE(node->GetShadow());
    }
    EXPECT_EQ(map->ShowArea(MainArea)->children().size(), 3u);
    EXPECT_GT(front->GetNode()->getZ(), beside->GetNode()->getZ());
    EXPECT_GT(beside->GetNode()->getZ(), back->GetNode()->getZ());

    EXPECT_FALSE(build(SlingerTower, 31, 31));  // the mill is there
    EXPECT_EQ(map->nodes().size(), 3u);
}

TEST_F(BaseSceneTest, a_removed_building_frees_its_cells) {
    Building* mill = build(PennyMill, 30, 30);
    build(SlingerTower, 40, 40);
    const engine::Weak<INode> gone(mill->GetNode());
    EXPECT_TRUE(map->RemoveNodeByData(mill));
    frames();
    EXPECT_FALSE(gone);
    EXPECT_FALSE(mill->GetNode());
    EXPECT_FALSE(map->grid().IsOccupied(MainArea, 30, 30));
    EXPECT_EQ(map->ShowArea(MainArea)->children().size(), 1u);
    EXPECT_TRUE(build(SlingerTower, 31, 31));
}

TEST_F(BaseSceneTest, a_building_takes_no_cells_while_it_is_moved_onto_another) {
    Building* tower = build(SlingerTower, 40, 40);
    Building* mill = build(PennyMill, 40, 30);
    EXPECT_FALSE(map->ReplaceNodeByData(mill, 40, 40));
    EXPECT_FALSE(map->grid().IsOccupied(MainArea, 40, 30));
    EXPECT_TRUE(map->ReplaceNodeByData(mill, 50, 50));
    EXPECT_EQ(map->GetNodeCellPostion(mill->GetNode()), (Point{50, 50}));
    EXPECT_GT(mill->GetNode()->getZ(), tower->GetNode()->getZ());
}

TEST_F(BaseSceneTest, changing_the_map_keeps_all_nodes_in_place) {
    Building* mill = build(PennyMill, 30, 30);
    INode* walker = soldier({4000, 2000});
    MapInfo other = *MapManager::GetInstance()->GetMapInfo(HomeHill);
    auto* description = MapManager::GetInstance()->GetMapXml(HomeHill);
    EXPECT_FALSE(map->ChangeMap(other, description));
    other.id = HomeHill + 1;  // the same ground under another id
    EXPECT_TRUE(map->ChangeMap(other, description));
    EXPECT_EQ(map->grid().GetNodeByCell(MainArea, 30, 30), mill->GetNode());
    EXPECT_EQ(map->ShowArea(MainArea)->children().size(), 1u);
    EXPECT_TRUE(mill->GetNode()->GetShadow());
    EXPECT_EQ(walker->getPosition(), (Point{4000, 2000}));
    EXPECT_TRUE(walker->GetShadow());
}

TEST_F(BaseSceneTest, a_walk_reports_its_end_once) {
    INode* node = soldier({4000, 2000});
    EXPECT_FLOAT_EQ(node->MoveTo(1, 4100, 2000), 2);
    seconds(1);
    EXPECT_NEAR(node->getPositionX(), 4050, 2);
    EXPECT_EQ(node->GetShadow()->getPosition(), node->getPosition());
    seconds(1.1f);
    EXPECT_NEAR(node->getPositionX(), 4100, 0.1f);
    EXPECT_EQ(arrivals, 1);
    seconds(1);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(BaseSceneTest, a_unit_that_jumps_over_another_is_drawn_in_front_of_it) {
    INode *node = soldier({4100, 2000}), *other = soldier({4150, 1990});
    EXPECT_LT(node->getZ(), other->getZ());
    constexpr float height = 80;
    EXPECT_FLOAT_EQ(node->JumpTo(1, 4200, 2000, height, ActionWalk), 2);
    seconds(1);
    EXPECT_NEAR(node->getPositionY(), 2000 + height, 4);
    EXPECT_GT(node->getZ(), other->getZ());
    seconds(1.1f);
    EXPECT_NEAR(node->getPositionY(), 2000, 0.1f);
    EXPECT_LT(node->getZ(), other->getZ());
    EXPECT_EQ(arrivals, 1);
}

TEST_F(BaseSceneTest, nodes_can_be_added_and_removed_during_an_update) {
    INode* first = soldier({4000, 2000});
    engine::Weak<INode> second(soldier({4100, 2000}));
    INode* third = nullptr;
    first->SetMoveEndEvent(engine::bind(map, [&](INode* node) {
        third = soldier({4200, 2000});
        EXPECT_TRUE(map->RemoveNode(second.get()));
        EXPECT_TRUE(map->RemoveNode(node));
        EXPECT_EQ(map->nodes().size(), 2u);
        return true;
    }));
    first->MoveTo(1, 4001, 2000);
    seconds(0.2f);
    EXPECT_FALSE(second);
    ASSERT_EQ(map->nodes().size(), 1u);
    EXPECT_EQ(map->nodes()[0].get(), third);
    EXPECT_FALSE(map->RemoveNode(engine::autoreleased(new INode)));
}

TEST_F(BaseSceneTest, a_map_that_is_cleared_during_an_update_loses_new_nodes_too) {
    INode* walker = soldier({4200, 2000});
    walker->SetMoveEndEvent(engine::bind(map, [this](INode*) {
        soldier({4300, 2000});
        map->ClearNode();
        return true;
    }));
    walker->MoveTo(1, 4201, 2000);
    seconds(0.2f);
    EXPECT_TRUE(map->nodes().empty());
}

TEST_F(BaseSceneTest, nodes_out_of_view_are_not_drawn) {
    const INode* node = soldier({4200, 2000});
    map->CameraMoveTo(0, 0, AtOnce);
    frames(2);
    EXPECT_FALSE(node->isVisible());
    map->CameraMoveTo(4200, 2000, AtOnce);
    frames(2);
    EXPECT_TRUE(node->isVisible());
}

TEST_F(BaseSceneTest, walls_join_when_added_and_separate_when_one_is_removed) {
    Building* corner = build(HedgeWall, 30, 30);
    Building* right = build(HedgeWall, 32, 30);
    Building* down = build(HedgeWall, 30, 32);
    using enum WallNode::Look;
    const auto status = [](Building* wall) { return wall->GetNode()->GetStatus(); };
    EXPECT_EQ(status(corner), Alone);
    EXPECT_EQ(status(right), JoinedLeft);
    EXPECT_EQ(status(down), JoinedUp);
    Building* last = build(HedgeWall, 32, 32);
    EXPECT_EQ(status(last), JoinedBoth);
    scene->RemoveDefenseInfo(right->GetNode(), right);
    EXPECT_EQ(status(last), JoinedLeft);
}

TEST_F(BaseSceneTest, stores_show_how_full_they_are) {
    Building* cellar = build(CoinCellar, 30, 30);
    const int room = cellar->GetBuildLvlInfo()->Resources_Stored;
    for (auto [percent, status] : {std::pair{0, 0}, {19, 0}, {20, 1}, {49, 1}, {50, 2}, {80, 3}, {100, 3}}) {
        cellar->SetStored(float(room) * float(percent) / 100);
        scene->UpdateCapacity(cellar);
        EXPECT_EQ(cellar->GetNode()->GetStatus(), status) << percent;
    }
}

TEST_F(BaseSceneTest, only_one_mark_shows_the_target_of_the_troops) {
    INode* tower = build(SlingerTower, 40, 40)->GetNode();
    scene->TargetTo(tower);
    scene->TargetTo(tower);
    EXPECT_EQ(map->nodes().size(), 2u);  // the tower and its mark

    INode* fighter = soldier({4600, 2500});
    fighter->drawAside({80, 30});
    scene->TargetTo(fighter);
    EXPECT_EQ(map->nodes().back()->getPositionX(), fighter->drawnAt().x);
}

TEST_F(BaseSceneTest, a_building_that_hops_lands_when_it_is_deselected) {
    INode* tower = build(SlingerTower, 40, 40)->GetNode();
    scene->SetSelectedStatus(tower);
    const Point ground = tower->getPosition();
    seconds(0.1f);
    scene->SetSelectedStatus(tower);
    seconds(0.1f);
    EXPECT_NE(tower->getPosition(), ground);
    scene->deselect();
    EXPECT_EQ(tower->getPosition(), ground);
}

TEST_F(BaseSceneTest, the_defended_area_can_be_shown_repeatedly) {
    build(SlingerTower, 40, 40);
    // Returns the opacity of the first tile; -1 if nothing is shown.
    const auto strength = [&] {
        for (engine::Node* layer : map->ShowArea(MainArea)->getParent()->children())
            if (auto* view = dynamic_cast<DefenseView*>(layer))
                return int(static_cast<engine::Sprite*>(view->children()[0])->getOpacity());
        return -1;
    };
    constexpr int hidden = -1;
    constexpr float fade = 1, stays = 0;  // `fade`: seconds to fade in, and seconds to fade out
    for (int time = 0; time < 2; ++time) {
        scene->ShowDefenseView(fade);
        EXPECT_EQ(strength(), 1);
        seconds(fade / 2);
        EXPECT_NEAR(strength(), 128, 10);
        seconds(1.7f);
        EXPECT_EQ(strength(), hidden);
    }
    scene->ShowDefenseView(stays);
    seconds(3);
    EXPECT_EQ(strength(), 255);
    scene->HideDefenseView(fade);
    seconds(1.2f);
    EXPECT_EQ(strength(), hidden);
}

}  // namespace
