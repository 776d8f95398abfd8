#include "Classes/UI/Bag/Reward.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/GiftRecord.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

namespace {

// Kinds of resources, by what gifts and servers call them.
int resourceOf(int32_t type) {
    switch (type < 0 ? -type : type) {
        case 2: return 2;
        case 3: return 4;
        case 4: return 5;
        case 7:
        case 8:
        case 9: return 6;
        case 11: return 9;
        case 99: return 3;
        default: return 1;
    }
}

bool isHero(const Reward& reward) {
    return reward.type == GiftHero || reward.type == GiftSoulArms || reward.type == GiftPet;
}

}  // namespace

std::vector<Reward> rewardsOf(const T_Gift& gift) {
    std::vector<Reward> rewards;
    for (const T_GiftInfo& line : gift.contents) rewards.push_back({line.GiftType, line.id, line.Num});
    return rewards;
}

std::vector<Reward> rewardsOf(const MSG_RESP_GETITEMGIFT& m) {
    std::vector<Reward> rewards;
    for (ItemInfo item : Message::entries(m.items, m.itemCount))
        rewards.push_back({GiftItem, item.id, item.count});
    for (const auto& hero : Message::entries(m.heroes, m.heroCount)) {
        const int32_t shown = StaticDB::Instance()->GetHeroSkinChangeId(hero.kind);
        rewards.push_back({GiftHero, uint16_t(shown), 1});
    }
    for (const auto& resource : Message::entries(m.resources, m.resourceCount))
        // Their numbers mean something else in gifts.
        rewards.push_back({-int32_t(resource.type), 0, resource.amount});
    for (Counted egg : Message::entries(m.eggs, m.eggCount))
        rewards.push_back({GiftPetEgg, egg.id, egg.count});
    for (Counted soul : Message::entries(m.chips, m.chipCount))
        rewards.push_back({GiftSoulArms, soul.id, soul.count});
    for (Counted pet : Message::entries(m.pets, m.petCount)) rewards.push_back({GiftPet, pet.id, pet.count});
    return rewards;
}

std::string rewardPicture(const Reward& reward) {
    if (reward.type == GiftItem) {
        const T_ItemInfo* item = CItemMgr::GetItemDBInfo(reward.id);
        return item ? item->IconPath : std::string();
    }
    if (reward.type == GiftPetEgg) return "ui/res/Pet/b_egg" + std::to_string(reward.id - 1) + ".png";
    if (isHero(reward)) {
        const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(reward.id);
        return hero ? hero->Icon_s : "";
    }
    return GetResIco(resourceOf(reward.type));
}

std::string rewardName(const Reward& reward) {
    if (reward.type == GiftItem) {
        const T_ItemInfo* item = CItemMgr::GetItemDBInfo(reward.id);
        return item ? GetTextInfo(uint32_t(item->NameId)) : std::string();
    }
    if (isHero(reward)) {
        const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(reward.id);
        return hero ? GetTextInfo(uint32_t(hero->NameID)) : std::string();
    }
    if (reward.type == GiftPetEgg) return {};
    const PlayerResInfo* resource = StaticDB::Instance()->GetPlayerResInfo(uint8_t(resourceOf(reward.type)));
    return resource ? GetTextInfo(uint32_t(resource->NameID)) : std::string();
}

void showReward(D_Canvas* cell, const Reward& reward) {
    cell->Find<D_Image>("Img")->SetImage(rewardPicture(reward));
    cell->Find<D_Label>("Num")->SetText("x" + std::to_string(reward.count));
}
