// The map of the valleys from which heroes come. The first tap on a valley chooses it, the second opens it.
// `map` is the number of a valley.
#pragma once

#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class D_Image;

class HeroFateMapFrame : public BaseFrame {
public:
    HeroFateMapFrame();
    static HeroFateMapFrame* Instance() { return single<HeroFateMapFrame>(); }

    void Close(bool animated = false) override;
    // Chooses a valley, as the first tap on it does. Does nothing if the screen isn't shown.
    void SetSelectArea(uint8_t map);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    struct Area {
        D_Canvas* canvas = nullptr;
        D_Image* house = nullptr;
        int map = 0;
    };
    void _setSelectArea(const Area* area);  // selects a valley; null: none
    void areaClick(int map);
    void popUp(const Area& area);   // lets the house pop up after a random pause, and wobble
    void raised(const Area& area);  // called when the house has popped up: starts its effects

    std::vector<Area> m_areas;  // isn't changed after `_initUI`, since actions refer to its elements
    int m_selected = 0;         // the chosen valley; 0: none
    Effects m_houses, m_enter, m_clouds;
};
