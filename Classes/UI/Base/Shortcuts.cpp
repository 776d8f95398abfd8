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
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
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

// The entries of the guide and of the advice are numbered by the texts that name them. Texts.h has those
// that are used elsewhere, too.
enum : uint32_t {
    TextPeak = 2025,
    TextNoHeroNearPeak = 2029,
    TextBetterSoldiers = 31361,
    TextCookSpells = 31362,
    TextRank = 31363,
    TextShop = 31372,
    TextSharpenHeirlooms = 31788,
    TextNobodyIsAwake = 34575,
    TextRelics = 34580,
    TextPets = 113061,
    TextNextLevel = 119018,
    TextBeginFate = 123079,
    TextStrengthenFate = 123081,
    TextFolkPaths = 125501,
    TextBuildTowers = 990901,
};

// What an item is for: `T_ItemInfo::ItemType`. More of them are in ItemKinds.h.
enum {
    MegaphoneKind = 34,
    PaintPotKind = 40,
    ChampionshipTicketKind = 41,
    WishingPennyKind = 42,
    TrickTicketKind = 45,
    FriendsTicketKind = 46,
    GrumbleTicketKind = 47,
    TalentTeaKind = 51,
    RoadTicketKind = 52,
    DoneStampKind = 53,
    NewTaskSlipKind = 54,
    HedgeTicketKind = 56,
    DuelTicketKind = 57,
    TeamTicketKind = 58,
    DefenceTicketKind = 64,
    StrongTalentTeaKind = 66,
    Best3TicketKind = 67,
    ClubTicketKind = 69,
    FinePolishKind = 72,
    ChestTicketKind = 75,
    LeagueEraserKind = 76,
    CallingCardKind = 78,
};

// What a task of the Notice Board asks for.
enum {
    TaskFogRoad = 101,
    TaskVisits = 103,
    TaskKitchen = 107,
    TaskHedge = 108,
    TaskNewFaces = 118,
};

// Conditions of shortcuts, for `Terms::runsNow` and `Terms::also`. Most show a message if they aren't met.
bool monstersCome() {
    if (!g_bMonsterAtk) say(g_strMonsterTime);
    return g_bMonsterAtk;
}
bool peakIsNear() {
    const bool can = GetMainPlayer()->IsHeroCanPeakLevel();
    if (!can) say(TextNoHeroNearPeak);
    return can;
}
bool anyoneIsAwake() {
    const bool awake = GetMainPlayer()->IsHeroAwake();
    if (!awake) say(TextNobodyIsAwake);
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
    // --- How it leads there
    int tab = 0;          // if set, replaces the caller's tab
    int id = 0;           // if set, replaces the caller's `id`
    bool closes = false;  // closes the screen with the tapped button, once all conditions are met
    // Closes the screen with the tapped button before the destination opens, since the town's menus fold when
    // a window closes.
    bool closesFirst = false;

    // --- What it requires
    uint16_t building = 0;         // the player must have built it; one of `Houses`
    bool guild = false;            // the player must be in a guild
    bool name = false;             // the player must have a name
    bool (*runsNow)() = nullptr;   // whether the mode can be played at this time
    GameFeatureType feature = {};  // the feature must be unlocked
    uint32_t power = 0;            // the battle power that the player must have
    bool (*also)() = nullptr;      // another condition, which may tell the player what is missing
};

struct Shortcut {
    From start;
    int number;      // its meaning depends on `start`, see `From`
    const char* to;  // a screen, or a name that a feature has given to `Shortcuts::on`
    Terms terms = {};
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

