#include "Classes/UI/Common/RewardName.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"

std::string rewardName(const Goods& reward) {
    // `nameId` is the member of the table's row that contains the id of the name.
    const auto name = [](const auto* row, auto nameId) {
        return row ? GetTextInfo(uint32_t(row->*nameId)) : "";
    };
    if (reward.type == RewardItem)
        return name(itemTables().GetItemDBInfo(uint16_t(reward.id)), &T_ItemInfo::NameId);
    if (isOfHero(reward.type))
        return name(heroTables().GetHeroInfo(uint16_t(reward.id)), &T_HeroInfo::NameID);
    const int resource = listedKind(ResourceKinds, reward.type);
    return name(itemTables().GetPlayerResInfo(uint8_t(resource)), &PlayerResInfo::NameID);
}
