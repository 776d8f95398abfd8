#include "Classes/Platform/base/Shortcuts.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/BaseFrame.h"

namespace {

using namespace Houses;

// Further conditions of shortcuts. Most show a message if they aren't met.
bool monstersCome() {
    if (!g_bMonsterAtk) say(g_strMonsterTime);
    return g_bMonsterAtk;
}
bool peakIsNear() {
    const bool can = GetMainPlayer()->IsHeroCanPeakLevel();
    if (!can) say(2029);  // "No hero is strong enough for the peak yet."
    return can;
}
bool anyoneIsAwake() {
    const bool awake = GetMainPlayer()->IsHeroAwake();
    if (!awake) say(34575);  // "None of your heroes has awakened yet. …"
    return awake;
}
bool racesRun() {
    const bool run = GetMainPlayer()->CheckRacingTime(false);
    if (!run) Alerts::ask(AlertContestRests);
    return run;
}
bool isInTown() { return GameLogic::Instance()->GetState() == StateMainCity; }
// Team games can't begin while another battle is requested. Closes the message about a rise of the battle
// power, which would cover the team's window.
bool isFreeForTeams() {
    Screens::close("BattlePowerAddFrame", false);
    return !GetMainPlayer()->GetBattleRequest();
}

struct Terms {
    int tab = 0;          // if set, replaces the caller's tab
    int id = 0;           // if set, replaces the caller's `id`
    bool closes = false;  // closes the screen with the button
    // Closes the screen with the button first, since the town's menus fold when a window closes.
    bool closesFirst = false;
    uint16_t building = 0;       // the player must have built it
    bool guild = false;          // the player must be in a guild
    bool name = false;           // the player must have a name
    bool (*goesOn)() = nullptr;  // whether the mode is open now; checked before `feature` and `power`
    int feature = 0;             // the feature must be unlocked
    uint32_t power = 0;
    bool (*also)() = nullptr;  // another condition, which may tell the player what is missing
};
struct Shortcut {
    From start;
    int number;      // its meaning depends on `start`, see `From`
    const char* to;  // a screen, or a name that a feature has given to `Shortcuts::on`
    Terms needs = {};
};

constexpr Shortcut shortcuts[] = {
    // --- The town's menus
    {From::City, MoreHeroInfo, "HeroFrame", {.building = CallingBell}},
    {From::City, MoreRecruit, "HeroFrame_Recruit", {.building = CallingBell}},
    {From::City, MoreHeroSkin, "HeroManualFrame", {.tab = ManualSkins}},
    {From::City, MorePet, "PetFrame", {.building = EggLoft}},
    {From::City, MoreSoulArms, "SoulArmsHallFrame", {.building = Smithy}},
    {From::City, MoreHeroFate, "HeroFateMapFrame", {.feature = FeatureHeroFate}},
    {From::City, MoreDungeons, "DungenMainFrame"},
    {From::City, MoreLeague, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::City, MoreWorldBoss, "WorldBossFrame", {.feature = FeatureWorldBoss}},
    {From::City, MoreUncharted, "Player_Uncharted::GoToUncharted"},
    {From::City,
     MoreChampionship,
     "HeroChampionshipFrame",
     {.building = ContestGreen, .feature = FeatureChampionship}},
    {From::City, MoreGuildActivity, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {From::City, MoreMultiPve, "MultiBattleFrame", {.feature = FeatureMultiPve}},
    {From::City, MorePeakLevel, "HeroPeakLevelFrame", {.also = peakIsNear}},

    // --- Buttons of a selected building
    {From::House, BtnHeroIn, "HeroTowerFrame"},
    {From::House, BtnGuild, "MyConsortiaFrame"},
    {From::House, BtnGuildDomain, "Player::GoToConsortiaDomain"},
    {From::House, BtnGuildActivity, "ConsortiaActivityFrame"},
    {From::House, BtnHeroBook, "HeroFrame_Recruit"},
    {From::House, BtnLeague, "LeagueFrame", {.feature = FeatureLeague}},
    {From::House, BtnItemShop, "ItemShopFrame"},
    {From::House, BtnHeroPosy, "HeroFrame::ShowHeroPosy"},
    {From::House, BtnMagicSupply, "PropRoomFrame::FastMagicSupply"},
    {From::House, BtnBest3, "Player::GoToBest3Racing"},
    {From::House, BtnHallow, "HallowResRecycleFrame"},
    {From::House, BtnHeroTotemIn, "HeroTotemFrame"},
    {From::House, BtnGuildPetHelp, "ConsortiaPetListFrame", {.guild = true}},
    {From::House, BtnPetOpenEgg, "PetHatcheryFrame"},
    {From::House, BtnPetNewEgg, "Pet_GashaponFrame"},
    {From::House, BtnChampionship, "HeroChampionshipFrame", {.feature = FeatureChampionship}},
    {From::House, BtnMoney, "PlayerMoneyFrame"},
    {From::House, BtnAchievements, "AchievementFrame"},
    {From::House, BtnSoulArmsDevour, "SoulArmsDevourFrame"},
    {From::House, BtnSoulArmsHall, "SoulArmsHallFrame"},
    {From::House, BtnHeroHotKey, "HeroBindFrame"},
    {From::House, BtnRunes, "RunesFrame"},
    {From::House, BtnHeroCamp, "HeroCampFrame"},
    {From::House, BtnCampMap, "HeroFateMapFrame", {.feature = FeatureHeroFate}},
    {From::House, BtnCampDungeon, "CampDungeonFrame"},
    {From::House, BtnBarracksAll, "BarracksAllFrame"},

    {From::HouseMain, int(HouseKind::CallingBell), "HeroFrame"},
    {From::HouseMain, int(HouseKind::DrillYard), "BarracksFrame"},
    {From::HouseMain,
     int(HouseKind::ContestGreen),
     "RacingFrame",
     {.name = true, .feature = FeatureRacing, .also = racesRun}},
    {From::HouseMain, int(HouseKind::SpellKitchen), "PropRoomFrame"},
    {From::HouseMain, int(HouseKind::HeroPorch), "HeroSiteFrame"},
    {From::HouseMain, int(HouseKind::DrillSchool), "TrainingFrame"},
    {From::HouseMain, int(HouseKind::LuggageRoom), "BagFrame"},
    {From::HouseMain, int(HouseKind::EggLoft), "PetFrame"},

    // --- Items in the bag, by their type. The shipped tables have none of the types without a name here.
    {From::Bag, LevelBookKind, "HeroSelectFrame"},
    {From::Bag, SkillBookKind, "HeroSelectFrame", {.tab = HandleSkill}},
    {From::Bag, 17, "HeroManualFrame::ShowHeroSkin", {.closes = true}},  // Bolt of Cloth
    {From::Bag, 18, "HeroManualFrame::ShowHeroSkin", {.closes = true}},
    {From::Bag, 19, "BuildUpgradeFrame::ShowByBuildSkinInfo", {.closes = true}},
    {From::Bag, 25, "Player_Uncharted::GoToUncharted", {.closes = true}},  // Trail Snack
    {From::Bag, 28, "ActivityExFrame", {.closes = true}},
    {From::Bag, 34, "ChatFrame", {.closes = true, .name = true, .also = isInTown}},  // Megaphone
    {From::Bag, 40, "ShopFrame", {.tab = ShopSkins, .closes = true}},                // Paint Pots
    {From::Bag,
     41,  // Championship Ticket
     "HeroChampionshipFrame",
     {.closes = true, .name = true, .feature = FeatureChampionship, .also = isInTown}},
    {From::Bag, 42, "WishingWellFrame", {.closes = true}},                          // Wishing Penny
    {From::Bag, 45, "WorldBossActivityTrickFrame", {.feature = FeatureWorldBoss}},  // Trick Ticket
    {From::Bag, 46, "WorldBossActivityOneFrame", {.feature = FeatureWorldBoss}},    // Friends Ticket
    {From::Bag, 47, "WorldBossFrame::EnterLeader", {.feature = FeatureWorldBoss}},  // Grumble Ticket
    {From::Bag, 51, "HeroTalentRefreshFrame", {.building = CallingBell}},           // Talent Tea
    {From::Bag, 52, "DungenMainFrame"},                                             // Road Ticket
    {From::Bag, 53, "RewardTaskFrame::UseDoneStamp"},                               // Done Stamp
    {From::Bag, 54, "RewardTaskFrame::UseNewTaskSlip"},                             // New Task Slip
    // Hedge Ticket
    {From::Bag, 56, "DefensiveBattleFrame", {.goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Bag, 57, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},        // Duel Ticket
    {From::Bag, 58, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},    // Team Ticket
    {From::Bag, 64, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},  // Defence Ticket
    {From::Bag, 65, "HeroTalentRefreshFrame", {.tab = TalentUpgradeTab, .building = CallingBell}},
    {From::Bag, 66, "HeroTalentRefreshFrame", {.building = CallingBell}},  // Strong Talent Tea
    {From::Bag, 67, "Player::GoToBest3Racing"},                            // Best-of-Three Ticket
    {From::Bag, 69, "ConsortiaActivityFrame"},                             // Club Ticket
    {From::Bag, 72, "SoulArmsSkillFrame::ShowOwn"},                        // Fine Smithy Polish
    {From::Bag, 74, "SoulArmsSkillFrame::ShowOwn"},
    {From::Bag, 75, "MultiBattleFrame", {.closes = true}},  // Chest Ticket
    // League Eraser
    {From::Bag, 76, "LeagueFrame", {.closes = true, .building = ContestGreen, .feature = FeatureLeague}},
    {From::Bag, 78, "HeroFrame_Recruit", {.tab = LimitedTab, .closes = true}},
    {From::Bag, 79, "ComposeHeroPosyFrame", {.tab = 1}},  // the tab for runes
    {From::Bag, 80, "FestivalFrame", {.closes = true}},   // Fair Token
    {From::Bag, 83, "HeroPeakLevelFrame", {.also = peakIsNear}},
    {From::Bag, 84, "HeroPeakLevelFrame", {.also = peakIsNear}},
    {From::Bag, 85, "ShopFrame", {.id = 164}},
    {From::Bag, 86, "ShopFrame", {.id = 165}},

    // --- The guide to the game's features
    {From::Help, 31358, "HeroFrame"},                                                   // "Promote a hero"
    {From::Help, 31359, "HeroFrame", {.tab = HeroTabDevour, .building = CallingBell}},  // "Skill"
    {From::Help, Texts::Talent, "HeroTalentRefreshFrame"},
    {From::Help, 31361, "TrainingFrame"},  // "Better soldiers"
    {From::Help, 31362, "PropRoomFrame"},  // "Cook spells"
    {From::Help, 31363, "NobilityFrame"},  // "Rank"
    {From::Help,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Help, 31372, "ShopFrame"},                // "Shop"
    {From::Help, 31736, "HeroFrame::ShowHeroPosy"},  // "Verses"
    {From::Help, Texts::ThingsToDo, "RewardTaskFrame"},
    {From::Help, 31744, "Player::GoToPuzzle", {.closes = true}},       // "Sand Table"
    {From::Help, 31752, "Player::GoToBest3Racing", {.closes = true}},  // "Best of Three"
    {From::Help, 34580, "HeroHallowFrame", {.also = anyoneIsAwake}},   // "Relics"
    {From::Help, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::Help, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {From::Help, Texts::FogRoad, "DungenMainFrame"},
    {From::Help, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {From::Help, 40012, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},  // "Hero Battles"
    {From::Help, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::Help, Texts::GreatGrumble, "WorldBossFrame"},
    {From::Help, 113061, "PetFrame", {.building = EggLoft}},  // "Pets"

    // --- Signposts on the hill
    {From::Signpost,
     ChoiceDefence,
     "DefensiveBattleFrame",
     {.goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Signpost, ChoiceHeroBattle, "HeroBattleFrame", {.feature = FeatureHeroBattle}},
    {From::Signpost,
     ChoiceTeamDefence,
     "TeamDefendFrame",
     {.power = TeamDefend::NeededPower, .also = isFreeForTeams}},
    {From::Signpost,
     ChoiceTeamDungeon,
     "TeamDungeonFrame",
     {.feature = FeatureTeamDungeon, .also = isFreeForTeams}},
    {From::Signpost, ChoiceMoor, "Player_Uncharted::GoToUncharted"},
    {From::Signpost, ChoiceSandTable, "Player::GoToPuzzle"},

    // --- Tasks of the Notice Board. The shipped tables have none of those without a name here.
    {From::RewardTask, 101, "DungenMainFrame"},  // "Down the Fog Road"
    {From::RewardTask, 102, "DungenMainFrame"},
    {From::RewardTask, 103, "GameFrame::ShowAttack", {.closesFirst = true}},  // "Pay some visits"
    {From::RewardTask, 104, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::RewardTask, 105, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::RewardTask, 106, "HeroFrame", {.building = CallingBell}},
    {From::RewardTask, 107, "PropRoomFrame", {.building = SpellKitchen}},  // "Kitchen duty"
    {From::RewardTask,
     108,  // "Hedge duty"
     "DefensiveBattleFrame",
     {.name = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::RewardTask, 109, "ConsortiaBossFrame", {.building = ClubHouse, .guild = true}},
    {From::RewardTask, 112, "HeroBattleFrame", {.name = true}},
    {From::RewardTask, 113, "TeamDungeonFrame", {.closes = true, .name = true}},
    {From::RewardTask, 114, "DungenMainFrame", {.tab = DungeonsElite, .name = true}},
    {From::RewardTask, 115, "Player::GoToPuzzle", {.closes = true, .name = true}},
    {From::RewardTask, 116, "DungenMainFrame", {.tab = DungeonsHard, .name = true}},
    {From::RewardTask,
     117,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .name = true, .also = racesRun}},
    {From::RewardTask, 118, "HeroFrame_Recruit", {.building = CallingBell}},  // "New faces"
    {From::RewardTask, 119, "PetHatcheryFrame", {.name = true}},

    // --- Goals of the first week
    {From::SevenDays, GoalLamp, "SelfScene::ShowCityCenter"},
    {From::SevenDays, GoalRoadStars, "DungenMainFrame"},
    {From::SevenDays, GoalEggs, "PetHatcheryFrame", {.building = EggLoft, .name = true}},
    {From::SevenDays, GoalBoardTasks, "RewardTaskFrame"},
    {From::SevenDays, GoalHardRoadStars, "DungenMainFrame", {.tab = DungeonsElite, .name = true}},
    {From::SevenDays,
     GoalRaces,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .name = true, .feature = FeatureRacing, .also = racesRun}},
    {From::SevenDays, GoalRaids, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::SevenDays,
     GoalNights,
     "DefensiveBattleFrame",
     {.name = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::SevenDays, GoalLessons, "HeroFrame", {.tab = HeroTabDevour, .building = CallingBell}},
    {From::SevenDays, GoalHigherLamp, "SelfScene::ShowCityCenter"},
    {From::SevenDays, GoalTeamDungeons, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::SevenDays, GoalClub, "MyConsortiaFrame", {.building = ClubHouse}},
    {From::SevenDays, GoalTalents, "HeroTalentRefreshFrame"},
    {From::SevenDays, GoalHeroBattles, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {From::SevenDays, GoalLeagueBattles, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::SevenDays, GoalBestOfThree, "Player::GoToBest3Racing", {.closes = true}},
    {From::SevenDays, GoalChampionship, "HeroChampionshipFrame", {.feature = FeatureChampionship}},
    {From::SevenDays, GoalTitle, "NobilityFrame"},
    {From::SevenDays, GoalBossVisits, "WorldBossFrame", {.closes = true, .feature = FeatureWorldBoss}},
    {From::SevenDays, GoalStores, "SelfScene::ShowLowerStore"},
    {From::SevenDays, GoalCalledHeroes, "HeroFrame_Recruit", {.building = CallingBell}},
    {From::SevenDays, GoalHeroLevel, "HeroFrame", {.tab = HeroTabDevour, .building = CallingBell}},

    // --- The errands of the free lottery, by their number
    {From::FreeLottery, 1, "DungenMainFrame", {.closes = true}},
    {From::FreeLottery,
     2,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::FreeLottery, 3, "HeroBattleFrame", {.closes = true, .name = true, .feature = FeatureHeroBattle}},
    {From::FreeLottery, 4, "HeroFrame_Recruit", {.closes = true, .building = CallingBell}},
    {From::FreeLottery,
     5,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {From::FreeLottery, 6, "GameFrame::ShowAttack", {.closesFirst = true}},

    // --- Tasks of the day, by their id
    {From::Daily, 29, "Player::GoToPuzzle", {.closes = true}},
    {From::Daily, 176, "NobilityFrame"},
    {From::Daily, 179, "HelpFrame"},

    // --- Advice how to get stronger
    {From::Growth, 2025, "HeroPeakLevelFrame", {.closes = true, .also = peakIsNear}},  // "Peak"
    {From::Growth,
     10011,  // "Contests"
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {From::Growth, 31358, "HeroFrame", {.building = CallingBell}},               // "Promote a hero"
    {From::Growth, 31359, "HeroTalentRefreshFrame", {.building = CallingBell}},  // "Skill"
    {From::Growth, 31361, "TrainingFrame"},                                      // "Better soldiers"
    {From::Growth, 31362, "PropRoomFrame"},                                      // "Cook spells"
    {From::Growth, 31363, "NobilityFrame"},                                      // "Rank"
    {From::Growth,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .goesOn = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Growth, 31372, "ShopFrame"},                                                // "Shop"
    {From::Growth, 990901, "ShopFrame", {.id = SlingerTower}},                         // "Build towers"
    {From::Growth, 31736, "HeroFrame::ShowHeroPosy, his", {.building = CallingBell}},  // "Verses"
    {From::Growth, Texts::ThingsToDo, "RewardTaskFrame"},
    {From::Growth, 31744, "Player::GoToPuzzle", {.closes = true}},          // "Sand Table"
    {From::Growth, 31752, "Player::GoToBest3Racing", {.closes = true}},     // "Best of Three"
    {From::Growth, 31782, "HeroFrame"},                                     // "Awaken a hero"
    {From::Growth, 31784, "HeroFrame_Recruit", {.building = CallingBell}},  // "Ring the bell"
    {From::Growth, 31786, "SoulArmsHallFrame", {.building = Smithy}},       // "Find an heirloom"
    {From::Growth, 31788, "SoulArmsUpgradeFrame", {.building = Smithy}},    // "Sharpen heirlooms"
    {From::Growth, 31790, "SoulArmsPromotionFrame", {.building = Smithy}},  // "Better heirlooms"
    {From::Growth, 34580, "HallowResRecycleFrame"},                         // "Relics"
    {From::Growth, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::Growth, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {From::Growth, Texts::FogRoad, "DungenMainFrame"},
    {From::Growth, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {From::Growth, 40012, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},  // "Hero Battles"
    {From::Growth, Texts::Moor, "Player_Uncharted::GoToUncharted", {.closes = true}},
    {From::Growth, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::Growth, Texts::GreatGrumble, "WorldBossFrame", {.feature = FeatureWorldBoss}},
    {From::Growth, 113061, "PetFrame", {.building = EggLoft}},  // "Pets"
    {From::Growth, 113083, "PetFrame", {.building = EggLoft}},
    {From::Growth, 113079, "Pet_GashaponFrame", {.closes = true, .building = EggLoft}},  // "Draw eggs"
    {From::Growth, 113081, "PetFrame::ShowPetUpdate", {.building = EggLoft}},            // "Raise pets"
    {From::Growth,
     Texts::Champions,
     "HeroChampionshipFrame",
     {.building = ContestGreen, .feature = FeatureChampionship}},
    {From::Growth, 119018, "HeroManualFrame", {.tab = ManualSkins, .closes = true}},  // "The next level"
    // "Begin a fate"
    {From::Growth, 123079, "Player_HeroFate::GotoHeroFate", {.closes = true, .feature = FeatureHeroFate}},
    {From::Growth,
     123081,  // "Strengthen a fate"
     "Player_HeroFate::GotoHeroFateUpgrade",
     {.closes = true, .feature = FeatureHeroFate}},
    {From::Growth,
     125501,  // "Folk paths"
     "CampDungeonFrame",
     {.closes = true, .building = FolkMoot, .feature = FeatureCampDungeon}},
    {From::Growth,
     Texts::Guardians,
     "HeroCampFrame",
     {.closes = true, .building = FolkMoot, .feature = FeatureCampDungeon}},
};

const Shortcut* find(From start, int number) {
    for (const Shortcut& shortcut : shortcuts)
        if (shortcut.start == start && shortcut.number == number) return &shortcut;
    // The guide has the shortcuts of the advice, too.
    return start == From::Help ? find(From::Growth, number) : nullptr;
}

std::map<std::string, std::function<bool(const ScreenTarget&)>>& places() {
    static std::map<std::string, std::function<bool(const ScreenTarget&)>> all;
    return all;
}

bool isBuilt(const Shortcut& shortcut) {
    return !*shortcut.to || places().count(shortcut.to) || Screens::get(shortcut.to);
}

bool hasHouse(const Shortcut& shortcut) {
    return !shortcut.needs.building || GetMainPlayer()->IsBuilt(shortcut.needs.building);
}
bool hasGuild(const Shortcut& shortcut) {
    return !shortcut.needs.guild || GetMainPlayer()->GetConsortiaMySelf().guildId > 0;
}

// Whether the player meets all conditions. If not, a message mostly says what is missing.
bool admits(const Shortcut& shortcut) {
    Player* player = GetMainPlayer();
    if (!hasHouse(shortcut)) return say(whyNoHouse(shortcut.needs.building)), false;
    if (!hasGuild(shortcut)) return say(Texts::NeedsClub), false;
    if (shortcut.needs.name && !player->CheckName()) return false;
    if (shortcut.needs.goesOn && !shortcut.needs.goesOn()) return false;
    if (shortcut.needs.feature &&
        !Player_Power::Instance()->CheckFeatureOpen(GameFeatureType(shortcut.needs.feature)))
        return false;
    if (shortcut.needs.also && !shortcut.needs.also()) return false;
    return !shortcut.needs.power || player->CheckBattlePower(shortcut.needs.power);
}

}  // namespace

// If a task needs a building that the player lacks, opens the shop at this building.
static void leadToShop(const Shortcut& shortcut, BaseFrame* from) {
    constexpr From tasks[] = {From::RewardTask, From::SevenDays, From::FreeLottery, From::Daily};
    if (!std::ranges::count(tasks, shortcut.start) || hasHouse(shortcut) ||
        !mayBuild(shortcut.needs.building))
        return;
    if (from) from->Close(true);
    Screens::show("ShopFrame", {.id = shortcut.needs.building});
}

void Shortcuts::on(const std::string& place, std::function<bool(const ScreenTarget&)> go) {
    places()[place] = std::move(go);
}

bool Shortcuts::isOpen(From start, int number) {
    const Shortcut* shortcut = find(start, number);
    return shortcut && hasHouse(*shortcut) && hasGuild(*shortcut) &&
           (!shortcut->needs.feature ||
            Player_Power::Instance()->IsFeatureOpen(GameFeatureType(shortcut->needs.feature))) &&
           GetMainPlayer()->GetBattlePower() >= shortcut->needs.power;
}

bool Shortcuts::go(From start, int number, const ScreenTarget& wanted, BaseFrame* from) {
    const Shortcut* shortcut = find(start, number);
    if (!shortcut) return false;
    if (!admits(*shortcut)) return leadToShop(*shortcut, from), false;
    if (!isBuilt(*shortcut)) return Screens::reportMissing(shortcut->to), false;
    ScreenTarget target = wanted;
    if (shortcut->needs.tab) target.tab = shortcut->needs.tab;
    if (shortcut->needs.id) target.id = shortcut->needs.id;
    const auto leave = [&] {
        if (shortcut->needs.closes && from) from->Close(true);
    };
    if (shortcut->needs.closesFirst && from) from->Close(true);
    Stage::Instance()->LedToMenu();
    if (auto place = places().find(shortcut->to); place != places().end()) {
        if (!place->second(target)) return false;
        leave();
        return true;
    }
    leave();
    if (*shortcut->to) Screens::show(shortcut->to, target);
    return true;
}

std::vector<MissingRow> Shortcuts::missing() {
    std::set<std::string> names;
    for (const Shortcut& shortcut : shortcuts)
        if (!isBuilt(shortcut)) names.insert(shortcut.to);
    std::vector<MissingRow> result;
    for (const std::string& name : names) result.push_back({"Shortcuts", name});
    return result;
}
