#include "Classes/UI/Common/RewardName.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"

std::string rewardName(const Goods& reward) {
    const auto name = [](const auto* row, auto text) { return row ? GetTextInfo(uint32_t(row->*text)) : ""; };
    if (reward.type == RewardItem)
        return name(itemTables().GetItemDBInfo(uint16_t(reward.id)), &T_ItemInfo::NameId);
    if (reward.type >= RewardHeroSoul && reward.type <= RewardPet)
        return name(heroTables().GetHeroInfo(uint16_t(reward.id)), &T_HeroInfo::NameID);
    return name(itemTables().GetPlayerResInfo(uint8_t(listedKind(ResourceKinds, reward.type))),
                &PlayerResInfo::NameID);
}
