// The map of most battles, and of visits to other towns. An attacking player taps it to send units there.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"

class BattleScene : public BaseScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    // Changes the map under the same buildings.
    bool ChangeMap(int map);
    void ResetAll() override;
    void Reshow() override;

    bool AddBuilding(Building* building, bool withEffect = false) override;
    static constexpr uint8_t OffTheMap = 255;
    // Returns the value of the cell at a point: troops may only land where it is `DefenseInfo::Free`. For a
    // point beside the map it returns `OffTheMap`, or, with `clamp`, first moves `at` to the nearest cell.
    uint8_t GetCellValueByPosion(engine::Point& at, bool clamp) const;

    // Whether a spell may be cast at a point.
    bool isOnField(engine::Point at) const;

    void MapTouched(int area, int x, int y, INode* node) override;
    // Ignores the finger on the map until it touches again. If that is only the second half of a double tap,
    // it is ignored, too.
    void ignoreFinger() { m_ignoresFinger = true; }
    // Ignores all taps until the player pauses for `pause` seconds, or until `acceptTaps`.
    void ignoreTaps(float pause) {
        ignoreFinger();
        m_pause = pause;
    }
    void acceptTaps() { m_pause = 0; }

private:
    void visit(INode* node);  // handles a tap during a visit
    void OnMapEnter(NormalMap*);
    bool fingerDown(int x, int y);  // returns true if a spell uses the touch

    bool m_shown = false;  // `OnMapEnter` has already shown where no troops may land
    bool m_ignoresFinger = false;
    float m_pause = 0;  // seconds without a tap after which taps count again; 0: they count
    // Milliseconds of `Time::now`: when a finger last touched the map, and when the map was last shown.
    double m_lastTouch = 0;
    double m_entered = 0;
};
