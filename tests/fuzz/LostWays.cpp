#include "tests/fuzz/LostWays.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"

namespace lost {

// What somebody has won, unpacked or sold is told to him, however late; and the last ones belong to other windows.
const std::set<std::string> comeByThemselves = {"GetRewardFrame",
                                                "EmailGetGoodAllAlertFrame",
                                                "ItemInfoAlertFrame",
                                                "PetGetFrame",
                                                "SoulArmsPromotionEffectFrame",
                                                "FlameRewardFrame",
                                                "RewardAlertFrame",
                                                "MsgInfoFrame",
                                                "ShadeFrame"};
// In the town; its own turn is enough.
const std::set<std::string> alwaysThere = {"ChatFrame", "GameFrame"};
// They aren't met without what they are for.
const std::set<std::string> opensForSomething = {"CleanHeroSetting", "FormationAlertFrame"};
// Whoever has accepted an invitation sits in the room, and has to see that.
const std::set<uint16_t> opensLate = {2617, 2718};
// A line-up, a club that is refused, and a friend who is asked for a race, count as done once the player has tapped.
// Should the servers never hear of it, they are there again at the next login. And who blocks a friend has done so, even
// if only half of it was heard. One talks to a friend by his name while his picture (1227) is on its way.
const std::set<uint16_t> countAtOnce = {1221, 1227, 1526, 1718, 2300};
// The notice board's: the sample servers take it down every few seconds, and what was tapped is gone with it.
const std::set<uint16_t> comeAndGo = {1921, 1924};
// What a battle has brought: each mode waits for it in a way of its own.
const std::set<uint16_t> eachModeWaits = {1019};

// What screens have no button for, though some of their buttons wait for it. The houses have theirs on the town's bar.
const std::multimap<std::string, Page>& moments() {
    static const std::multimap<std::string, Page> all = [] {
        std::multimap<std::string, Page> moments = pages();
        // The modes have their own way into a battle.
        std::erase_if(moments, [](const auto& page) {
            return page.second.name == "battle" || page.second.name == "lost" ||
                   (page.second.name == "report" && page.first != "MultiBattleFrame");
        });
        moments.insert({"TeamDefendFrame", {"saved plan", [] {
                                                GuardTown::Instance()->SaveMap();
                                                TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
                                            }}});
        moments.insert(
            {"GameFrame",
             {"hedge", [] { GetMainPlayer()->MoveNodeByBuilding(guide::buildingOf(Houses::HedgeWall)); }}});
        std::set<int> kinds;
        for (const auto& [id, house] : GetMainPlayer()->GetBuildingList())
            if (const int kind = house->GetBaseID(); kinds.insert(kind).second)
                moments.insert(
                    {"GameFrame", {"house " + std::to_string(kind), guide::choose(uint16_t(kind))}});
        return moments;
    }();
    return all;
}

// What takes more than one new button after the other.
const std::vector<std::pair<std::string, std::string>> longWays = {
    {"GameFrame",
     ":house 4 > ButtomCanvas.UpgradeBtn > BuildUpgradeFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > :house 4"},
    {"TeamDefendFrame", ":plan > :saved plan"},
    {"TeamDefendFrame", ":plan > :room"},
    {"TeamDungeonFrame", ":room > :line-up"},
};

// What no tap of this walk brings about. The test says which of them it hasn't met.
const std::vector<std::pair<std::string, std::vector<uint16_t>>> outOfReach = {
    {"the partner's edition or a payment", {1035, 1918, 6004}},
    {"a microphone", {1048, 1052}},
    {"a screen that asks for it", {1408, 1950, 2115, 2809, 3620, 3750}},
    {"somebody who waits: they only tell the servers, or another player",
     {1021, 1727, 2000, 2008, 2711, 3123, 3212, 3237, 3534, 4143, 4145}},
    {"a moment that comes by itself: AskedAgainTest loses them",
     {1225, 1349, 1650, 1660, 1826, 2900, 3115, 3117, 3413}},
    {"a card to turn, which CoopTest loses", {4119}},
};

}  // namespace lost
