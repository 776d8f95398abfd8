/*
 * Brings rewards from different sources into the common form `Goods`, and opens the popup that
 * fits a single one. The two `rewardsOf` functions read a gift's table entry and the server's
 * answer about an opened gift, so that lists can show both alike. `ShowRewardPopInfo` goes the
 * other way, from one `Goods` to an item window, a card or a resource tip, depending on its type.
 */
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
    // The table numbers its kinds by `ItemListKinds`, so `rewardOf` has to translate each entry;
    // the order of the contents is kept.
    for (const T_GiftInfo& content : gift.contents)
        rewards.push_back(rewardOf(ItemListKinds, {content.GiftType, content.id, content.Num}));
    return rewards;
}

std::vector<Goods> rewardsOf(const MSG_RESP_GETITEMGIFT& m) {
    std::vector<Goods> rewards;
    // Serves the lists whose entries have an id and a count and whose reward type is fixed.
    // `count` tells how many entries of the list are filled.
    const auto add = [&](int32_t type, const auto& list, int count) {
        for (const auto& one : Message::entries(list, count)) rewards.push_back({type, one.id, one.count});
    };
    add(RewardItem, m.items, m.itemCount);
    // Heroes come as a kind without a number, so the id is looked up and each entry counts as 1.
    for (const auto& hero : Message::entries(m.heroes, m.heroCount))  // heroes are shown without a skin
        rewards.push_back({RewardHero, heroSkinTables().GetHeroSkinChangeId(hero.kind), 1});
    // Credits get their reward type directly; the other resource types are translated like those
    // of a gift. Resources have no id of their own, hence the 0.
    for (const auto& resource : Message::entries(m.resources, m.resourceCount))
        rewards.push_back(resource.type == m.Credits
                              ? Goods{RewardCredits, 0, resource.amount}
                              : rewardOf(ItemListKinds, {resource.type, 0, resource.amount}));
    add(RewardPetEgg, m.eggs, m.eggCount);
    add(RewardHeroSoul, m.chips, m.chipCount);
    add(RewardPet, m.pets, m.petCount);
    return rewards;
}

// Player_Res.h declares it. It is defined here, since it opens screens.
void ShowRewardPopInfo(const Goods& reward, BaseFrame* frame) {
    const auto id = uint16_t(reward.id), amount = uint16_t(reward.amount);
    // A null `frame` is allowed: the popup is then shown without being attached. Each branch
    // attaches before it calls `Show`.
    const auto attach = [frame](BaseFrame* tip) {
        if (frame) frame->SetPopFrame(tip);
    };
    const auto showCard = [&](E_TipPopFrame kind, uint16_t count) {
        attach(TipPopFrame::Instance());
        TipPopFrame::Instance()->Show(kind, id, count);
    };
    switch (reward.type) {
        case RewardItem:
            attach(ItemInfoPopFrame::Instance());
            return ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, id, amount);
        case RewardHeroSoul: return showCard(TipHeroChips, amount);
        case RewardHero: return showCard(TipHero, 0);
        case RewardPet: return showCard(TipPet, amount);
        default: break;
    }
    // Reached by the types without a case above. A result of 0 means that the type is no resource,
    // and nothing opens.
    if (const int resource = kindOfResource(reward.type)) {
        attach(ResTipInfoPopFrame::Instance());
        ResTipInfoPopFrame::Instance()->Show(resource);
    }
}
