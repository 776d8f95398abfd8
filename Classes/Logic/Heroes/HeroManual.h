// The heroes' manual: its heroes with the player's chips of them, and all skins.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct MSG_RESP_HEROSKIN_TEMP;
struct T_HeroInfo;
struct T_HeroManualInfo;
struct T_HeroSkinInfo;
struct T_HeroSkinUp;

struct UI_HeroManualInfo {
    const T_HeroManualInfo* entry = nullptr;
    const T_HeroInfo* hero = nullptr;
    int chips = 0;

    bool canBeExchanged() const;
    bool IsEnough() const;  // whether the player's chips redeem the hero
};
// The heroes of a quality, or all for -1. Those whom the player can redeem now come first.
std::vector<UI_HeroManualInfo> heroManual(int quality = -1);
bool canExchangeAnyHero();
std::string exchangeQuestion(int64_t hero);  // `hero` is a kind
const T_HeroInfo* GetHeroInfoFromHeroManualByMark(int mark);

struct UI_HeroSkinInfo {
    const T_HeroSkinInfo* skin = nullptr;
    const MSG_RESP_HEROSKIN_TEMP* owned = nullptr;
    const T_HeroInfo* hero = nullptr;  // null if the manual doesn't have the family
    const T_HeroSkinUp* growth = nullptr;
    int commonItems = 0, ownItems = 0, trialItems = 0;  // number of items that the player has
    int level = 0;

    bool CanExchange() const;
    bool CanTry() const;
    bool CanUpgrade() const;
    bool isWorn() const;
};
// All skins. Those come first that the player can redeem, upgrade or try on.
std::vector<UI_HeroSkinInfo> heroSkinList();
UI_HeroSkinInfo heroSkin(const T_HeroSkinInfo& skin);
int GetHeroSkinUpLv(int mark, int32_t skin);  // 0: the player doesn't own the skin
bool canBuyAnySkin();
