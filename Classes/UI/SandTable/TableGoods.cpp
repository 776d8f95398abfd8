#include "Classes/UI/SandTable/TableGoods.h"

#include <limits>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

Goods goodsOf(const SandTableRewardResource& resource) {
    const auto kind = [&]() -> int32_t {
        switch (SandTableRewardResource::Kind(resource.type)) {
            case SandTableRewardResource::RedInk: return RewardRedEssence;
            case SandTableRewardResource::BlueInk: return RewardBlueEssence;
            case SandTableRewardResource::Coins: return RewardMoney;
            case SandTableRewardResource::Dew: return RewardCrystal;
            case SandTableRewardResource::Experience: return 0;
        }
        return 0;
    };
    return {kind(), 0, resource.amount};
}

Goods priceOf(const SandTableGoods& goods) {
    const auto kind = [&]() -> int32_t {
        switch (goods.priceType) {
            case SandTableGoods::RedInk: return RewardRedEssence;
            case SandTableGoods::BlueInk: return RewardBlueEssence;
            case SandTableGoods::Coins: return RewardMoney;
            case SandTableGoods::Dew: return RewardCrystal;
            case SandTableGoods::Sparks: return RewardCredits;
        }
        return RewardMoney;
    };
    const int64_t most = std::numeric_limits<int32_t>::max();
    return {kind(), 0, int32_t(std::min(goods.price(), most))};
}

void showFound(D_Canvas* cell, const Goods& goods, BaseFrame* frame) {
    showReward(cell, goods, frame);
    const int more = goods.type == RewardRedEssence ? Player_Pet::Instance()->extra(PetsSandTable) : 0;
    if (more) cell->SetText("Num", engine::formatText("%d (+%d)", int(goods.amount), more));
}

void centerPrizes(D_Canvas* prizes, float others) {
    auto *found = prizes->Find("PropRewardCanvas"), *rest = prizes->Find("ResourceRewardCanvas");
    const float gap = uiScaled(16), before = found->isVisible() ? float(found->Width()) + gap : 0;
    const float start = (float(prizes->Width()) - before - uiScaled(others)) / 2;
    found->setPositionX(xFromStart(found, start));
    rest->setPositionX(xFromStart(rest, start + before));
}
