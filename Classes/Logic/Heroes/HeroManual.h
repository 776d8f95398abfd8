// The heroes' manual: everybody there is with the chips that the player has of him, and all of their skins.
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
    bool IsEnough() const;  // of his chips
};
// Those whom the player can have at once first. Quality -1: all.
std::vector<UI_HeroManualInfo> heroManual(int quality = -1);
bool canExchangeAnyHero();
std::string exchangeQuestion(int64_t hero);  // by kind
const T_HeroInfo* GetHeroInfoFromHeroManualByMark(int mark);

struct UI_HeroSkinInfo {
    const T_HeroSkinInfo* skin = nullptr;
    const MSG_RESP_HEROSKIN_TEMP* owned = nullptr;
    const T_HeroInfo* hero = nullptr;  // null for a family that isn't in the manual
    const T_HeroSkinUp* growth = nullptr;
    int commonItems = 0, ownItems = 0, trialItems = 0;  // that the player has
    int level = 0;

    bool CanExchange() const;
    bool CanTry() const;
    bool CanUpgrade() const;
    bool isWorn() const;
};
// In the order in which the player can do something about them.
std::vector<UI_HeroSkinInfo> heroSkinList();
UI_HeroSkinInfo heroSkin(const T_HeroSkinInfo& skin);
int GetHeroSkinUpLv(int mark, int32_t skin);  // 0: not raised
bool canBuyAnySkin();
