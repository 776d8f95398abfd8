#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Platform/base/Screens.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/BaseFrame.h"

namespace {

using namespace Houses;

// Further conditions of shortcuts. If one isn't met, it shows a message.
bool monstersCome() {
    if (!g_bMonsterAtk) say(g_strMonsterTime);
    return g_bMonsterAtk;
}
bool peakIsNear() {
    const bool can = GetMainPlayer()->IsHeroCanPeakLevel();
    if (!can) say(2029);
    return can;
}
bool anyoneIsAwake() {
    const bool awake = GetMainPlayer()->IsHeroAwake();
    if (!awake) say(34575);
    return awake;
}
bool racesRun() {
    const bool run = GetMainPlayer()->CheckRacingTime(false);
    if (!run) Alerts::ask(AlertContestRests);
    return run;
}
bool isInTown() { return GameLogic::Instance()->GetState() == StateMainCity; }
// Team games can't begin while another battle is requested. A message that would cover them is closed.
bool isFreeForTeams() {
    Screens::close("BattlePowerAddFrame", false);
    return !GetMainPlayer()->GetBattleRequest();
}

struct Terms {
    int tab = 0;  // if set, replaces the caller's tab
    int kind = 0;
    bool closes = false;       // closes the screen with the button
    bool closesFirst = false;  // as `closes`, but before: the town's menus fold when a window closes
    uint16_t building = 0;     // the player must have built it
    bool guild = false;
    bool name = false;           // the player must have a name
    bool (*goesOn)() = nullptr;  // whether it is open now; checked before `feature` and `power`
    int feature = 0;             // the feature must be unlocked
    uint32_t power = 0;
    bool (*also)() = nullptr;
};
struct Way {
    Door door;
    int number;
    const char* to;  // a screen, or a name that a feature has given to `Shortcuts::on`
    Terms asks = {};
};

constexpr Way ways[] = {
    // --- The town's menus
    {Door::City, MoreHeroInfo, "HeroFrame", {.building = CallingBell}},
    {Door::City, MoreRecruit, "HeroFrame_Recruit", {.building = CallingBell}},
    {Door::City, MoreHeroSkin, "HeroManualFrame", {.tab = 5}},
    {Door::City, MorePet, "PetFrame", {.building = EggLoft}},
    {Door::City, MoreSoulArms, "SoulArmsHallFrame", {.building = Smithy}},
    {Door::City, MoreHeroFate, "HeroFateMapFrame", {.feature = FeatureHeroFate}},
    {Door::City, MoreDungeons, "DungenMainFrame"},
    {Door::City, MoreLeague, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {Door::City, MoreWorldBoss, "WorldBossFrame", {.feature = FeatureWorldBoss}},
    {Door::City, MoreUncharted, "Player_Uncharted::GoToUncharted"},
    {Door::City,
     MoreChampionship,
     "HeroChampionshipFrame",
     {.building = ContestGreen, .feature = FeatureChampionship}},
    {Door::City, MoreGuildActivity, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {Door::City, MoreMultiPve, "MultiBattleFrame", {.feature = FeatureMultiPve}},
    {Door::City, MorePeakLevel, "HeroPeakLevelFrame", {.also = peakIsNear}},

    // --- Buttons of a selected building
    {Door::House, BtnHeroIn, "HeroTowerFrame"},
    {Door::House, BtnGuild, "MyConsortiaFrame"},
    {Door::House, BtnGuildDomain, "Player::GoToConsortiaDomain"},
    {Door::House, BtnGuildActivity, "ConsortiaActivityFrame"},
    {Door::House, BtnHeroBook, "HeroFrame_Recruit"},
    {Door::House, BtnLeague, "LeagueFrame", {.feature = FeatureLeague}},
    {Door::House, BtnItemShop, "ItemShopFrame"},
    {Door::House, BtnHeroPosy, "HeroFrame::ShowHeroPosy"},
    {Door::House, BtnMagicSupply, "PropRoomFrame::FastMagicSupply"},
    {Door::House, BtnBest3, "Player::GoToBest3Racing"},
    {Door::House, BtnHallow, "HallowResRecycleFrame"},
    {Door::House, BtnHeroTotemIn, "HeroTotemFrame"},
    {Door::House, BtnGuildPetHelp, "ConsortiaPetListFrame", {.guild = true}},
    {Door::House, BtnPetOpenEgg, "PetHatcheryFrame"},
    {Door::House, BtnPetNewEgg, "Pet_GashaponFrame"},
    {Door::House, BtnChampionship, "HeroChampionshipFrame", {.feature = FeatureChampionship}},
    {Door::House, BtnMoney, "PlayerMoneyFrame"},
    {Door::House, BtnAchievements, "AchievementFrame"},
    {Door::House, BtnSoulArmsDevour, "SoulArmsDevourFrame"},
    {Door::House, BtnSoulArmsHall, "SoulArmsHallFrame"},
    {Door::House, BtnHeroHotKey, "HeroBindFrame"},
    {Door::House, BtnRunes, "RunesFrame"},
    {Door::House, BtnHeroCamp, "HeroCampFrame"},
    {Door::House, BtnCampMap, "HeroFateMapFrame", {.feature = FeatureHeroFate}},
    {Door::House, BtnCampDungeon, "CampDungeonFrame"},
    {Door::House, BtnBarracksAll, "BarracksAllFrame"},

    {Door::HouseMain, 2, "HeroFrame"},
    {Door::HouseMain, 3, "BarracksFrame"},
    {Door::HouseMain, 8, "RacingFrame", {.name = true, .feature = FeatureRacing, .also = racesRun}},
    {Door::HouseMain, 9, "PropRoomFrame"},
    {Door::HouseMain, 10, "HeroSiteFrame"},
    {Door::HouseMain, 11, "TrainingFrame"},
    {Door::HouseMain, 14, "BagFrame"},
    {Door::HouseMain, 15, "PetFrame"},

    // --- Items in the bag
    {Door::Bag, 0, "HeroSelectFrame"},
    {Door::Bag, 1, "HeroSelectFrame", {.tab = 1}},
    {Door::Bag, 17, "HeroManualFrame::ShowHeroSkin", {.closes = true}},
    {Door::Bag, 18, "HeroManualFrame::ShowHeroSkin", {.closes = true}},
    {Door::Bag, 19, "BuildUpgradeFrame::ShowByBuildSkinInfo", {.closes = true}},
    {Door::Bag, 25, "Player_Uncharted::GoToUncharted", {.closes = true}},
    {Door::Bag, 28, "ActivityExFrame", {.closes = true}},
    {Door::Bag, 34, "ChatFrame", {.closes = true, .name = true, .also = isInTown}},
    {Door::Bag, 40, "ShopFrame", {.tab = ShopSkins, .closes = true}},
    {Door::Bag,
     41,
     "HeroChampionshipFrame",
     {.closes = true, .name = true, .feature = FeatureChampionship, .also = isInTown}},
    {Door::Bag, 42, "WishingWellFrame", {.closes = true}},
    {Door::Bag, 45, "WorldBossActivityTrickFrame", {.feature = FeatureWorldBoss}},
    {Door::Bag, 46, "WorldBossActivityOneFrame", {.feature = FeatureWorldBoss}},
    {Door::Bag, 47, "WorldBossFrame::EnterLeader", {.feature = FeatureWorldBoss}},
    {Door::Bag, 51, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {Door::Bag, 52, "DungenMainFrame"},
    {Door::Bag, 53, "RewardTaskFrame::UseDoneStamp"},
    {Door::Bag, 54, "RewardTaskFrame::UseNewTaskSlip"},
    {Door::Bag, 56, "DefensiveBattleFrame", {.goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::Bag, 57, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {Door::Bag, 58, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {Door::Bag, 64, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {Door::Bag, 65, "HeroTalentRefreshFrame", {.tab = 1, .building = CallingBell}},
    {Door::Bag, 66, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {Door::Bag, 67, "Player::GoToBest3Racing"},
    {Door::Bag, 69, "ConsortiaActivityFrame"},
    {Door::Bag, 72, "SoulArmsSkillFrame::ShowOwn"},
    {Door::Bag, 74, "SoulArmsSkillFrame::ShowOwn"},
    {Door::Bag, 75, "MultiBattleFrame", {.tab = 1, .closes = true}},
    {Door::Bag, 76, "LeagueFrame", {.closes = true, .building = ContestGreen, .feature = FeatureLeague}},
    {Door::Bag, 78, "HeroFrame_Recruit", {.tab = -1, .closes = true}},  // the tab for calling cards
    {Door::Bag, 79, "ComposeHeroPosyFrame", {.tab = 1}},
    {Door::Bag, 80, "FestivalFrame", {.closes = true}},
    {Door::Bag, 83, "HeroPeakLevelFrame", {.also = peakIsNear}},
    {Door::Bag, 84, "HeroPeakLevelFrame", {.also = peakIsNear}},
    {Door::Bag, 85, "ShopFrame", {.kind = 164}},
    {Door::Bag, 86, "ShopFrame", {.kind = 165}},

    // --- The guide to the game's features
    {Door::Help, 31358, "HeroFrame"},
    {Door::Help, 31359, "HeroFrame", {.tab = 1, .building = CallingBell}},
    {Door::Help, Texts::Talent, "HeroTalentRefreshFrame"},
    {Door::Help, 31361, "TrainingFrame"},
    {Door::Help, 31362, "PropRoomFrame"},
    {Door::Help, 31363, "NobilityFrame"},
    {Door::Help,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::Help, 31372, "ShopFrame"},
    {Door::Help, 31736, "HeroFrame::ShowHeroPosy"},
    {Door::Help, Texts::ThingsToDo, "RewardTaskFrame"},
    {Door::Help, 31744, "Player::GoToPuzzle", {.closes = true}},
    {Door::Help, 31752, "Player::GoToBest3Racing", {.closes = true}},
    {Door::Help, 34580, "HeroHallowFrame", {.also = anyoneIsAwake}},
    {Door::Help, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {Door::Help, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {Door::Help, Texts::FogRoad, "DungenMainFrame"},
    {Door::Help, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {Door::Help, 40012, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {Door::Help, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {Door::Help, Texts::GreatGrumble, "WorldBossFrame"},
    {Door::Help, 113061, "PetFrame", {.building = EggLoft}},

    // --- Signposts on the hill
    {Door::Signpost,
     30131,
     "DefensiveBattleFrame",
     {.goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::Signpost, 30132, "HeroBattleFrame", {.feature = FeatureHeroBattle}},
    {Door::Signpost, 1641, "TeamDefendFrame", {.power = TeamDefend::NeededPower, .also = isFreeForTeams}},
    {Door::Signpost, 1642, "TeamDungeonFrame", {.feature = FeatureTeamDungeon, .also = isFreeForTeams}},
    {Door::Signpost, 2407, "Player_Uncharted::GoToUncharted"},
    {Door::Signpost, 2408, "Player::GoToPuzzle"},

    // --- Tasks of the Notice Board
    {Door::RewardTask, 101, "DungenMainFrame"},
    {Door::RewardTask, 102, "DungenMainFrame"},
    {Door::RewardTask, 103, "GameFrame::ShowAttack", {.closesFirst = true}},
    {Door::RewardTask, 104, "GameFrame::ShowAttack", {.closesFirst = true}},
    {Door::RewardTask, 105, "GameFrame::ShowAttack", {.closesFirst = true}},
    {Door::RewardTask, 106, "HeroFrame", {.building = CallingBell}},
    {Door::RewardTask, 107, "PropRoomFrame", {.building = SpellKitchen}},
    {Door::RewardTask,
     108,
     "DefensiveBattleFrame",
     {.name = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::RewardTask, 109, "ConsortiaBossFrame", {.building = ClubHouse, .guild = true}},
    {Door::RewardTask, 112, "HeroBattleFrame", {.name = true}},
    {Door::RewardTask, 113, "TeamDungeonFrame", {.closes = true, .name = true}},
    {Door::RewardTask, 114, "DungenMainFrame", {.tab = 1, .name = true}},
    {Door::RewardTask, 115, "Player::GoToPuzzle", {.closes = true, .name = true}},
    {Door::RewardTask, 116, "DungenMainFrame", {.tab = 2, .name = true}},
    {Door::RewardTask,
     117,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .name = true, .also = racesRun}},
    {Door::RewardTask, 118, "HeroFrame_Recruit", {.building = CallingBell}},
    {Door::RewardTask, 119, "PetHatcheryFrame", {.name = true}},

    // --- Goals of the first week
    {Door::SevenDays, GoalLamp, "SelfScene::ShowCityCenter"},
    {Door::SevenDays, GoalRoadStars, "DungenMainFrame"},
    {Door::SevenDays, GoalEggs, "PetHatcheryFrame", {.building = EggLoft, .name = true}},
    {Door::SevenDays, GoalBoardTasks, "RewardTaskFrame"},
    {Door::SevenDays, GoalHardRoadStars, "DungenMainFrame", {.tab = 1, .name = true}},
    {Door::SevenDays,
     GoalRaces,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .name = true, .feature = FeatureRacing, .also = racesRun}},
    {Door::SevenDays, GoalRaids, "GameFrame::ShowAttack", {.closesFirst = true}},
    {Door::SevenDays,
     GoalNights,
     "DefensiveBattleFrame",
     {.name = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::SevenDays, GoalLessons, "HeroFrame", {.tab = 1, .building = CallingBell}},
    {Door::SevenDays, GoalHigherLamp, "SelfScene::ShowCityCenter"},
    {Door::SevenDays, GoalTeamDungeons, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {Door::SevenDays, GoalClub, "MyConsortiaFrame", {.building = ClubHouse}},
    {Door::SevenDays, GoalTalents, "HeroTalentRefreshFrame"},
    {Door::SevenDays, GoalHeroBattles, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {Door::SevenDays, GoalLeagueBattles, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {Door::SevenDays, GoalBestOfThree, "Player::GoToBest3Racing", {.closes = true}},
    {Door::SevenDays, GoalChampionship, "HeroChampionshipFrame", {.feature = FeatureChampionship}},
    {Door::SevenDays, GoalTitle, "NobilityFrame"},
    {Door::SevenDays, GoalBossVisits, "WorldBossFrame", {.closes = true, .feature = FeatureWorldBoss}},
    {Door::SevenDays, GoalStores, "SelfScene::ShowLowerStore"},
    {Door::SevenDays, GoalCalledHeroes, "HeroFrame_Recruit", {.building = CallingBell}},
    {Door::SevenDays, GoalHeroLevel, "HeroFrame", {.tab = 1, .building = CallingBell}},

    // --- The errands of the free lottery
    {Door::FreeLottery, 1, "DungenMainFrame", {.closes = true}},
    {Door::FreeLottery,
     2,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::FreeLottery, 3, "HeroBattleFrame", {.closes = true, .name = true, .feature = FeatureHeroBattle}},
    {Door::FreeLottery, 4, "HeroFrame_Recruit", {.closes = true, .building = CallingBell}},
    {Door::FreeLottery,
     5,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {Door::FreeLottery, 6, "GameFrame::ShowAttack", {.closesFirst = true}},

    // --- Tasks of the day
    {Door::Daily, 29, "Player::GoToPuzzle", {.closes = true}},
    {Door::Daily, 176, "NobilityFrame"},
    {Door::Daily, 179, "HelpFrame"},

    // --- Advice how to get stronger
    {Door::Growth, 2025, "HeroPeakLevelFrame", {.closes = true, .also = peakIsNear}},
    {Door::Growth,
     10011,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {Door::Growth, 31358, "HeroFrame", {.building = CallingBell}},
    {Door::Growth, 31359, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {Door::Growth, 31361, "TrainingFrame"},
    {Door::Growth, 31362, "PropRoomFrame"},
    {Door::Growth, 31363, "NobilityFrame"},
    {Door::Growth,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {Door::Growth, 31372, "ShopFrame"},
    {Door::Growth, 990901, "ShopFrame", {.kind = SlingerTower}},
    {Door::Growth, 31736, "HeroFrame::ShowHeroPosy, his", {.building = CallingBell}},
    {Door::Growth, Texts::ThingsToDo, "RewardTaskFrame"},
    {Door::Growth, 31744, "Player::GoToPuzzle", {.closes = true}},
    {Door::Growth, 31752, "Player::GoToBest3Racing", {.closes = true}},
    {Door::Growth, 31782, "HeroFrame"},
    {Door::Growth, 31784, "HeroFrame_Recruit", {.building = CallingBell}},
    {Door::Growth, 31786, "SoulArmsHallFrame", {.building = Smithy}},
    {Door::Growth, 31788, "SoulArmsUpgradeFrame", {.building = Smithy}},
    {Door::Growth, 31790, "SoulArmsPromotionFrame", {.building = Smithy}},
    {Door::Growth, 34580, "HallowResRecycleFrame"},
    {Door::Growth, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {Door::Growth, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {Door::Growth, Texts::FogRoad, "DungenMainFrame"},
    {Door::Growth, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {Door::Growth, 40012, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {Door::Growth, Texts::Moor, "Player_Uncharted::GoToUncharted", {.closes = true}},
    {Door::Growth, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {Door::Growth, Texts::GreatGrumble, "WorldBossFrame", {.feature = FeatureWorldBoss}},
    {Door::Growth, 113061, "PetFrame", {.building = EggLoft}},
    {Door::Growth, 113083, "PetFrame", {.building = EggLoft}},
    {Door::Growth, 113079, "Pet_GashaponFrame", {.closes = true, .building = EggLoft}},
    {Door::Growth, 113081, "PetFrame::ShowPetUpdate", {.building = EggLoft}},
    {Door::Growth,
     Texts::Champions,
     "HeroChampionshipFrame",
     {.building = ContestGreen, .feature = FeatureChampionship}},
    {Door::Growth, 119018, "HeroManualFrame", {.tab = 5, .closes = true}},
    {Door::Growth, 123079, "Player_HeroFate::GotoHeroFate", {.closes = true, .feature = FeatureHeroFate}},
    {Door::Growth,
     123081,
     "Player_HeroFate::GotoHeroFateUpgrade",
     {.closes = true, .feature = FeatureHeroFate}},
    {Door::Growth,
     125501,
     "CampDungeonFrame",
     {.closes = true, .building = FolkMoot, .feature = FeatureCampDungeon}},
    {Door::Growth,
     Texts::Guardians,
     "HeroCampFrame",
     {.closes = true, .building = FolkMoot, .feature = FeatureCampDungeon}},
};

const Way* find(Door door, int number) {
    for (const Way& way : ways)
        if (way.door == door && way.number == number) return &way;
    // The guide has the shortcuts of the advice, too.
    return door == Door::Help ? find(Door::Growth, number) : nullptr;
}

std::map<std::string, std::function<bool(const ScreenTarget&)>>& places() {
    static std::map<std::string, std::function<bool(const ScreenTarget&)>> all;
    return all;
}

bool isBuilt(const Way& way) { return !*way.to || places().count(way.to) || Screens::get(way.to); }

bool hasHouse(const Way& way) { return !way.asks.building || GetMainPlayer()->IsBuilt(way.asks.building); }
bool hasGuild(const Way& way) { return !way.asks.guild || GetMainPlayer()->GetConsortiaMySelf().guildId > 0; }

// Whether the player meets all conditions. If not, a message says what is missing.
bool admits(const Way& way) {
    Player* player = GetMainPlayer();
    if (!hasHouse(way)) return say(whyNoHouse(way.asks.building)), false;
    if (!hasGuild(way)) return say(Texts::NeedsClub), false;
    if (way.asks.name && !player->CheckName()) return false;
    if (way.asks.goesOn && !way.asks.goesOn()) return false;
    if (way.asks.feature && !Player_Power::Instance()->CheckFeatureOpen(GameFeatureType(way.asks.feature)))
        return false;
    if (way.asks.also && !way.asks.also()) return false;
    return !way.asks.power || player->CheckBattlePower(way.asks.power);
}

}  // namespace

// If a task needs a building that the player lacks, opens the shop at this building.
static void leadToShop(const Way& way, BaseFrame* from) {
    constexpr Door tasks[] = {Door::RewardTask, Door::SevenDays, Door::FreeLottery, Door::Daily};
    if (!std::ranges::count(tasks, way.door) || hasHouse(way) || !mayBuild(way.asks.building)) return;
    if (from) from->Close(true);
    Screens::show("ShopFrame", {.kind = way.asks.building});
}

void Shortcuts::on(const std::string& place, std::function<bool(const ScreenTarget&)> go) {
    places()[place] = std::move(go);
}

bool Shortcuts::isOpen(Door door, int number) {
    const Way* way = find(door, number);
    return way && hasHouse(*way) && hasGuild(*way) &&
           (!way->asks.feature ||
            Player_Power::Instance()->IsFeatureOpen(GameFeatureType(way->asks.feature))) &&
           GetMainPlayer()->GetBattlePower() >= way->asks.power;
}

bool Shortcuts::go(Door door, int number, const ScreenTarget& wanted, BaseFrame* from) {
    const Way* way = find(door, number);
    if (!way) return false;
    if (!admits(*way)) return leadToShop(*way, from), false;
    if (!isBuilt(*way)) return Screens::reportMissing(way->to), false;
    ScreenTarget target = wanted;
    if (way->asks.tab) target.tab = way->asks.tab;
    if (way->asks.kind) target.kind = way->asks.kind;
    const auto leave = [&] {
        if (way->asks.closes && from) from->Close(true);
    };
    if (way->asks.closesFirst && from) from->Close(true);
    Stage::Instance()->LedToMenu();
    if (auto place = places().find(way->to); place != places().end()) {
        if (!place->second(target)) return false;
        leave();
        return true;
    }
    leave();
    if (*way->to) Screens::show(way->to, target);
    return true;
}

std::vector<MissingRow> Shortcuts::missing() {
    std::set<std::string> names;
    for (const Way& way : ways)
        if (!isBuilt(way)) names.insert(way.to);
    std::vector<MissingRow> result;
    for (const std::string& name : names) result.push_back({"Shortcuts", name});
    return result;
}
