// Skins for buildings: which exist, which the player has, and the requests to buy, upgrade and use them.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"

struct UI_BuildSkinInfo {
    explicit UI_BuildSkinInfo(const T_BuildSkinInfo& skin);
    const T_BuildSkinInfo* skin;
    const T_BuildSkinLvlInfo* owned;  // null if the player doesn't have it; all players have plain skins

    bool isPlain() const { return skin->type->TypeMark == PlainLook; }
    bool IsUsed() const;
    // The price of the first level, as screens show it.
    Goods price() const;
    // The price of the next level, as screens show it.
    Goods nextPrice() const;
    // The level after `owned`, or the first one; null after the last one.
    const T_BuildSkinLvlInfo* next() const;
    // The level of the picture that shows this skin on a building of `level`.
    int pictureLevel(int level) const { return ::pictureLevel(level, skin->type->TypeMark); }
};

// The skins for one kind of building.
std::vector<UI_BuildSkinInfo> houseSkinsOf(uint16_t building);
// All skins except the plain ones.
std::vector<UI_BuildSkinInfo> houseSkins();
// Whether the player can pay for a skin that he doesn't have.
bool CanBuyBuildSkin();

// `level` is the id of a skin's level.
void RequestBuildSkinExchange(uint16_t level);
void RequestBuildSkinSwitch(uint16_t building, uint16_t level);
void RequestBuildSkinIntensify(uint16_t level);
void RequestBuildSkinSelect(uint16_t mark, uint16_t side);
