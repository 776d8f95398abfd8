// Requests that LostAnswersTest.cpp doesn't find by tapping the buttons of a screen. Most of them need only
// the town, and a prepared account: a hero has died, for example, or a reward waits.
#include <algorithm>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetCenter/WishingWellMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"
#include "engine/base/Time.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
#include "server/EggLoft.h"
#include "server/Fair.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/GuildOffice.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Pets.h"
#include "server/Purse.h"
#include "server/TerritoryWar.h"
#include "tests/fuzz/LostWays.h"
#include "tests/support/Defeat.h"
#include "tests/support/Requests.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

namespace {

using sample::Account;

constexpr double Hour = sample::ms(sample::Hour), Day = sample::ms(sample::Day);
constexpr int Week = 7;                        // days
constexpr int Second = battle::FramesASecond;  // frames in a second
constexpr int ShortBattle = 8;                 // seconds

// Handles the request as if the player's game had sent it.
template <class Record>
void ask(Account& me, const Record& m) {
    sample::answerRequest(me, Message(m));
}

// --- What the player has or lacks. The column `prepare` of the table below names most of these functions.

void spendCoinsAndDew(Account& me) {
    for (sample::Money kind : {sample::Coins, sample::Dew}) pay(me, kind, me.get<sample::Purse>()[kind]);
}
void dismissSoldiers(Account& me) { me.get<sample::Barracks>().soldiers.clear(); }
void killHeroes(Account& me) {
    for (const sample::Hero& hero : me.get<sample::Heroes>().crew) startRecovery(me, hero);
    sample::sendTown(me, me);
}
// Leaves the player without tries at dungeons, and without the items that grant more.
void useUpDungeonTries(Account& me) {
    const auto bag = me.get<sample::Bag>().counts;  // a copy, since `take` changes the bag
    for (auto [item, count] : bag) take(me, item, count);
    me.send(MSG_RESP_ADDECTYPENUM{.attempts = 0, .refreshTime = sample::Hour});
}
// The player has won the nights up to 7. A sweep needs a whole level, which ends with night 10.
void winThreeNights(Account& me) {
    for (const uint16_t night : {8, 9, 10}) {
        auto begin = request<MSG_REQUEST_INSTANCE>(Requests::BeginNight),
             sendAttackers = request<MSG_REQUEST_INSTANCE>(Requests::SendAttackers);
        begin.battle = sendAttackers.battle = night;
        ask(me, begin);
        ask(me, sendAttackers);
        me.get<sample::Siege>().heroes.clear();  // all enemies' heroes are dead
        ask(me, request<MSG_REQUEST_FINISHBATTLE>());
    }
}
void giveClothForSkins(Account& me) {
    constexpr int much = 900;
    put(me, uint16_t(heroSkinTables().GetHeroSkinComItemId()), much);
}
void buyTownPaint(Account& me) {
    constexpr int potsForGood = 12, blossomSkin = 101;
    put(me, PinkPaintPot, potsForGood);
    auto m = request<MSG_REQUEST_EXCHANGESCENESKIN>();
    m.skin = blossomSkin;
    m.forGood = 1;
    ask(me, m);
}
// Sends the game a Notice Board without tasks.
void emptyBoard(Account& me) {
    constexpr int tasks = 0;
    MSG_RESP_EXTBATTLETASKINFO board{};
    me.send(board, board.tasks, tasks);
}
void layEgg(Account& me) { ask(me, request(Requests::LayEgg, int32_t(PetEggFirst))); }
void doErrands(Account& me) {
    sample::fair(me);  // opens the fair, which counts only later deeds
    constexpr int enough = 50;
    for (sample::Deed deed : {sample::Deed::TrainSoldier, sample::Deed::Raid, sample::Deed::Stage})
        did(me, deed, enough);
}

// --- The player's guild

// Gives the guild wealth, a call for members, some nights that it has won, and higher buildings.
void enrichClub(Account& me) {
    sample::Club& club = *clubOf(me);
    club.wealth = 1'000'000;
    club.renameItems = 30;
    club.postCost = 5'000;
    club.postEnds = sample::now() + Day;
    sample::Hill& hill = hillOf(me.world, club);
    constexpr uint16_t nextNight = 6;
    hill.nights.level = nextNight;
    constexpr int8_t sixthLevel = 5;  // counts from 0
    for (sample::HillHouse& house : hill.houses) {
        house.level = sixthLevel;
        tellHouse(me.world, club, house, DomainUpgraded);
    }
    tellRecord(me.world, club);
    sendGuildWealth(me, club);
}
void takeClubGift(Account& me) {
    leaveGift(me);
    constexpr uint16_t firstGift = 1;
    auto m = request<DomainChoice>(Requests::TakeFromChestHouse);
    m.target = firstGift;
    m.kind = WelfareRedPacket;
    ask(me, m);
}
void winTerritoryPrizes(Account& me) {
    constexpr uint16_t prizes = 3;
    sample::armyOf(me).reward = prizes;
    ask(me, request<MSG_REQUEST_TERRITORY>(Requests::AskForTerritory));
}
void waitADay(Account& me) {
    engine::Time::step(Day);
    sample::step(me);
}

// --- Rewards

// Two days are signed at the beginning. Pays for the one that was missed, and signs today and tomorrow.
void signFiveDays(Account& me) {
    constexpr uint8_t missed = 2, today = 3, tomorrow = 4;
    for (uint8_t day : {missed, today, tomorrow}) {
        if (day == tomorrow) waitADay(me);
        auto m = request<MSG_REQUEST_SIGN>(Requests::SignToday);
        m.day = day;
        m.paid = day == missed;
        ask(me, m);
    }
}

void fillBingoRow(Account& me) {
    constexpr uint16_t firstRow = 0b1111;
    sample::fair(me).squares = firstRow;
    sendBingo(me);
}
void fillReelBox(Account& me) {
    constexpr int pulls = 20;
    auto coins = request<MSG_REQUEST_SLOTMACHINE_BUYCOINS>();
    coins.count = pulls;
    ask(me, coins);
    auto pull = request<MSG_REQUEST_SLOTMACHINE_PULL>();
    pull.paid = 1;
    for (int i = 0; i < pulls; ++i) {
        ask(me, pull);
        me.get<sample::Mail>().parcels.clear();
    }
    constexpr int untilShown = 60;  // the game shows the results one after the other
    frames(untilShown);
}
void wish(Account& me) {
    auto m = request<MSG_REQUEST_WISHING>();
    constexpr uint16_t first = 1;
    m.theme = m.mark = first;
    ask(me, m);
    engine::Time::step(Hour);  // the box opens
}
void growPet(Account& me) {
    constexpr int cards = 60, highest = 8;
    for (int i = 0; i < cards; ++i) sample::addPet(me, sample::TeapotSnail);
    for (int level = 1; level < highest; ++level) {
        auto m = request<MSG_REQUEST_PETUPGRADE>();
        m.pet = sample::TeapotSnail;
        m.paid = 1;
        ask(me, m);
    }
}

// --- Battles. Modes are named as in modes::all().

// Fights for `seconds`, then defeats the heroes and soldiers that defend.
void winBattle(const char* mode, int seconds) {
    enterMode(mode);
    for (int second = 0; second < seconds; ++second) {
        modes::deploy();
        frames(Second);
    }
    constexpr int rounds = 5;
    for (int round = 0; round < rounds; ++round) {
        defeat(CampDefender);
        frames(2 * Second);
    }
}
// Waits until the player's town has defeated all attackers, but not beyond dawn. It doesn't defeat them
// itself, since the servers compute the battle, too.
void defendTown(const char* mode) {
    constexpr int dawn = 180, untilAttackersCome = 5;  // seconds
    enterMode(mode);
    frames(untilAttackersCome * Second);
    const auto isAttacked = [] {
        return SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker);
    };
    for (int second = 0; second < dawn && isAttacked(); ++second) frames(Second);
    frames(2 * Second);
}
// Wins a battle of a mode whose reward is paid some days later, and waits until then.
void earnReward(const char* mode, int days, int seconds = ShortBattle) {
    winBattle(mode, seconds);
    modes::goHome();
    engine::Time::step(days * Day);
}
void playChampionship(Account&) {
    winBattle("championship line-up", ShortBattle);
    modes::goHome();
    earnReward("championship", 1);
}
void playBestOfThree(Account&) { earnReward("best of three", 1); }
void playWithClub(Account&) { earnReward("guild battle", 1); }
void winOnMoor(Account& me) {
    // The servers simulate these battles, too, and need the player's line-up.
    ask(me, CHeroTeamMgr::unchartedRequest(*CHeroTeamMgr::Instance()->GetUnchartedHeroTeam(1)));
    earnReward("uncharted monster", Week);
}
void beatCampBoss(Account&) {
    constexpr int wayToBoss = 30;  // seconds
    earnReward("camp boss", Week, wayToBoss);
}

