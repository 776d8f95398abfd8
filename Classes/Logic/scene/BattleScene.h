// Somebody else's town, or a place where monsters live: what is seen of every battle on a base, and of
// visits. Who taps it sends soldiers there.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"

class BattleScene : public BaseScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    // To another ground under the same houses.
    bool ChangeMap(int map);
    void ResetAll() override;
    void Reshow() override;

    bool AddBuilding(Building* building, bool withEffect = false) override;
    // Whether somebody may land at a point: 0 yes, up to 100 too near a house, from 101 on one, 255 off the
    // map. With clamp a point beside it moves to the nearest cell.
    uint8_t GetCellValueByPosion(engine::Point& at, bool clamp) const;

    // Whether a spell may be cast at a point.
    bool isOnField(engine::Point at) const;

    void MapTouched(int area, int x, int y, INode* node) override;
    // What the finger on the field was meant for is used up: it does nothing more until it comes down again, nor then
    // if that is only the second half of a double tap.
    void ignoreFinger() { m_ignoresFinger = true; }
    // Many quick taps were meant for it: they do nothing either, until they pause for so many seconds or something
    // else is chosen.
    void ignoreTaps(float pause) {
        ignoreFinger();
        m_pause = pause;
    }
    void acceptTaps() { m_pause = 0; }

private:
    void visit(INode* node);
    void OnMapEnter(NormalMap*);
    bool fingerDown(int x, int y);

    bool m_shown = false;  // entering has shown where nobody may land
    bool m_ignoresFinger = false;
    float m_pause = 0;  // until then no tap counts
    double m_lastTouch = 0;
    double m_entered = 0;
};
