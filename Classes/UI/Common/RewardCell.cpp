#include "Classes/UI/Common/RewardCell.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr const char* UnknownReward = "icon/bag/item0000.png";
constexpr float SmallestFontSize = 18;  // font size of the amount, in units of layouts

RewardPicture pictureOfItem(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item) return {.icon = UnknownReward};
    if (item->GroupType != InscriptionGroup && item->GroupType != RuneGroup) return {.icon = item->IconPath};
    const T_EquipmentLvlInfo* gear = gearTables().GetConsumeItemInfo(id);
    if (!gear) return {.icon = "icon/Posy/000.png"};
    const bool isRune = item->GroupType == RuneGroup;
    return {.icon = formatText("icon/Posy/%d.png", gear->Icon),
            .mark = isRune ? "" : formatText("ui/res/hero/posy_pos_%d.png", gear->Position),
            .level = std::to_string(gear->Lvl),
            .isRune = isRune};
}

RewardPicture pictureOfHero(const Goods& reward) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(uint16_t(reward.id));
    if (!hero) return {.icon = UnknownReward};
    if (reward.type == RewardHeroSoul) return {.icon = hero->Icon_s, .mark = "ui/res/hero_clip.png"};
    if (reward.type == RewardPet)
        return {.icon = hero->Icon_s, .ground = petPicture("ui/res/Pet/add_item_ico_%d.png", *hero)};
    return {.icon = hero->Icon_s,
            .mark = hero->Awake ? GetHeroAwakeResources(hero->Awake) : "ui/res/hero/star.png",
            .level = std::to_string(hero->Star)};
}

// The quality from 1 to 4, as items count it; heroes count it from 0.
int qualityOf(const Goods& reward) {
    constexpr int common = 1, best = 4;
    int quality = common;
    if (reward.type == RewardItem) {
        const T_ItemInfo* item = itemTables().GetItemDBInfo(uint16_t(reward.id));
        quality = item ? item->Quality : common;
    } else if (reward.type == RewardHero || reward.type == RewardHeroSoul) {
        const T_HeroInfo* hero = heroTables().GetHeroInfo(uint16_t(reward.id));
        quality = hero ? hero->Quality + 1 : common;
    }
    return std::clamp(quality, common, best);
}

}  // namespace

RewardPicture pictureOf(const Goods& reward) {
    if (reward.type == RewardItem) return pictureOfItem(uint16_t(reward.id));
    if (isOfHero(reward.type)) return pictureOfHero(reward);
    // Kinds of eggs count from 1, their pictures from 0.
    if (reward.type == RewardPetEgg) return {.icon = formatText("ui/res/Pet/b_egg%d.png", reward.id - 1)};
    return {.icon = formatText("ui/res/giftbag/type_%d.png", reward.type)};
}

void showReward(D_Canvas* cell, const Goods& reward, BaseFrame* frame) {
    const RewardPicture picture = pictureOf(reward);
    cell->setVisible(true);
    cell->SetPicture("Icon", picture.icon);
    cell->Show("RuneBkg", picture.isRune);
    cell->Show("PetBkg", !picture.ground.empty());
    if (!picture.ground.empty()) cell->SetPicture("PetBkg", picture.ground);
    cell->Show("Mark", !picture.mark.empty());
    if (!picture.mark.empty()) cell->SetPicture("Mark", picture.mark);
    cell->Show("LvlImg", !picture.level.empty());
    cell->SetText("LvlLabel", picture.level);
    // Keeps the amount readable in small cells.
    if (auto* number = cell->Find<D_Label>("Num"); number->GetFontSize() < uiScaled(SmallestFontSize))
        number->SetFontSize(uiScaled(SmallestFontSize));
    cell->SetText("Num", reward.amount > 0 ? amountText(reward.amount) : "");
    if (!frame) return;
    // Contains type, id and amount, since `onTapFor` compares a single number.
    const int64_t what = int64_t(reward.type) << 56 ^ int64_t(reward.id) << 32 ^ reward.amount;
    onTapFor(what, cell, frame, [reward, frame] { ShowRewardPopInfo(reward, frame); });
}

void showPrize(D_Canvas* cell, const Goods& prize, BaseFrame* frame) {
    constexpr const char* colors[] = {"green", "blue", "purple", "org"};  // by quality, from 1
    showReward(cell, prize, frame);
    if (!pictureOf(prize).ground.empty()) return;  // a pet's background shows its quality already
    cell->SetPicture("PetBkg", formatText("ui/res/bag/%s_quality.png", colors[qualityOf(prize) - 1]));
    cell->Show("PetBkg", true);
}

void showRewards(D_Canvas* cells, std::span<const Goods> rewards, BaseFrame* frame) {
    for (size_t i = 0;; ++i) {
        auto* cell = dynamic_cast<D_Canvas*>(cells->GetControl("Reward_" + std::to_string(i + 1)));
        if (!cell) return;
        cell->setVisible(i < rewards.size());
        if (i < rewards.size()) showReward(cell, rewards[i], frame);
    }
}

void centerRewards(D_Canvas* cells) {
    D_Control *first = nullptr, *last = nullptr;
    for (const auto& cell : cells->controls()) {
        if (!cell->isVisible()) continue;
        if (!first) first = cell;
        last = cell;
    }
    if (!first) return;
    const float right = last->getPositionX() + float(last->Width());
    const float shift = (float(cells->Width()) - first->getPositionX() - right) / 2;
    for (const auto& cell : cells->controls()) cell->setPositionX(cell->getPositionX() + shift);
}