// --- Fenn Rushlight, a hero with an heirloom

void addAwakenedFenn(Account& me) {
    constexpr uint16_t awake = FennRushlight + 5;  // with five further stars
    addHero(me, awake);
    sendTown(me, me);
}
void showHeirloomOfFenn() {
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo()->Awake && hero->GetHeroInfo()->Mark == FennRushlight)
            return HeroFrame::Instance()->DirectShowHeroInfo_SoulArms(hero);
}

// --- The player's name

void nameAgain() {
    Screens::show("CreateRoleFrame");
    CreateRoleFrame::Instance()->UpadatePlayerName();
}

// --- Paths to buttons, as in TapWalk.h

// Parts that several paths share. Those with a `/` begin with the name of another window.
const std::string Dungeon =
    "CanvasMain.ListBoxDungen.0.CanvasItem > CanvasSub.ListBoxSub.0.1 > CanvasSub.ButtomCanvas.";
const std::string Sweep =
    "CanvasClean > CleanHeroSetting/CanvsMain.CanvsBottom.HeroListBox.0.HeroCanvs > "
    "CleanHeroSetting/CanvsMain.CanvasRight.CanvasStart";
const std::string GiftPages = "CanvasMain.CanvasLeft.GiftListBox.",
                  FirstGift = ".ItemCanvas > CanvasMain.CanvasContent.OtherCanvas.TaskListBox.0.ItemCanvas.",
                  PaidGift = GiftPages + "3" + FirstGift, FreeGift = GiftPages + "4" + FirstGift;