    // --- Items in the bag. The shipped tables have none of the kinds without a name here.
    {From::Bag, LevelBookKind, "HeroSelectFrame"},
    {From::Bag, SkillBookKind, "HeroSelectFrame", {.tab = HandleSkill}},
    {From::Bag, FirstSkinKind, "HeroManualFrame::ShowHeroSkin", {.closes = true}},
    {From::Bag, FirstSkinKind + 1, "HeroManualFrame::ShowHeroSkin", {.closes = true}},
    {From::Bag, LastSkinKind, "BuildUpgradeFrame::ShowByBuildSkinInfo", {.closes = true}},
    {From::Bag, UnchartedStaminaKind, "Player_Uncharted::GoToUncharted", {.closes = true}},
    {From::Bag, QuietKind, "ActivityExFrame", {.closes = true}},
    {From::Bag, MegaphoneKind, "ChatFrame", {.closes = true, .name = true, .also = isInTown}},
    {From::Bag, PaintPotKind, "ShopFrame", {.tab = ShopSkins, .closes = true}},
    {From::Bag,
     ChampionshipTicketKind,
     "HeroChampionshipFrame",
     {.closes = true, .name = true, .feature = FeatureChampionship, .also = isInTown}},
    {From::Bag, WishingPennyKind, "WishingWellFrame", {.closes = true}},
    {From::Bag, TrickTicketKind, "WorldBossActivityTrickFrame", {.feature = FeatureWorldBoss}},
    {From::Bag, FriendsTicketKind, "WorldBossActivityOneFrame", {.feature = FeatureWorldBoss}},
    {From::Bag, GrumbleTicketKind, "WorldBossFrame::EnterLeader", {.feature = FeatureWorldBoss}},
    {From::Bag, TalentTeaKind, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {From::Bag, RoadTicketKind, "DungenMainFrame"},
    {From::Bag, DoneStampKind, "RewardTaskFrame::UseDoneStamp"},
    {From::Bag, NewTaskSlipKind, "RewardTaskFrame::UseNewTaskSlip"},
    {From::Bag,
     HedgeTicketKind,
     "DefensiveBattleFrame",
     {.runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Bag, DuelTicketKind, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {From::Bag, TeamTicketKind, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::Bag, DefenceTicketKind, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {From::Bag, 65, "HeroTalentRefreshFrame", {.tab = TalentUpgradeTab, .building = CallingBell}},
    {From::Bag, StrongTalentTeaKind, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {From::Bag, Best3TicketKind, "Player::GoToBest3Racing"},
    {From::Bag, ClubTicketKind, "ConsortiaActivityFrame"},
    {From::Bag, FinePolishKind, "SoulArmsSkillFrame::ShowOwn"},
    {From::Bag, 74, "SoulArmsSkillFrame::ShowOwn"},
    {From::Bag, ChestTicketKind, "MultiBattleFrame", {.closes = true}},
    {From::Bag,
     LeagueEraserKind,
     "LeagueFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureLeague}},
    {From::Bag, CallingCardKind, "HeroFrame_Recruit", {.tab = LimitedTab, .closes = true}},
    {From::Bag, 79, "ComposeHeroPosyFrame", {.tab = 1}},  // the tab for runes
    {From::Bag, FestivalKind, "FestivalFrame", {.closes = true}},
    {From::Bag, 83, "HeroPeakLevelFrame", {.also = peakIsNear}},
    {From::Bag, 84, "HeroPeakLevelFrame", {.also = peakIsNear}},
    // These lead to two decorations, which the shipped tables lack, too.
    {From::Bag, 85, "ShopFrame", {.id = 164}},
    {From::Bag, 86, "ShopFrame", {.id = 165}},

    // --- The guide to the game's features
    {From::Help, Texts::PromoteHero, "HeroFrame"},
    {From::Help, Texts::HeroSkill, "HeroFrame", {.tab = HeroTabDevour, .building = CallingBell}},
    {From::Help, Texts::Talent, "HeroTalentRefreshFrame"},
    {From::Help, TextBetterSoldiers, "TrainingFrame"},
    {From::Help, TextCookSpells, "PropRoomFrame"},
    {From::Help, TextRank, "NobilityFrame"},
    {From::Help,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Help, TextShop, "ShopFrame"},
    {From::Help, Texts::HeroVerses, "HeroFrame::ShowHeroPosy"},
    {From::Help, Texts::ThingsToDo, "RewardTaskFrame"},
    {From::Help, Texts::SandTable, "Player::GoToPuzzle", {.closes = true}},
    {From::Help, Texts::BestOfThree, "Player::GoToBest3Racing", {.closes = true}},
    {From::Help, TextRelics, "HeroHallowFrame", {.also = anyoneIsAwake}},
    {From::Help, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::Help, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {From::Help, Texts::FogRoad, "DungenMainFrame"},
    {From::Help, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {From::Help, Texts::HeroBattles, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {From::Help, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::Help, Texts::GreatGrumble, "WorldBossFrame"},
    {From::Help, TextPets, "PetFrame", {.building = EggLoft}},

    // --- Signposts on the hill
    {From::Signpost,
     ChoiceDefence,
     "DefensiveBattleFrame",
     {.runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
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

    // --- Tasks of the Notice Board. The shipped tables have none of the kinds without a name here.
    {From::RewardTask, TaskFogRoad, "DungenMainFrame"},
    {From::RewardTask, 102, "DungenMainFrame"},
    {From::RewardTask, TaskVisits, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::RewardTask, 104, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::RewardTask, 105, "GameFrame::ShowAttack", {.closesFirst = true}},
    {From::RewardTask, 106, "HeroFrame", {.building = CallingBell}},
    {From::RewardTask, TaskKitchen, "PropRoomFrame", {.building = SpellKitchen}},
    {From::RewardTask,
     TaskHedge,
     "DefensiveBattleFrame",
     {.name = true, .runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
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
    {From::RewardTask, TaskNewFaces, "HeroFrame_Recruit", {.building = CallingBell}},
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
     {.name = true, .runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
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

    // --- The errands of the free lottery
    {From::FreeLottery, ErrandFogRoad, "DungenMainFrame", {.closes = true}},
    {From::FreeLottery,
     ErrandNights,
     "DefensiveBattleFrame",
     {.closes = true, .runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::FreeLottery,
     ErrandHeroBattles,
     "HeroBattleFrame",
     {.closes = true, .name = true, .feature = FeatureHeroBattle}},
    {From::FreeLottery, ErrandNewHeroes, "HeroFrame_Recruit", {.closes = true, .building = CallingBell}},
    {From::FreeLottery,
     ErrandContests,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {From::FreeLottery, ErrandRaids, "GameFrame::ShowAttack", {.closesFirst = true}},

    // --- Tasks of the day
    {From::Daily, TaskToVisitSandTable, "Player::GoToPuzzle", {.closes = true}},
    {From::Daily, TaskToSeeRanks, "NobilityFrame"},
    {From::Daily, TaskToOpenHelp, "HelpFrame"},

    // --- Advice how to get stronger
    {From::Growth, TextPeak, "HeroPeakLevelFrame", {.closes = true, .also = peakIsNear}},
    {From::Growth,
     Texts::Races,
     "RacingFrame",
     {.closes = true, .building = ContestGreen, .feature = FeatureRacing, .also = racesRun}},
    {From::Growth, Texts::PromoteHero, "HeroFrame", {.building = CallingBell}},
    {From::Growth, Texts::HeroSkill, "HeroTalentRefreshFrame", {.building = CallingBell}},
    {From::Growth, TextBetterSoldiers, "TrainingFrame"},
    {From::Growth, TextCookSpells, "PropRoomFrame"},
    {From::Growth, TextRank, "NobilityFrame"},
    {From::Growth,
     Texts::NightOnHedge,
     "DefensiveBattleFrame",
     {.closes = true, .runsNow = monstersCome, .feature = FeatureDefensiveBattle}},
    {From::Growth, TextShop, "ShopFrame"},
    {From::Growth, TextBuildTowers, "ShopFrame", {.id = SlingerTower}},
    {From::Growth, Texts::HeroVerses, "HeroFrame::ShowHeroPosy, his", {.building = CallingBell}},
    {From::Growth, Texts::ThingsToDo, "RewardTaskFrame"},
    {From::Growth, Texts::SandTable, "Player::GoToPuzzle", {.closes = true}},
    {From::Growth, Texts::BestOfThree, "Player::GoToBest3Racing", {.closes = true}},
    {From::Growth, Texts::AwakenHero, "HeroFrame"},
    {From::Growth, Texts::RingBell, "HeroFrame_Recruit", {.building = CallingBell}},
    {From::Growth, Texts::FindHeirloom, "SoulArmsHallFrame", {.building = Smithy}},
    {From::Growth, TextSharpenHeirlooms, "SoulArmsUpgradeFrame", {.building = Smithy}},
    {From::Growth, Texts::BetterHeirlooms, "SoulArmsPromotionFrame", {.building = Smithy}},
    {From::Growth, TextRelics, "HallowResRecycleFrame"},
    {From::Growth, Texts::TeamDungeon, "TeamDungeonFrame", {.closes = true, .feature = FeatureTeamDungeon}},
    {From::Growth, Texts::TeamDefence, "TeamDefendFrame", {.closes = true, .power = TeamDefend::NeededPower}},
    {From::Growth, Texts::FogRoad, "DungenMainFrame"},
    {From::Growth, Texts::ClubLife, "ConsortiaActivityFrame", {.building = ClubHouse, .guild = true}},
    {From::Growth, Texts::HeroBattles, "HeroBattleFrame", {.name = true, .feature = FeatureHeroBattle}},
    {From::Growth, Texts::Moor, "Player_Uncharted::GoToUncharted", {.closes = true}},
    {From::Growth, Texts::League, "LeagueFrame", {.building = ContestGreen, .feature = FeatureLeague}},
    {From::Growth, Texts::GreatGrumble, "WorldBossFrame", {.feature = FeatureWorldBoss}},
    {From::Growth, TextPets, "PetFrame", {.building = EggLoft}},
    {From::Growth, 113083, "PetFrame", {.building = EggLoft}},  // the shipped tables have no such entry
    {From::Growth, Texts::DrawEggs, "Pet_GashaponFrame", {.closes = true, .building = EggLoft}},
    {From::Growth, Texts::RaisePets, "PetFrame::ShowPetUpdate", {.building = EggLoft}},
    {From::Growth,
     Texts::Champions,
     "HeroChampionshipFrame",
     {.building = ContestGreen, .feature = FeatureChampionship}},
    {From::Growth, TextNextLevel, "HeroManualFrame", {.tab = ManualSkins, .closes = true}},
    {From::Growth,
     TextBeginFate,
     "Player_HeroFate::GotoHeroFate",
     {.closes = true, .feature = FeatureHeroFate}},
    {From::Growth,
     TextStrengthenFate,
     "Player_HeroFate::GotoHeroFateUpgrade",
     {.closes = true, .feature = FeatureHeroFate}},
    {From::Growth,
     TextFolkPaths,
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

// Destinations that need a function, since they do more than open a screen.
std::map<std::string, std::function<bool(const ScreenTarget&)>>& places() {
    static std::map<std::string, std::function<bool(const ScreenTarget&)>> all;
    return all;
}

// Whether the destination exists.
bool exists(const Shortcut& shortcut) { return places().contains(shortcut.to) || Screens::get(shortcut.to); }

bool hasHouse(const Terms& terms) { return !terms.building || GetMainPlayer()->IsBuilt(terms.building); }
bool hasGuild(const Terms& terms) {
    return !terms.guild || GetMainPlayer()->GetConsortiaMySelf().guildId > 0;
}

// Whether the player meets all conditions. If not, a message mostly says what is missing.
bool admits(const Terms& terms) {
    Player* player = GetMainPlayer();
    if (!hasHouse(terms)) {
        say(whyNoHouse(terms.building));
        return false;
    }
    if (!hasGuild(terms)) {
        say(Texts::NeedsClub);
        return false;
    }
    if (terms.name && !player->CheckName()) return false;
    if (terms.runsNow && !terms.runsNow()) return false;
    if (terms.feature && !Player_Power::Instance()->CheckFeatureOpen(terms.feature)) return false;
    if (terms.also && !terms.also()) return false;
    return !terms.power || player->CheckBattlePower(terms.power);
}

// If a task needs a building that the player lacks, opens the shop at this building.
void leadToShop(const Shortcut& shortcut, BaseFrame* from) {
    constexpr From tasks[] = {From::RewardTask, From::SevenDays, From::FreeLottery, From::Daily};
    const uint16_t house = shortcut.terms.building;
    if (!std::ranges::count(tasks, shortcut.start) || hasHouse(shortcut.terms) || !mayBuild(house)) return;
    if (from) from->Close(true);
    Screens::show("ShopFrame", {.id = house});
}

}  // namespace

void Shortcuts::on(const std::string& place, std::function<bool(const ScreenTarget&)> go) {
    places()[place] = std::move(go);
}

bool Shortcuts::isOpen(From start, int number) {
    const Shortcut* shortcut = find(start, number);
    if (!shortcut) return false;
    const Terms& terms = shortcut->terms;
    return hasHouse(terms) && hasGuild(terms) &&
           (!terms.feature || Player_Power::Instance()->IsFeatureOpen(terms.feature)) &&
           GetMainPlayer()->GetBattlePower() >= terms.power;
}

bool Shortcuts::go(From start, int number, const ScreenTarget& wanted, BaseFrame* from) {
    const Shortcut* shortcut = find(start, number);
    if (!shortcut) return false;
    const Terms& terms = shortcut->terms;
    if (!admits(terms)) {
        leadToShop(*shortcut, from);
        return false;
    }
    if (!exists(*shortcut)) {
        Screens::reportMissing(shortcut->to);
        return false;
    }
    ScreenTarget target = wanted;
    if (terms.tab) target.tab = terms.tab;
    if (terms.id) target.id = terms.id;
    if (terms.closesFirst && from) from->Close(true);
    Stage::Instance()->LedToMenu();
    const auto place = places().find(shortcut->to);
    const bool isScreen = place == places().end();
    if (!isScreen && !place->second(target)) return false;
    if (terms.closes && from) from->Close(true);
    if (isScreen) Screens::show(shortcut->to, target);
    return true;
}

std::vector<MissingRow> Shortcuts::missing() {
    std::set<std::string> names;
    for (const Shortcut& shortcut : shortcuts)
        if (!exists(shortcut)) names.insert(shortcut.to);
    std::vector<MissingRow> result;
    for (const std::string& name : names) result.push_back({"Shortcuts", name});
    return result;
}
