// The heroes' manual: its heroes with the player's chips of them, and all skins. Chips are pieces of a hero's
// keepsake; enough of them are swapped for the keepsake.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct MSG_RESP_HEROSKIN_TEMP;
struct T_HeroInfo;
struct T_HeroManualInfo;
struct T_HeroSkinInfo;
struct T_HeroSkinUp;

// A hero in the manual.
struct UI_HeroManualInfo {
    const T_HeroManualInfo* entry = nullptr;
    const T_HeroInfo* hero = nullptr;
    int chips = 0;  // how many the player has

    bool canBeExchanged() const;  // whether his keepsake has a price in chips
    bool IsEnough() const;        // whether the player has enough chips for it
};
constexpr int AnyQuality = -1;
// The heroes of a `HeroQuality`, or all. Those for whom the player has enough chips come first.
std::vector<UI_HeroManualInfo> heroManual(int quality = AnyQuality);
bool canExchangeAnyHero();  // whether the player has enough chips for any hero
// The question whether the player swaps what he has collected for the keepsake of this kind of hero.
std::string exchangeQuestion(int64_t kind);
// The first hero of a family in the manual; null if it has none.
const T_HeroInfo* GetHeroInfoFromHeroManualByMark(int mark);

struct UI_HeroSkinInfo {
    const T_HeroSkinInfo* skin = nullptr;
    const MSG_RESP_HEROSKIN_TEMP* owned = nullptr;  // null if the player doesn't have it; it may be lent
    const T_HeroInfo* hero = nullptr;               // null if the manual doesn't have the family
    const T_HeroSkinUp* growth = nullptr;           // its levels; null if it has none
    // How many items the player has of three kinds: those that pay for any skin, those that pay only for this
    // skin, and those that lend it.
    int commonItems = 0, ownItems = 0, trialItems = 0;
    int level = 0;  // see `GetHeroSkinUpLv`

    bool CanExchange() const;  // whether the player can buy it with items
    bool CanTry() const;       // whether he has an item that lends it
    bool CanUpgrade() const;   // whether the skin has a higher level
    bool isWorn() const;
};
// All skins. Those come first that the player can redeem, upgrade or try on.
std::vector<UI_HeroSkinInfo> heroSkinList();
UI_HeroSkinInfo heroSkin(const T_HeroSkinInfo& skin);
int GetHeroSkinUpLv(int mark, int32_t skin);  // the skin's level; 0: the player doesn't own it
// Whether there is a skin that the player doesn't own, but can pay for with its own items. Items that all
// skins share don't count.
bool canBuyAnySkin();
