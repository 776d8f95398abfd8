#include "tests/fuzz/LostWays.h"

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"

namespace lost {

// What somebody has won, unpacked or sold is told to him, however late; and the last ones belong to other windows.
const std::set<std::string> comeByThemselves = {"GetRewardFrame",     "EmailGetGoodAllAlertFrame",
                                                "ItemInfoAlertFrame", "PetGetFrame",
                                                "MsgInfoFrame",       "ShadeFrame"};
// In the town; its own turn is enough.
const std::set<std::string> alwaysThere = {"ChatFrame", "GameFrame"};
// They aren't met without what they are for.
const std::set<std::string> opensForSomething = {"CleanHeroSetting", "FormationAlertFrame"};
// Whoever has founded a room, or joined one, sits in it, and has to see that.
const std::set<uint16_t> opensLate = {2612, 2617, 2713, 2718, 4141, 4147};
// A gift of the day, what is bought for thanks, a line-up, a club that is refused, and a friend who is asked for a race,
// count as done once the player has tapped. Should the servers never hear of it, they are there again at the next
// login. And who blocks a friend has done so, even if only half of it was heard.
const std::set<uint16_t> countAtOnce = {1037, 1221, 1526, 1718, 1823, 2300, 2514};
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
    {"GameFrame", ":house 20 > ButtomCanvas.SelectRowBtn > ButtomCanvas.UpgradeBtn"},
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
    {"a button: no screen of this game sends them", {1408, 1950, 2115, 3620, 3750}},
    {"somebody who waits: they only tell the servers, or another player",
     {1021, 1727, 2000, 2008, 2711, 3123, 3212, 3237, 3534, 4143, 4145}},
    {"a moment that comes by itself: AskedAgainTest.cpp loses them",
     {1349, 1650, 1660, 1826, 2900, 3115, 3117, 3413}},
    {"a prize that waits, or a season that has ended",
     {1655, 1835, 1849, 1865, 1917, 1936, 2415, 2823, 3112, 3222, 3557,
      3604, 3656, 3815, 3856, 4119, 6066, 6075, 6084, 6115, 6117}},
    {"a hero, a house or a club that is ready for it",
     {1305, 1323, 1331, 1333, 1414, 1518, 1536, 1544, 1807, 1812, 1856, 1923,
      1924, 1926, 1934, 2164, 2212, 2307, 2370, 2809, 2902, 2904, 3308, 3352,
      3410, 3508, 3533, 3654, 3705, 3753, 3755, 3757, 3759, 6071, 6096}},
};

}  // namespace lost
