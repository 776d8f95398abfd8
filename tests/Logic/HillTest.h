// The map of a town without buildings, for tests of units and effects.
#pragma once

#include "Classes/Data/GameStates.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"

struct HillTest : ScreenTest {
    static constexpr int PanheadFigure = ActionPlayer::SoldierFigures + Panhead;

    HillTest() {
        SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
        home->Init(Maps::HomeHill);
        map = home->map();
        map->ClearNode();
        constexpr int behindScreens = -1;
        engine::Director::scene()->addChild(map, behindScreens);
        constexpr float atOnce = 0;
        map->CameraMoveTo(4608, 2560, atOnce);  // near the nodes of the tests
        SceneManager::GetInstance()->InitCurScene();
    }
    ~HillTest() override {
        map->ClearNode();
        map->remove(false);
    }

    // Adds a figure that stands at a point: a soldier, unless `figure` is the id of another node.
    INode* stand(engine::Point at, int figure = PanheadFigure) {
        INode* node = NodeManager::GetInstance()->GetNode(figure);
        node->setPosition(at);
        node->Play(ActionStand);
        map->AddNode(node);
        return node;
    }

    ModifyableMap* map;  // belongs to the town's scene
};
