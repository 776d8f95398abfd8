#include "Classes/UI/Bag/Reward.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Common/TipFrames.h"

std::vector<Goods> rewardsOf(const T_Gift& gift) {
    std::vector<Goods> rewards;
    for (const T_GiftInfo& line : gift.contents)
        rewards.push_back(rewardOf(ItemListKinds, {line.GiftType, line.id, line.Num}));
    return rewards;
}

std::vector<Goods> rewardsOf(const MSG_RESP_GETITEMGIFT& m) {
    constexpr int credits = 99;
    std::vector<Goods> rewards;
    const auto add = [&](int32_t type, const auto& list, int count) {
        for (const auto& one : Message::entries(list, count)) rewards.push_back({type, one.id, one.count});
    };
    add(RewardItem, m.items, m.itemCount);
    for (const auto& hero : Message::entries(m.heroes, m.heroCount))
        rewards.push_back({RewardHero, int32_t(heroSkinTables().GetHeroSkinChangeId(hero.kind)), 1});
    for (const auto& resource : Message::entries(m.resources, m.resourceCount))
        rewards.push_back(resource.type == credits
                              ? Goods{RewardCredits, 0, resource.amount}
                              : rewardOf(ItemListKinds, {resource.type, 0, resource.amount}));
    add(RewardPetEgg, m.eggs, m.eggCount);
    add(RewardHeroSoul, m.chips, m.chipCount);
    add(RewardPet, m.pets, m.petCount);
    return rewards;
}

void ShowRewardPopInfo(const std::vector<int32_t>& reward, BaseFrame* frame) {
    auto value = [&](size_t i) { return i < reward.size() ? reward[i] : 0; };
    auto pop = [&](BaseFrame* tip) {
        if (frame) frame->SetPopFrame(tip);
    };
    const int type = value(0), kindOfWindow = value(3);
    const auto id = uint16_t(value(1)), amount = uint16_t(value(2));
    if (type == RewardItem) {
        pop(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(reward.size() >= 4 ? kindOfWindow : ItemInfoOwned, id, amount,
                                           reward);
    } else if (type >= RewardHeroSoul && type <= RewardPet) {
        pop(TipPopFrame::Instance());
        if (type == RewardHeroSoul) return TipPopFrame::Instance()->Show(TipHeroChips, id, amount);
        if (type == RewardHero) return TipPopFrame::Instance()->Show(TipHero, id, 0);
        TipPopFrame::Instance()->Show(TipPet, id, amount);
    } else if (kindOfResource(type)) {
        pop(ResTipInfoPopFrame::Instance());
        ResTipInfoPopFrame::Instance()->Show(kindOfResource(type));
    }
}
