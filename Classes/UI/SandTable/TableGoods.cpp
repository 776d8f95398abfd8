#include "Classes/UI/SandTable/TableGoods.h"

#include <algorithm>
#include <limits>

#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

namespace {

int32_t typeOf(SandTableRewardResource::Kind resource) {
    switch (resource) {
        case SandTableRewardResource::RedInk: return RewardRedEssence;
        case SandTableRewardResource::BlueInk: return RewardBlueEssence;
        case SandTableRewardResource::Coins: return RewardMoney;
        case SandTableRewardResource::Dew: return RewardCrystal;
        case SandTableRewardResource::Experience: return 0;
    }
    return 0;
}

int32_t typeOf(SandTableGoods::Currency currency) {
    switch (currency) {
        case SandTableGoods::RedInk: return RewardRedEssence;
        case SandTableGoods::BlueInk: return RewardBlueEssence;
        case SandTableGoods::Coins: return RewardMoney;
        case SandTableGoods::Dew: return RewardCrystal;
        case SandTableGoods::Sparks: return RewardCredits;
    }
    return RewardMoney;  // for an unknown currency: the shop shows such goods, but doesn't sell them
}

}  // namespace

Goods goodsOf(const SandTableRewardResource& resource) {
    return {.type = typeOf(resource.type), .amount = resource.amount};
}

Goods priceOf(const SandTableGoods& goods) {
    constexpr int64_t most = std::numeric_limits<int32_t>::max();
    return {.type = typeOf(goods.priceType), .amount = int32_t(std::min(goods.price(), most))};
}

void showFound(D_Canvas* cell, const Goods& goods, BaseFrame* frame) {
    showReward(cell, goods, frame);
    const int fromPets = goods.type == RewardRedEssence ? Player_Pet::Instance()->extra(PetsSandTable) : 0;
    if (fromPets) cell->SetText("Num", engine::formatText("%d (+%d)", int(goods.amount), fromPets));
}

void showWonItem(D_Canvas* prizes, ItemInfo item, Effects& effects, BaseFrame* frame) {
    constexpr int itemEffect = 13;
    auto* canvas = prizes->Find<D_Canvas>("PropRewardCanvas");
    const bool isKnown = itemTables().GetItemDBInfo(item.id);
    canvas->setVisible(isKnown);
    if (!isKnown) return;
    const Goods goods{.type = RewardItem, .id = item.id, .amount = item.count};
    showReward(canvas->Find<D_Canvas>("Reward"), goods, frame);
    canvas->SetText("LabelName", engine::formatText("%s x%d", rewardName(goods), goods.amount));
    effects.add(itemEffect, canvas);
}

void centerPrizes(D_Canvas* prizes, float othersWidth) {
    auto *item = prizes->Find("PropRewardCanvas"), *others = prizes->Find("ResourceRewardCanvas");
    const float gap = uiScaled(16), itemWidth = item->isVisible() ? float(item->Width()) + gap : 0;
    const float margin = (float(prizes->Width()) - itemWidth - uiScaled(othersWidth)) / 2;
    item->setPositionX(xFromStart(item, margin));
    others->setPositionX(xFromStart(others, margin + itemWidth));
}
