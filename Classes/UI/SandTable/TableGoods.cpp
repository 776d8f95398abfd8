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
    constexpr int32_t kinds[] = {0, RewardRedEssence, RewardBlueEssence, 0, RewardMoney, RewardCrystal};
    return {resource.type < std::size(kinds) ? kinds[resource.type] : 0, 0, resource.amount};
}

Goods priceOf(const SandTableGoods& goods) {
    constexpr int32_t kinds[] = {RewardMoney, RewardRedEssence, RewardBlueEssence, RewardMoney,
                                 RewardMoney, RewardCrystal,    RewardCredits};
    const int64_t most = std::numeric_limits<int32_t>::max();
    return {goods.priceType < std::size(kinds) ? kinds[goods.priceType] : RewardMoney, 0,
            int32_t(std::min(goods.price(), most))};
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
