// The map of a town without buildings, for tests of units and effects.
#pragma once

#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"

struct HillTest : ScreenTest {
    static constexpr int PanheadFigure = ActionPlayer::SoldierFigures + Panhead;

    HillTest() {
        constexpr int homeHill = Maps::HomeHill;
        SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
        home->Init(homeHill);
        map = home->map();
        map->ClearNode();
        engine::Director::scene()->addChild(map, -1);
        map->CameraMoveTo(4608, 2560, 0);
        SceneManager::GetInstance()->InitCurScene();
    }
    ~HillTest() override {
        map->ClearNode();
        map->remove(false);
    }

    // Adds a figure that stands at a point.
    INode* stand(engine::Point at, int figure = PanheadFigure) {
        INode* node = NodeManager::GetInstance()->GetNode(figure);
        node->setPosition(at);
        node->Play(ActionStand);
        map->AddNode(node);
        return node;
    }

    ModifyableMap* map;
};
