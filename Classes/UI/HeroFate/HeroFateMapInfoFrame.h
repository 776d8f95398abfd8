// Lists all valleys with their hero families.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/UI/Base/FormBase.h"

class HeroFateMapInfoFrame : public FormBase {
public:
    HeroFateMapInfoFrame() : FormBase("HeroFateMapInfo.xml") {}
    static HeroFateMapInfoFrame* Instance() { return single<HeroFateMapInfoFrame>(); }

protected:
    void _initData() override;
};

// Fills a row of base/fate_row.xml with a valley and at most seven of its families, given by their numbers.
// The list of a race's heroes also uses this function.
void showFateMapRow(BaseFrame* frame, D_Canvas* row, uint8_t map, const std::vector<uint16_t>& families,
                    const std::string& title);
