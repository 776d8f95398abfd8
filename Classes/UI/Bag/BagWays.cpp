#include "Classes/UI/Bag/BagWays.h"

#include <algorithm>

#include "Classes/Data/Items.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"

namespace {

constexpr uint16_t Altar = 2, ContestGreen = 11;
constexpr int UnchartedSnack = 25;

struct Way {
    int kind;
    const char* screen;
    bool closes = false;  // the bag
    int feature = 0;      // has to be open
    uint16_t building = 0;
    uint32_t without = 0;  // toast
    uint32_t power = 0;
};
constexpr Way ways[] = {
    {0, "HeroSelectFrame"},
    {1, "HeroSelectFrame"},
    {17, "HeroManualFrame", true},
    {18, "HeroManualFrame", true},
    {19, "BuildUpgradeFrame", true},
    {28, "ActivityExFrame", true},
    {34, "ChatFrame", true},
    {40, "ShopFrame", true},
    {41, "HeroChampionshipFrame", true, FeatureChampionship},
    {42, "WishingWellFrame", true},
    {45, "WorldBossFrame", false, FeatureWorldBoss},
    {46, "WorldBossFrame", false, FeatureWorldBoss},
    {47, "WorldBossFrame", false, FeatureWorldBoss},
    {51, "HeroTalentRefreshFrame", false, 0, Altar, 34219},
    {52, "DungenMainFrame"},
    {53, "RewardTaskFrame"},
    {54, "RewardTaskFrame"},
    {56, "DefensiveBattleFrame", false, FeatureDefensiveBattle},
    {57, "HeroBattleFrame", false, FeatureHeroBattle},
    {58, "TeamDungeonFrame", true, FeatureTeamDungeon},
    {64, "TeamDefendFrame", true, 0, 0, 0, 20000},
    {65, "HeroTalentRefreshFrame", false, 0, Altar, 34219},
    {66, "HeroTalentRefreshFrame", false, 0, Altar, 34219},
    {67, "BestOfThreeFrame"},
    {69, "ConsortiaActivityFrame"},
    {72, "SoulArmsSkillFrame"},
    {74, "SoulArmsSkillFrame"},
    {75, "MultiBattleFrame", true},
    {76, "LeagueFrame", true, 0, ContestGreen, 31391, 5000},
    {78, "HeroFrame_Recruit", true},
    {79, "ComposeHeroPosyFrame"},
    {80, "FestivalFrame", true},
    {83, "HeroPeakLevelFrame"},
    {84, "HeroPeakLevelFrame"},
    {85, "ShopFrame"},
    {86, "ShopFrame"},
};

}  // namespace

void goWhereItemIsUsed(const T_ItemInfo& item, FormBase* bag) {
    if (item.ItemType == UnchartedSnack) {
        bag->Close();
        Player_Uncharted::Instance()->GoToUncharted();
        return;
    }
    auto way =
        std::find_if(std::begin(ways), std::end(ways), [&](const Way& w) { return w.kind == item.ItemType; });
    if (way == std::end(ways)) return;
    if (way->building && !GetMainPlayer()->IsBuilt(way->building))
        return MsgInfoFrame::Instance()->ShowMsgWithTextID(way->without);
    if (way->feature && !Player_Power::Instance()->CheckFeatureOpen(GameFeatureType(way->feature))) return;
    if (way->power && !GetMainPlayer()->CheckBattlePower(way->power)) return;
    if (way->closes) bag->Close();
    Screens::show(way->screen);
}
