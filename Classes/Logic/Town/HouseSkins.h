// Skins for buildings: which exist, which the player has, and the requests to buy, upgrade and use them.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"

// A skin for buildings, and the level of it that the player has.
struct UI_BuildSkinInfo {
    explicit UI_BuildSkinInfo(const T_BuildSkinInfo& skin);
    const T_BuildSkinInfo* skin;
    // The level that the player has; null if he doesn't have the skin. All players have plain skins.
    const T_BuildSkinLvlInfo* owned;

    bool isPlain() const { return skin->type->TypeMark == PlainLook; }
    bool IsUsed() const;  // whether the player's buildings have this skin now
    // The prices of the first level and of `next`, in the form that `showPrice` needs.
    Goods price() const;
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

// --- Requests. `level` is the id of a skin's level

void RequestBuildSkinExchange(uint16_t level);   // buys a skin
void RequestBuildSkinIntensify(uint16_t level);  // upgrades a skin from this level to the next
void RequestBuildSkinSwitch(uint16_t building, uint16_t level);  // gives a skin to all buildings of a kind
// Chooses a talent of the skins with this mark: `side` 0 or 1.
void RequestBuildSkinSelect(uint16_t mark, uint16_t side);
