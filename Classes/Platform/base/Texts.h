// The numbers of common texts. Other texts have their numbers where they are used. Comments behind texts with
// placeholders say what to fill in. Some texts are the same words in English, but not in other languages: take
// the one whose name fits.
#pragma once

#include <cstdint>

namespace Texts {

// --- Buttons

constexpr uint32_t Ok = 1;
constexpr uint32_t Cancel = 2;
constexpr uint32_t Enter = 59;
constexpr uint32_t Leave = 67;
constexpr uint32_t About = 51;
constexpr uint32_t Help = 1706;
constexpr uint32_t GotIt = 1707;
constexpr uint32_t Back = 34669;
constexpr uint32_t Previous = 34690;
constexpr uint32_t Next = 34691;
constexpr uint32_t More = 34688;
constexpr uint32_t GoThere = 34048;
constexpr uint32_t LetsGo = 40060;
constexpr uint32_t Take = 34049;
constexpr uint32_t TakeIt = 47008;
constexpr uint32_t TakeDouble = 125002;
constexpr uint32_t Collect = 54;
constexpr uint32_t CollectReward = 40068;
constexpr uint32_t RewardReady = 31704;
constexpr uint32_t Save = 34246;
constexpr uint32_t Clear = 56;
constexpr uint32_t ClearAll = 60308;
constexpr uint32_t StartAgain = 34440;
constexpr uint32_t Change = 34298;
constexpr uint32_t Replace = 34301;
constexpr uint32_t Choose = 117780;
constexpr uint32_t Use = 40602;
constexpr uint32_t Swap = 34056;
constexpr uint32_t Buy = 36108;
constexpr uint32_t Sell = 42027;
constexpr uint32_t Give = 36056;
constexpr uint32_t Open = 36155;
constexpr uint32_t Refresh = 34158;
constexpr uint32_t Upgrade = 52;
constexpr uint32_t Promote = 1805;
constexpr uint32_t WakeUp = 117718;
constexpr uint32_t Revive = 85001;
constexpr uint32_t Improve = 99;
constexpr uint32_t Learn = 40075;
constexpr uint32_t Recruit = 34670;
constexpr uint32_t Hatch = 113003;
constexpr uint32_t Finish = 63;
constexpr uint32_t Sweep = 34551;
constexpr uint32_t WholeRow = 62;
constexpr uint32_t Turn = 72;
constexpr uint32_t PostHero = 55;
constexpr uint32_t Crew = 34130;
constexpr uint32_t GoAndAttack = 16;
constexpr uint32_t Attack = 1207;
constexpr uint32_t Fight = 60315;
constexpr uint32_t FightNow = 21;
constexpr uint32_t EndFight = 1504;
constexpr uint32_t Lineup = 34288;
constexpr uint32_t ChooseHeroes = 34528;
constexpr uint32_t Visit = 1206;
constexpr uint32_t Talk = 34107;
constexpr uint32_t Befriend = 34108;
constexpr uint32_t Join = 36006;
constexpr uint32_t Invite = 36022;
constexpr uint32_t Support = 34083;

// --- Names of things

constexpr uint32_t Coins = 1643;
constexpr uint32_t Dew = 1642;
constexpr uint32_t RedInk = 34357;
constexpr uint32_t BlueInk = 34345;
constexpr uint32_t GameName = 34129;
constexpr uint32_t Heroes = 60123;
constexpr uint32_t Books = 34667;
constexpr uint32_t Verses = 41115;
constexpr uint32_t Heirlooms = 117701;
constexpr uint32_t Relics = 34562;
constexpr uint32_t Guardians = 125502;
constexpr uint32_t NewEggs = 113002;
constexpr uint32_t Item = 42063;
constexpr uint32_t Bag = 40061;
constexpr uint32_t Shop = 1607;
constexpr uint32_t Settings = 1701;
constexpr uint32_t Deeds = 34009;
constexpr uint32_t ThingsToDo = 31740;
constexpr uint32_t Practice = 34662;
constexpr uint32_t Talent = 31360;
constexpr uint32_t Fate = 123011;
constexpr uint32_t FateMap = 40023;
constexpr uint32_t Friends = 34290;
constexpr uint32_t Club = 34289;
constexpr uint32_t Clubs = 36000;
constexpr uint32_t ViceLeader = 36173;
constexpr uint32_t ClubLife = 34645;
constexpr uint32_t ClubGrumble = 36147;
constexpr uint32_t GreatGrumble = 110080;
constexpr uint32_t FogRoad = 34637;
constexpr uint32_t Moor = 40018;
constexpr uint32_t NightOnHedge = 31371;
constexpr uint32_t Races = 10011;
constexpr uint32_t League = 44201;
constexpr uint32_t Champions = 117024;
constexpr uint32_t TeamDungeon = 34593;
constexpr uint32_t TeamDefence = 34594;
constexpr uint32_t SandTable = 31744;
constexpr uint32_t BestOfThree = 31752;
constexpr uint32_t HeroBattles = 40012;

// --- Advice how to get stronger

constexpr uint32_t PromoteHero = 31358;
constexpr uint32_t HeroSkill = 31359;
constexpr uint32_t HeroVerses = 31736;
constexpr uint32_t AwakenHero = 31782;
constexpr uint32_t RingBell = 31784;
constexpr uint32_t FindHeirloom = 31786;
constexpr uint32_t BetterHeirlooms = 31790;
constexpr uint32_t DrawEggs = 113079;
constexpr uint32_t RaisePets = 113081;

// --- Labels of numbers

constexpr uint32_t NameAndLevel = 61;  // name, level
constexpr uint32_t ShortLevel = 74;    // level
constexpr uint32_t Level = 34071;
constexpr uint32_t Experience = 8;  // amount
constexpr uint32_t BattlePower = 36162;
constexpr uint32_t HitPoints = 1001;
constexpr uint32_t Damage = 1007;
constexpr uint32_t DamageDone = 125657;  // amount
constexpr uint32_t Tenacity = 34574;
constexpr uint32_t Force = 34573;
constexpr uint32_t Dodge = 34571;
constexpr uint32_t Parry = 34570;
constexpr uint32_t LuckyBlows = 34572;
constexpr uint32_t AttackPause = 34120;
constexpr uint32_t WalkingSpeed = 34034;
constexpr uint32_t Range = 20020;
constexpr uint32_t Values = 34686;
constexpr uint32_t AnHour = 1002;
constexpr uint32_t Holds = 1003;
constexpr uint32_t Takes = 1004;
constexpr uint32_t Rank = 1202;
constexpr uint32_t YouHave = 36109;
constexpr uint32_t YouCanCarry = 42061;  // number
constexpr uint32_t HowMany = 42072;
constexpr uint32_t AttacksLeft = 60313;
constexpr uint32_t NightsHeld = 34169;
constexpr uint32_t FightEndsIn = 1502;
constexpr uint32_t TimeLeft = 993760;    // time
constexpr uint32_t FreeIn = 42070;       // time
constexpr uint32_t Ago = 1513;           // time
constexpr uint32_t UpToLetters = 36023;  // number
constexpr uint32_t OnlyName = 1640;      // name

// --- States

constexpr uint32_t NoShield = 24;
constexpr uint32_t All = 42022;
constexpr uint32_t Normal = 34044;
constexpr uint32_t Free = 34556;
constexpr uint32_t Yours = 34793;
constexpr uint32_t Worn = 34797;
constexpr uint32_t InUse = 34441;
constexpr uint32_t Taken = 47009;
constexpr uint32_t Collected = 34218;
constexpr uint32_t Rested = 34018;
constexpr uint32_t TopLevel = 123089;
constexpr uint32_t NobodyYet = 34845;
constexpr uint32_t MoreToCome = 34544;
constexpr uint32_t NotOpenYet = 36160;
constexpr uint32_t NotJustYet = 110073;
constexpr uint32_t InBattle = 34307;

// --- Headings

constexpr uint32_t OneMoment = 68;
constexpr uint32_t Rules = 34598;
constexpr uint32_t HowItWorks = 34599;
constexpr uint32_t HowThisWorks = 113047;
constexpr uint32_t EggHelp = 113012;
constexpr uint32_t WhatYouWin = 60303;
constexpr uint32_t AllPrizes = 1913;
constexpr uint32_t Reward = 44040;
constexpr uint32_t Ranking = 1201;
constexpr uint32_t WhoComesAlong = 34529;
constexpr uint32_t WhoGoesAlong = 44214;
constexpr uint32_t SaySomething = 34725;
constexpr uint32_t TapOutside = 34788;
constexpr uint32_t ComesByMail = 121010;
constexpr uint32_t UntyingRibbons = 1831;
constexpr uint32_t SwapCollected = 34057;  // name of the keepsake

// --- Questions

constexpr uint32_t BuyWithSparks = 1641;  // how much, what

// --- Results

constexpr uint32_t Victory = 990601;
constexpr uint32_t NotThisTime = 992902;
constexpr uint32_t Beaten = 36165;
constexpr uint32_t TownHeld = 34104;
constexpr uint32_t TownLost = 34105;
constexpr uint32_t GetBetter = 34929;
constexpr uint32_t ClimbHigher = 34135;
constexpr uint32_t NobodyFought = 101003;
constexpr uint32_t Saved = 34251;
constexpr uint32_t LineupSaved = 34442;
constexpr uint32_t Done = 34331;
constexpr uint32_t NowYours = 34841;
constexpr uint32_t GoodSwap = 34565;
constexpr uint32_t ThankYou = 110077;

// --- Why something isn't possible

constexpr uint32_t NotNow = 44023;
constexpr uint32_t Over = 34975;
constexpr uint32_t ClosedNow = 121006;
constexpr uint32_t FogTooThick = 110081;
constexpr uint32_t GreenRests = 34856;  // time
constexpr uint32_t OftenEnough = 34310;
constexpr uint32_t NoMoreOfThis = 10305;
constexpr uint32_t ThisOneIsYours = 34223;
constexpr uint32_t PlaceHasPaid = 101005;
constexpr uint32_t NeedSparks = 44213;
constexpr uint32_t NotWithSparks = 1508;
constexpr uint32_t TooFewButtons = 1902;
constexpr uint32_t ClubTooPoor = 36123;
constexpr uint32_t ClubCantPay = 115089;
constexpr uint32_t CostsMore = 34330;
constexpr uint32_t NothingPaysForIt = 119008;
constexpr uint32_t NeedMore = 34356;  // what is missing
constexpr uint32_t RedIsMissing = 34456;
constexpr uint32_t NoneLeft = 34560;
constexpr uint32_t NoneInBag = 34548;
constexpr uint32_t StoresFull = 34239;
constexpr uint32_t NoStoreRoom = 34930;
constexpr uint32_t BagTooFull = 34616;
constexpr uint32_t BagFull = 42058;        // the same text as `BagTooFull`
constexpr uint32_t CantCarryMore = 42064;  // name
constexpr uint32_t NoRoomForBetter = 44376;
constexpr uint32_t LettersFull = 121007;
constexpr uint32_t ParcelsPileUp = 47006;
constexpr uint32_t NoEggPlace = 34748;
constexpr uint32_t NoHeroPlace = 91003;
constexpr uint32_t NoRoomLeft = 34397;
constexpr uint32_t StaminaFull = 34354;
constexpr uint32_t NoFighters = 1509;
constexpr uint32_t NoLineup = 34343;
constexpr uint32_t TeamNotReady = 34309;
constexpr uint32_t LineupEmpty = 60310;
constexpr uint32_t LineupFull = 60311;
constexpr uint32_t LineupInUse = 34622;
constexpr uint32_t PlanRefused = 34283;
constexpr uint32_t RoomGone = 34308;
constexpr uint32_t RoomFull = 34311;
constexpr uint32_t NoReplay = 34132;
constexpr uint32_t CantLearnMore = 40078;
constexpr uint32_t FateHelps = 123072;
constexpr uint32_t NeedsPower = 34549;     // battle power
constexpr uint32_t NeedsBuilding = 60501;  // name, level
constexpr uint32_t NeedsBell = 34219;
constexpr uint32_t NeedsSmithy = 117770;
constexpr uint32_t NeedsMoot = 125643;
constexpr uint32_t NeedsClub = 40601;

}  // namespace Texts
