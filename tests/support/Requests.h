// The numbers of the requests that the game sends. They are written here once more, since game and sample
// server share their records, and so their mistakes. Classes/Net/NetCenter has the records.
#pragma once

#include <cstdint>

namespace Requests {
enum : uint16_t {
    // Login
    LogIn = 502,
    LogInToGame = 503,
    Resume = 551,

    // The player, chat, and raids on towns
    CreatePlayer = 1000,
    KeepAlive = 1003,
    TellLanguage = 1005,
    AskForRanks = 1010,
    ReadChat = 1013,
    VisitTown = 1015,
    LoadTown = 1016,
    RaidTown = 1017,
    FinishBattle = 1019,
    SaveGuides = 1021,
    TakeVipReward = 1035,
    OpenNobilityBox = 1037,
    FindLeagueRival = 1045,
    SendVoice = 1048,
    SpeakInRoom = 1052,
    TellOfBackup = 1056,
    RenamePlayer = 1060,
    BuyNobilityBasket = 1065,

    // Mail, chat and other players
    OpenLetters = 1102,
    DeleteReport = 1104,
    ReadReport = 1105,
    TakeParcel = 1107,
    SendFeedback = 1115,
    FindPlayer = 1119,
    Talk = 1121,
    TakeAllParcels = 1132,
    AcceptNotice = 1139,

    // Friends
    AskForFriendStatus = 1208,
    AskForFriendInfo = 1215,
    ChangeFriendship = 1221,
    AnswerApplicant = 1223,
    AskForFriends = 1225,
    AskForContacts = 1227,
    BlockPlayer = 1229,
    AskForDial = 1234,
    SendHeart = 1236,
    TurnDial = 1238,

    // Buildings, and the pedlars
    BuildHouse = 1300,
    CancelBuilding = 1305,
    HurryBuilding = 1311,
    MoveHouse = 1313,
    Gather = 1319,
    EvolveHouse = 1321,
    FillStore = 1323,
    Demolish = 1325,
    BuyBuilder = 1328,
    BuyShield = 1331,
    UpgradeHedges = 1333,
    ArrangeTown = 1338,
    PlacePedlar = 1344,
    ReceivePedlar = 1346,
    AskForPedlars = 1349,

    // Soldiers
    TrainSoldiers = 1403,
    SendRecruitHome = 1405,
    AskForRecruits = 1408,
    UpgradeSoldier = 1411,
    HurryTraining = 1414,
    HurrySoldierUpgrade = 1415,
    SendSoldierAway = 1416,

    // Heroes
    RecruitHero = 1502,
    SeatHero = 1504,
    TeachHero = 1506,
    PromoteHero = 1508,
    ReviveHero = 1518,
    DrawTalent = 1520,
    SetHeroLineup = 1526,
    RaiseRune = 1533,
    MeltRunes = 1536,
    AwakenHero = 1544,
    AskForKeepsake = 1554,
    LearnSecondTalent = 1557,

    // Spells
    CookSpell = 1605,
    SellSpell = 1608,

    // Daily rewards, fairs and missed resources
    AskForSignIn = 1650,
    SignToday = 1653,
    TakeSignInExtra = 1655,
    AskForFestivals = 1660,
    RecoverResources = 1672,

    // Races
    InviteToRace = 1718,
    AcceptRace = 1720,
    FinishFriendRace = 1727,
    AskForRaces = 1750,
    SetRaceLineup = 1754,
    StartRace = 1762,
    FinishRace = 1764,

    // Dungeons, the camp, and nights of defence
    EnterDungeon = 1800,
    BuyDungeonTry = 1807,
    SweepDungeon = 1812,
    ClimbCamp = 1816,
    TakeCampGifts = 1823,
    AskForCampSteps = 1826,
    SendAttackers = 1830,
    OpenBox = 1835,
    FightInvader = 1842,
    AskForInvaders = 1846,
    TakeInvaderReward = 1849,
    BeginNight = 1852,
    SweepNight = 1856,
    AskForCampBoss = 1863,
    TakeCampBossReward = 1865,
    PayForCampBoss = 1867,
    FaceCampBoss = 1870,

