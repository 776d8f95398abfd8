// Other looks for houses: which there are, which the player has, and how he gets, raises and wears them.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/HomeTables.h"

struct UI_BuildSkinInfo {
    explicit UI_BuildSkinInfo(const T_BuildSkinInfo& skin);
    const T_BuildSkinInfo* skin;
    const T_BuildSkinLvlInfo* owned;  // null without it; everybody has the plain look

    bool isPlain() const { return skin->type->TypeMark == 1; }
    bool IsUsed() const;
    // What the first coat costs, and the next one, as prices are shown.
    Goods price() const;
    Goods nextPrice() const;
    const T_BuildSkinLvlInfo* next() const;  // the level after his, the first without it; null after the last
    // What stands on the map for it, at a house of this level.
    int pictureLevel(int level) const { return level + (skin->type->TypeMark - 1) * 100; }
};

// Of one kind of buildings, and all of them but the plain ones.
std::vector<UI_BuildSkinInfo> houseSkinsOf(uint16_t building);
std::vector<UI_BuildSkinInfo> houseSkins();
// He doesn't have one, though he could pay for it.
bool CanBuyBuildSkin();

// By the levels' ids.
void RequestBuildSkinExchange(uint16_t level);
void RequestBuildSkinSwitch(uint16_t building, uint16_t level);
void RequestBuildSkinIntensify(uint16_t level);
void RequestBuildSkinSelect(uint16_t mark, uint16_t side);
