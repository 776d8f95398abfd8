// All valleys with the families that come from them.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class HeroFateMapInfoFrame : public FormBase {
public:
    HeroFateMapInfoFrame() : FormBase("HeroFateMapInfo.xml") {}
    static HeroFateMapInfoFrame* Instance() { return single<HeroFateMapInfoFrame>(); }

protected:
    void _initData() override;
};

// One valley with the families that are given, at most seven; also in the list of a folk's heroes.
void showFateMapRow(BaseFrame* frame, D_Canvas* row, uint8_t map, const std::vector<uint16_t>& families,
                    const std::string& name);