    // Tasks and gifts
    TakeTaskReward = 1902,
    TakeCashReward = 1905,
    PayForChore = 1908,
    FinishChore = 1911,
    CollectTask = 1917,
    TakeOnlineReward = 1918,
    PayForNewBoard = 1921,
    DonateResources = 1923,
    DonateSoldiers = 1924,
    PinUpNewTasks = 1926,
    AskForBoard = 1927,
    BuyGift = 1934,
    TakeFreeGift = 1936,
    AskForGifts = 1938,
    TakeWeekReward = 1947,
    AskForLimitedPacks = 1950,
    BuyLimitedPack = 1952,

    // The course of a battle
    ReportLosses = 2000,
    SendHero = 2007,
    ReportLoot = 2008,
    StartBattle = 2009,
    SendSoldier = 2010,

    // The Sand Table
    GatherSharedField = 2103,
    TakeField = 2107,
    BuyStamina = 2114,
    GoBackToStart = 2115,
    GatherInk = 2119,
    FightGuards = 2120,
    SnatchGuards = 2123,
    MoveOnTable = 2127,
    UpgradeField = 2129,
    AskForFieldOwner = 2134,
    TriggerSurprise = 2136,
    ReportTableBoss = 2145,
    UpgradeSharedField = 2154,

    // Heroes' skins
    RaiseHeroSkin = 2164,

    // Guilds and their bosses
    FoundClub = 2204,
    AskForOwnClub = 2206,
    AskForMembers = 2208,
    EditClub = 2210,
    GiveToClub = 2212,
    LeaveClub = 2214,
    GiveClubJob = 2219,
    GiveClubAway = 2221,
    JoinClub = 2228,
    InviteToClub = 2254,
    AskForVote = 2275,
    VoteForLeader = 2277,
    WakeClubBoss = 2282,
    FightClubBoss = 2286,
    PayForClubBoss = 2296,
    AnswerClub = 2300,
    AskForClubBoss = 2302,
    HitClubBoss = 2304,
    PlanClubBoss = 2305,
    RenameClub = 2307,
    SignAtClub = 2309,
    AskForSalary = 2351,
    TakeSalary = 2353,
    AdvertiseClub = 2370,

    // The flame of the guilds
    AskForFlame = 2400,
    AskForFlameClubs = 2402,
    AskForThieves = 2408,
    StopThief = 2412,
    ReportThief = 2414,
    TakeFlameReward = 2415,
    AskForFlameHelpers = 2419,

    // The bag
    UseItem = 2504,
    SellItem = 2505,
    DrawItems = 2508,
    BuyItem = 2514,
    BuyBagCells = 2518,

    // Team dungeons
    QueueForDungeon = 2600,
    LeaveDungeonQueue = 2602,
    LeaveDungeonRoom = 2610,
    OpenDungeonRoom = 2612,
    AcceptDungeonInvitation = 2617,
    SendOutOfDungeonRoom = 2619,
    StormDungeon = 2636,
    ClaimTeamPrize = 2642,

    // Team defence
    MoveInDefenceRoom = 2707,
    LeaveDefenceRoom = 2711,
    OpenDefenceRoom = 2713,
    AcceptDefenceInvitation = 2718,

    // Best of three
    AskForBest3Time = 2801,
    AskForBest3 = 2803,
    SetBest3Lineups = 2807,
    AskForRivalLineups = 2809,
    OfferOtherRivals = 2811,
    TakeBest3Reward = 2823,
    FightBest3Rival = 2826,

    // Relics
    AskForRelics = 2900,
    LendRelic = 2902,
    RecycleRelics = 2910,