// The games of the fair, by their rows in its list.
const std::string FairGames = "TopCanvs.Btn_2 > LeftCanvas.AcListBox.",
                  InGame = " > RightCanvas.ContentCanvas.",
                  ThreeCards = FairGames + "5.ItemCanvs" + InGame + "FreeLotteryCanvas.MainCanvas.Item_1",
                  TinPig = FairGames + "6.ItemCanvs" + InGame, Errands = FairGames + "7.ItemCanvs" + InGame;
const std::string ClubGift = "CanvasTab_2 > CanvsSnatch.GiftListBox.0.ItemCanvs.";
const std::string Line = "MeltingMainCanvs.PosyListCanvs.";
const std::string Smithy = "SoulArmsInfoFrame/SoulArmsInfoCanvs.",
                  Finish = "SoulArmsPromotionFrame/CanvasMain.";
const std::string Trick = "WorldBossTrickFrame/";

}  // namespace

// If a row doesn't name its values, they are the request, the screen, the taps there and the function that
// prepares the account.
std::vector<Chance> chancesAtHome() {
    using namespace Requests;
    return {
        // The player's name
        {CreatePlayer, "CreateRoleFrame", "CanvasMain.CanvsOK"},
        {.request = RenamePlayer,
         .screen = "CreateRoleFrame",
         .taps = "CanvasMain.CanvsOK",
         .open = nameAgain},

        // Buildings. `house 4` is a Penny Mill, `house 15` a Hero Porch.
        {CancelBuilding, "GameFrame",
         ":house 4 > ButtomCanvas.UpgradeBtn > BuildUpgradeFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > "
         ":house 4 > ButtomCanvas.CancleBtn"},
        {FillStore, "ShopFrame",
         "MainCanvas.MainListBox.1.MainCanvas_2 > SubCanvas.SubListBox.0.Card_1.Front", spendCoinsAndDew},
        {BuyShield, "ShopFrame",
         "MainCanvas.MainListBox.2.MainCanvas_2 > SubCanvas.SubListBox.0.Card_1.Front"},
        {UpgradeHedges, "GameFrame", ":hedge > ButtomCanvas.SelectRowBtn > ButtomCanvas.UpgradeBtn"},
        {.request = HurryTraining,
         .screen = "BarracksFrame",
         .taps = "CanvasMain.CanvasSoldier.ListBoxSoldier.0.ItemCanvas > "
                 "CanvasMain.CanvasSoldier.ListBoxSoldier.0.ItemCanvas > "
                 "CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed",
         .prepare = dismissSoldiers,
         .needsLogin = true},
        {SwitchPaint, "SceneSkinAlertFrame", "CanvasMain.UseCanvas", buyTownPaint},

        // Heroes, pets and heirlooms
        {ReviveHero, "GameFrame", ":house 15 > ButtomCanvas.HeroReviveBtn", killHeroes},
        {MeltRunes, "ComposeHeroPosyFrame",
         "CanvasTab_4 > " + Line + "LvlCanvas_1 > " + Line + "ListBoxPosy.0.ItemCanvas_1 > " + Line +
             "ListBoxPosy.0.ItemCanvas_2 > MeltingMainCanvs.CanvsTop.ComposeCanvs"},
        {BuyHeroSkin, "HeroSkinChangeFrame", "CheckCanvs1 > OKCanvs", giveClothForSkins},
        {.request = TeachPet,
         .screen = "PetFrame",
         .taps = "MainCanvs.PetListBox.0.ItemCanvs > InfoCanvs.BaseCanvs.UpgradeCanvs > "
                 "UpGradeCanvs.ChoiceCanvs.HeroListBox.0.HeroCanvs > UpGradeCanvs.InfoCanvs.UpgradeCanvs",
         .prepare = growPet,
         .needsLogin = true},
        {AskForWarmth, "ConsortiaPetListFrame", "CanvasRankMain.ConsortiaInfoCanvs.HelpCanvs", layEgg},
        {.request = EquipHeirloom,
         .screen = "HeroFrame",
         .taps = "HeroInfoCanvs.SoulArmsCanvs.BaseCanvs.GetSoulArmsCanvs",
         .prepare = addAwakenedFenn,
         .open = showHeirloomOfFenn},
        {RaiseHeirloom, "SoulArmsHallFrame",
         "CanvasMain.SoulArmsListBox.0.ItemCanvas.CanvasInfo0.CanvasConfirm > "
         "CanvasMain.SoulArmsListBox.0.ItemCanvas.CanvasInfo0 > SoulArmsInfoFrame/CanvasTab_2 > " +
             Smithy + "NextImg > " + Smithy + "NextImg > " + Smithy + "UpgradeCanvs.UpgradeBtnCanvs"},
        {PromoteHeirloom, "SoulArmsInfoFrame",
         "CanvasTab_2 > " + Smithy + "NextImg > " + Smithy + "UpgradeCanvs.AdvancedBtnCanvs > " + Finish +
             "BottomCanvs.HeroCanvs > " + Finish + "HeroListCanvs.HeroListBox.0.HeroCanvs1 > " + Finish +
             "HeroListCanvs.HeroListBox.0.HeroCanvs2 > " + Finish + "HeroListCanvs.RtnTermCanvs > " + Finish +
             "BottomCanvs.PromotionCanvs"},
        {DrawHero, "HeroFrame_Recruit",
         "TabCanvs.TabListBox.1.ItemCanvas > RecruitCanvsMenu.RecruitListBox.0.ItemCanvas"},

        // Battles that are swept, or that need another attempt
        {BuyDungeonTry, "DungenMainFrame", Dungeon + "CanvasAttack", useUpDungeonTries},
        {SweepDungeon, "DungenMainFrame", Dungeon + Sweep},
        {SweepNight, "DefensiveBattleFrame", "CanvsMain.CanvasPage_1." + Sweep, winThreeNights},
        {FinishTrick, "WorldBossActivityTrickFrame",
         "BtnChallenge > " + Trick + "EntranceCanvas.EnterCanvas > " + Trick + "NextCanvas > " + Trick +
             "NextCanvas > " + Trick + "PaidChanceCanvas.SubMitCanvas > " + Trick +
             "TrickQuestionCanvas.RightCanvas > " + Trick + "LuckCardCanvas.Card1Canvas > " + Trick +
             "HeroMemoryCanvas.Skill1Canvas > " + Trick + "HeroMemoryCanvas.SubMitCanvas"},
        {BuyChampionshipTries, "HeroChampionshipFrame",
         "CanvasMain.BtnFormation > HeroChampionshipEditFrame/CanvasBottom.ListBoxHero.7.CanvasItem"},

        // The guild
        {GiveToClub, "MyConsortiaPresentFrame", "CanvsChip.TomaxBtn > OKCanvs"},
        {RenameClub, "MyConsortiaRenameFrame", "Canvs_1.OKCanvs", enrichClub},
        {AdvertiseClub, "MyConsortiaFrame",
         "CanvasTab_4 > CanvsRecruit.InfoCanvs.RecruitBtnCanvs > "
         "MyConsortiaRecruitAlertFrame/CanvasMain.SubMitCanvas",
         enrichClub},
        {RaiseClubBuff, "ConsortiaResearchFrame",
         "CanvasMain.ListBoxMagicInfo.0.CanvasItem.InfoImg > CanvasBuffInfo.UpgradeCanvs > ExitFrame/OKCanvs",
         enrichClub},
        {TakeFromChestHouse, "ConsortiaWelfareHouseFrame", ClubGift + "SnatchCanvs", sample::leaveGift},
        {AskForTakers, "ConsortiaWelfareHouseFrame", ClubGift + "ViewCanvs", takeClubGift},
        {HurryClubHouse, "CD_MainFrame",
         "ButtomCanvas.UpgradeBtn > CD_BuildingFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > "
         "ButtomCanvas.SpeedBtn"},

        // Tasks and gifts
        {CollectTask, "RewardTaskFrame",
         "CanvasMain_1.InfoCanvs.GetCanvas > RewardAlertFrame/CanvasMain.SubMitCanvas"},
        {DonateResources, "RewardTaskFrame",
         "CanvasMain_1.Tasks.CanvasItem_7 > CanvasMain_1.InfoCanvs.GoCanvas"},
        {DonateSoldiers, "DraughtFrame", "CanvasSoldier.ListBoxSoldier.0.ItemCanvas > DonateCanvs"},
        // `asksAgain` is false: the servers send the board by themselves once it was renewed.
        {.request = PinUpNewTasks,
         .screen = "RewardTaskFrame",
         .prepare = emptyBoard,
         .open = [] { RewardTaskFrame::Instance()->OnMapBulletinBoardClick(); },
         .asksAgain = false},
        {BuyGift, "GiftBagFrame", PaidGift + "Btn_1"},
        {TakeFreeGift, "GiftBagFrame", FreeGift + "Btn"},
        {OpenReelBox, "SlotMachineFrame", "MainCanvas.BottomCanvas.BagImg", fillReelBox},
        {TakeErrandReward, "ActivityExFrame", Errands + "HeroCanvas.ListBox.0.ItemCanvas.Btn", doErrands},
        {TakeBingoPrize, "BingoFrame", "FormCanvas.Reward_7", fillBingoRow},
        {BreakBank, "ActivityExFrame", TinPig + "SavingBankCanvas.MainCanvas.Btn"},
        {TurnCard, "ActivityExFrame", ThreeCards},
        {TakeCard, "ActivityExFrame", ThreeCards + InGame + "FreeLotteryCanvas.MainCanvas.BtnCanvas.Btn_1"},

        // Requests after a battle, which `open` plays. An invader's reward isn't requested again, since an
        // invader who was beaten can't be fought a second time.
        {.request = OpenBox, .open = [] { defendTown("defence"); }},
        {.request = TakeInvaderReward, .open = [] { defendTown("hero invasion"); }, .asksAgain = false},

        // Rewards of a night, a day or a season
        {TakeTerritoryReward, "ConsortiaActivityFrame",
         "ListBoxActivity.3.CanvasItem > DetailCanvas.Button_1", winTerritoryPrizes},
        {TakeNightReward, "CD_GuildDefendFrame", "DailyCanvas.BtnGetDaily", enrichClub},
        {.request = TakeSignInExtra,
         .screen = "CashRewardFrame",
         .taps = "CanvasTab_2 > CanvasSignInfo.CanvasRewardInfo.RewardCanvs",
         .prepare = signFiveDays,
         .needsLogin = true},
        {.request = TakeCampBossReward,
         .screen = "CampDungeonFrame",
         .taps = "BossBtn > CampPopFrame/CanvasReward.BtnGetReward",
         .prepare = beatCampBoss,
         .needsLogin = true},
        {.request = TakeFlameReward,
         .screen = "FlameFrame",
         .taps = "BaseInfoCanvas.CanvasOK",
         .prepare = waitADay,
         .needsLogin = true},
        {.request = TakeBest3Reward,
         .screen = "Best3RacingFrame",
         .taps = "CanvasMain.CanvsTop.CanvasLeft.Ranklist > RankCanvas.SelfInfoCanvs.GetCanvas",
         .prepare = playBestOfThree,
         .needsLogin = true},
        {.request = TakeClubBattleReward,
         .screen = "ConsortiaActivityFrame",
         .taps = "ListBoxActivity.2.CanvasItem > DetailCanvas.Button_1",
         .prepare = playWithClub,
         .needsLogin = true},
        {.request = OpenWellBox,
         .screen = "WishingWellFrame",
         .taps = "CanvasPopGetReward.GetBtn",
         .prepare = wish,
         .needsLogin = true},
        {.request = TakeChampionshipReward,
         .screen = "HeroChampionshipFrame",
         .taps = "CanvasMain.BtnReward",
         .prepare = playChampionship,
         .needsLogin = true},
        {.request = TakeMoorReward, .screen = "UNC_MainFrame", .prepare = winOnMoor, .needsLogin = true},
    };
}

}  // namespace lost
