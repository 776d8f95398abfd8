// Requests about the player's heroes: who comes, how they grow and where they are needed.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

// --- New heroes
enum E_HeroRecruit { RecruitCredits = 0, RecruitHonor = 1, RecruitFree = 2 };
enum E_HeroDraw { DrawLimited = 0, DrawLottery = 2 };

void RequestHeroInfo();
void RequestCreateHero(E_HeroRecruit kind, uint8_t count);
// Ex: heroes come as items into the bag.
void RequestCreateHeroEx(E_HeroRecruit kind, uint8_t count);
void RequestExchangeHeroChip(uint16_t kind);
void RequestExchangeHeroChipEx(uint16_t kind);
void RequestBatchExchangeHeroChip(bool asItems, uint16_t kind, int32_t count);
void RequestHeroManualExchange(uint16_t kind);
void RequestHeroACInfo();
void RequestHeroACGet(E_HeroDraw draw, bool asItems);

// --- Growth
// At most five others, who are gone afterwards.
void RequestUpgradeHero(uint32_t hero, const std::vector<uint32_t>& materials);
// Tells screens by event 3007 that it is under way.
void RequestUpgradeHeroStar(uint32_t hero);
struct HeroAwakeMaterials {
    uint8_t chips = 0;  // in place of heroes
    std::vector<uint8_t> heroes;
    ItemInfo item;
};
void RequestHeroAwake(uint8_t hero, const HeroAwakeMaterials& materials);
void RequestHeroTopLvUpgrade(uint32_t hero);
void RequestUseConsumeItem(uint32_t hero, const std::vector<ItemInfo>& items);

// --- Talents
enum E_TalentRefresh { TalentPaid = 0, TalentKeep = 1, TalentFree = 2 };
void RequestRefreshHeroTalent(uint32_t hero, E_TalentRefresh kind);
void RequestUpgradeHeroTalent(uint8_t hero);
enum E_TalentSkill { TalentOpenSecond = 0, TalentExchange = 1 };
void RequestActiveTalentSkill(uint32_t hero, E_TalentSkill kind);

// --- Where they stand
void RequestReviveHero(uint32_t hero);
// At most three.
void RequestBuildingBindHero(uint16_t building, const std::vector<uint8_t>& heroes);

// --- Skins and guardians
void RequestHeroSkinExchange(uint16_t skin, uint8_t payment);
void RequestUseHeroSkin(uint16_t skinOrItem, bool tryOn, uint16_t mark);
void RequestHeroSkinUpgrade(uint16_t skin);
void RequestProtectorActivate(uint8_t camp);
void RequestProtectorUpgrade(uint16_t camp, uint8_t value);
void RequestProtectorLineup(int32_t camp, const std::vector<int32_t>& heroes);

struct MSG_RESP_HEROSKIN_EXCHANGE {
    Head<MSG_RESP_HEROSKIN_EXCHANGE, 3353> head;
    uint8_t spare[3], result;
};

struct MSG_RESP_NEW_HEROSKINUP {
    Head<MSG_RESP_NEW_HEROSKINUP, 2165> head;
    uint16_t skin;
    uint8_t result, level;
};