    // Battles between guilds
    AskForClubBattle = 3100,
    AskForBattleScore = 3102,
    AskForClubRanks = 3104,
    AskForClubFighters = 3106,
    AttackClub = 3108,
    TakeClubBattleReward = 3112,
    AskForFinalScore = 3115,
    AskForFinalRanks = 3117,
    AskForClubReports = 3119,

    // Territory war
    AskForWatchedFight = 3123,
    Watch = 3124,
    AskForTerritory = 3200,
    EnrolForWar = 3202,
    SetLineup = 3208,
    March = 3210,
    AskForFortLineup = 3212,
    RallyAtFort = 3214,
    TakeTerritoryReward = 3222,
    RepeatFortLineup = 3237,

    // The world boss
    AskForWorldBoss = 3300,
    BeginTricks = 3304,
    AskForTrick = 3306,
    FinishTrick = 3308,
    SendBossTown = 3312,
    SeatBossHeroes = 3313,
    FightBossLegion = 3314,
    HitBossLegion = 3316,

    // Heroes' skins
    BuyHeroSkin = 3352,

    // Pets
    DrawEgg = 3402,
    OpenEgg = 3407,
    TeachPet = 3410,
    AskForNests = 3413,
    LayEgg = 3414,
    AskForWarmth = 3418,
    WarmAllEggs = 3420,
    AskWhomToWarm = 3424,

    // The hill of a guild
    AskForHill = 3501,
    MoveClubHouse = 3502,
    RaiseClubBuff = 3508,
    LendBuff = 3512,
    AskForClubChests = 3516,
    AskForClubGifts = 3517,
    TakeFromChestHouse = 3520,
    AskForTakers = 3522,
    HurryClubHouse = 3533,
    CheckClubHouse = 3534,
    MoveClubHouses = 3535,
    PromoteGuide = 3542,
    HoldNight = 3551,
    TakeNightReward = 3557,
    SeatGuide = 3560,

    // The wishing well
    AskForWell = 3600,
    OpenWellBox = 3604,

    // Fates
    AskForFates = 3620,
    RaiseFate = 3623,
    OpenFateChest = 3626,

    // Championship
    FindChampionshipRival = 3652,
    BuyChampionshipTries = 3654,
    TakeChampionshipReward = 3656,

    // Skins of the town
    SwitchPaint = 3705,

    // Heirlooms
    AskForHeirlooms = 3750,
    WakeHeirloom = 3753,
    EquipHeirloom = 3755,
    RaiseHeirloom = 3757,
    PromoteHeirloom = 3759,
    PolishHeirloom = 3761,
    DrawHeirloomSkill = 3763,

    // The Unmapped Moor
    SetMoorLineup = 3805,
    AskForMonsters = 3807,
    ForceMonsters = 3811,
    TakeMoorReward = 3815,

    // The slot machine
    AskForReels = 3850,
    BuyReelTokens = 3852,
    PullLever = 3854,
    OpenReelBox = 3856,

    // Battles for two
    JoinCoop = 4100,
    LeaveCoop = 4104,
    GetReadyForCoop = 4106,
    TurnCoopCard = 4119,
    StartCoop = 4125,
    PlaceInCoop = 4126,
    OpenCoopRoom = 4141,
    ChangeCoopTeam = 4143,
    RemindTeammate = 4145,
    RepeatCoop = 4147,

    // Guardians
    WakeGuardians = 4202,
    UpgradeGuardian = 4204,

    // Battles in most modes
    ChooseHeroes = 4207,
    SendMoves = 4603,

    // Fairs and their games
    AskForWelcomeGift = 6004,
    ChooseActivity = 6053,
    SpinTurntable = 6059,
    TakeNoticeReward = 6066,
    TakeErrandReward = 6071,
    SignSquare = 6073,
    TakeBingoPrize = 6075,
    SmashEgg = 6080,
    BreakBank = 6084,
    OpenTreasure = 6092,
    DrawHero = 6096,
    VisitStall = 6100,
    BuyAtStall = 6102,
    TurnCard = 6115,
    TakeCard = 6117,
};
}
