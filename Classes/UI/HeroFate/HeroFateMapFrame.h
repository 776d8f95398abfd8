// The map of the valleys from which heroes come. The first tap on a valley chooses it, the second opens it.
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
    void _setSelectArea(const Area* area);
    void areaClick(int map);
    void popUp(const Area& area);
    void raised(const Area& area);

    std::vector<Area> m_areas;
    int m_selected = 0;
    Effects m_houses, m_enter, m_clouds;
};
