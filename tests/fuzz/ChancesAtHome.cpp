// Requests that LostAnswersTest.cpp doesn't find by tapping the buttons of a screen. Most of these need the
// town alone, but an account that is ready for them: a hero has died, or a reward waits.
#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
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
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"
#include "engine/base/Time.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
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

constexpr double Day = sample::ms(sample::Day);

// Handles the request as if the player's game had sent it.
template <class Record>
void ask(Account& me, const Record& m) {
    sample::answerRequest(me, Message(m));
}

// --- What the player has or lacks

void spendAll(Account& me) {
    for (sample::Money kind : {sample::Coins, sample::Dew}) pay(me, kind, me.get<sample::Purse>()[kind]);
}
void emptyYards(Account& me) { me.get<sample::Barracks>().soldiers.clear(); }
void sendToBed(Account& me) {
    for (const sample::Hero& hero : me.get<sample::Heroes>().crew) startRecovery(me, hero);
    sample::sendTown(me, me);
}
// Leaves the player without attempts at dungeons, and without the items that grant more.
void tire(Account& me) {
    const auto bag = me.get<sample::Bag>().counts;
    for (auto [item, count] : bag) take(me, item, count);
    me.send(MSG_RESP_ADDECTYPENUM{.refreshTime = 3'600});
}
void holdLevel(Account& me) {
    constexpr uint16_t first = 8, last = 10;  // nights that the player hasn't won yet
    for (uint16_t night = first; night <= last; ++night) {
        auto begin = request<MSG_REQUEST_INSTANCE>(Requests::BeginNight),
             goOn = request<MSG_REQUEST_INSTANCE>(Requests::SendAttackers);
        begin.battle = goOn.battle = night;
        ask(me, begin);
        ask(me, goOn);
        me.get<sample::Siege>().heroes.clear();
        ask(me, request<MSG_REQUEST_FINISHBATTLE>());
    }
}
void buyCloth(Account& me) {
    constexpr int much = 900;
    put(me, uint16_t(heroSkinTables().GetHeroSkinComItemId()), much);
}
void paintHill(Account& me) {
    constexpr uint16_t pot = 37;
    constexpr int forGood = 12, blossoms = 101;
    put(me, pot, forGood);
    auto m = request<MSG_REQUEST_EXCHANGESCENESKIN>();
    m.skin = blossoms;
    m.forPaint = 1;
    ask(me, m);
}
void forgetBoard(Account& me) {
    MSG_RESP_EXTBATTLETASKINFO none{};
    me.send(none, none.tasks, 0);
}
void layInEgg(Account& me) { ask(me, request(Requests::LayEgg, 1)); }
void helpHeroes(Account& me) {
    sample::fair(me);  // opens the fair, which counts only later deeds
    for (sample::Deed deed : {sample::Deed::TrainSoldier, sample::Deed::Raid, sample::Deed::Stage})
        did(me, deed, 50);
}

// --- The player's guild

void raiseClub(Account& me) {
    sample::Club& club = *clubOf(me);
    club.wealth = 1'000'000;
    club.renameItems = 30;
    club.postCost = 5'000;
    club.postEnds = sample::now() + Day;
    sample::Hill& hill = hillOf(me.world, club);
    hill.nights.level = 6;
    for (sample::HillHouse& house : hill.houses) {
        house.level = 5;
        tellHouse(me.world, club, house, DomainUpgraded);
    }
    tellRecord(me.world, club);
    sendGuildWealth(me, club);
}
void takeGift(Account& me) {
    leaveGift(me);
    auto m = request<DomainChoice>(Requests::TakeFromChestHouse);
    m.target = 1;
    m.kind = WelfareRedPacket;
    ask(me, m);
}
void winWar(Account& me) {
    sample::armyOf(me).reward = 3;
    ask(me, request<MSG_REQUEST_TERRITORY>(Requests::AskForTerritory));
}
void sleep(Account& me) {
    engine::Time::step(Day);
    sample::step(me);
}

// --- Rewards

void signFiveDays(Account& me) {  // at first two days are signed, and one is missed
    for (uint8_t day : {2, 3, 4}) {
        if (day == 4) sleep(me);
        auto m = request<MSG_REQUEST_SIGN>(Requests::SignToday);
        m.day = day;
        m.paid = day == 2;
        ask(me, m);
    }
}

void cheerUpRow(Account& me) {
    constexpr uint16_t firstRow = 0b1111;
    sample::fair(me).squares = firstRow;
    sendBingo(me);
}
void fillSlotBox(Account& me) {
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
    constexpr int untilHeard = 60;  // the game shows the results one after the other
    frames(untilHeard);
}
void wish(Account& me) {
    auto m = request<MSG_REQUEST_WISHING>();
    m.theme = m.mark = 1;
    ask(me, m);
    engine::Time::step(Day / 24);
}
void growPet(Account& me) {
    constexpr uint16_t snail = 40001;
    for (int i = 0; i < 60; ++i) sample::addPet(me, snail);
    for (int level = 1; level < 8; ++level) {
        auto m = request<MSG_REQUEST_PETUPGRADE>();
        m.pet = snail;
        m.paid = 1;
        ask(me, m);
    }
}

// Enters a mode by the same steps as a player.
void setOut(const std::string& name) {
    const Mode& mode = *std::ranges::find(modes::all(), name, &Mode::name);
    for (const Mode::Step& step : mode.way) {
        frames(10);
        until(step, modes::Patience, modes::Pause);
    }
    until([&] { return modes::answer(), GameLogic::Instance()->GetState() == mode.state; }, modes::Patience,
          modes::Pause);
}
// Fights for `seconds`, then defeats the heroes and soldiers that defend.
void fight(const std::string& name, int seconds = 8) {
    setOut(name);
    for (int second = 0; second < seconds; ++second) {
        modes::deploy();
        frames(30);
    }
    for (int i = 0; i < 5; ++i) {
        defeat(CampDefender);
        frames(60);
    }
}
// Waits until the player's town has defeated all attackers, but not beyond dawn. It doesn't defeat them
// itself, since the servers compute the battle, too.
void hold(const std::string& name) {
    constexpr int dawn = 180;  // seconds
    setOut(name);
    frames(150);
    for (int second = 0; second < dawn && SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker);
         ++second)
        frames(30);
    frames(60);
}
template <int Days>
void fightAndSleep(const char* mode, int seconds = 8) {
    fight(mode, seconds);
    modes::goHome();
    engine::Time::step(Days * Day);
}
void playChampionship(Account&) {
    fight("championship line-up");
    modes::goHome();
    fightAndSleep<1>("championship");
}
void playBestOfThree(Account&) { fightAndSleep<1>("best of three"); }
void playWithClub(Account&) { fightAndSleep<1>("guild battle"); }
void walkOnMoor(Account& me) {
    // The servers simulate these battles, too, and need the player's line-up.
    ask(me, CHeroTeamMgr::unchartedRequest(*CHeroTeamMgr::Instance()->GetUnchartedHeroTeam(1)));
    fightAndSleep<7>("uncharted monster");
}
// The heroes need half a minute to reach the boss.
void huntInCamp(Account&) { fightAndSleep<7>("camp boss", 30); }
constexpr int Keeper = 241;  // a hero with an heirloom
void wakeKeeper(Account& me) {
    constexpr uint16_t awake = Keeper + 5;
    addHero(me, awake);
    sendTown(me, me);
}
void showHeirloom() {
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo()->Awake && hero->GetHeroInfo()->Mark == Keeper)
            return HeroFrame::Instance()->DirectShowHeroInfo_SoulArms(hero);
}

// --- Paths to buttons, as in TapWalk.h

// Parts that several paths share.
const std::string Dungeon =
    "CanvasMain.ListBoxDungen.0.CanvasItem > CanvasSub.ListBoxSub.0.1 > CanvasSub.ButtomCanvas.";
const std::string Sweep =
    "CanvasClean > CleanHeroSetting/CanvsMain.CanvsBottom.HeroListBox.0.HeroCanvs > "
    "CleanHeroSetting/CanvsMain.CanvasRight.CanvasStart";
const std::string Gifts = "CanvasMain.CanvasLeft.GiftListBox.",
                  FirstGift = ".ItemCanvas > CanvasMain.CanvasContent.OtherCanvas.TaskListBox.0.ItemCanvas.";
const std::string Game = "TopCanvs.Btn_2 > LeftCanvas.AcListBox.", InGame = " > RightCanvas.ContentCanvas.";
const std::string Cards = Game + "5.ItemCanvs" + InGame + "FreeLotteryCanvas.MainCanvas.Item_1";
const std::string ClubGift = "CanvasTab_2 > CanvsSnatch.GiftListBox.0.ItemCanvs.";
const std::string Line = "MeltingMainCanvs.PosyListCanvs.";
const std::string Smithy = "SoulArmsInfoFrame/SoulArmsInfoCanvs.",
                  Finish = "SoulArmsPromotionFrame/CanvasMain.";
const std::string Trick = "WorldBossTrickFrame/";

}  // namespace

std::vector<Chance> chancesAtHome() {
    return {
        // Buildings
        {1305, "GameFrame",
         ":house 4 > ButtomCanvas.UpgradeBtn > BuildUpgradeFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > "
         ":house 4 > ButtomCanvas.CancleBtn"},
        {1323, "ShopFrame", "MainCanvas.MainListBox.1.MainCanvas_2 > SubCanvas.SubListBox.0.Card_1.Front",
         spendAll},
        {1331, "ShopFrame", "MainCanvas.MainListBox.2.MainCanvas_2 > SubCanvas.SubListBox.0.Card_1.Front"},
        {1333, "GameFrame", ":hedge > ButtomCanvas.SelectRowBtn > ButtomCanvas.UpgradeBtn"},
        {.request = 1414,
         .screen = "BarracksFrame",
         .taps = "CanvasMain.CanvasSoldier.ListBoxSoldier.0.ItemCanvas > "
                 "CanvasMain.CanvasSoldier.ListBoxSoldier.0.ItemCanvas > "
                 "CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed",
         .first = emptyYards,
         .comesHome = true},
        {3705, "SceneSkinAlertFrame", "CanvasMain.UseCanvas", paintHill},

        // Heroes, pets and heirlooms
        {1518, "GameFrame", ":house 15 > ButtomCanvas.HeroReviveBtn", sendToBed},
        {1536, "ComposeHeroPosyFrame",
         "CanvasTab_4 > " + Line + "LvlCanvas_1 > " + Line + "ListBoxPosy.0.ItemCanvas_1 > " + Line +
             "ListBoxPosy.0.ItemCanvas_2 > MeltingMainCanvs.CanvsTop.ComposeCanvs"},
        {3352, "HeroSkinChangeFrame", "CheckCanvs1 > OKCanvs", buyCloth},
        {.request = 3410,
         .screen = "PetFrame",
         .taps = "MainCanvs.PetListBox.0.ItemCanvs > InfoCanvs.BaseCanvs.UpgradeCanvs > "
                 "UpGradeCanvs.ChoiceCanvs.HeroListBox.0.HeroCanvs > UpGradeCanvs.InfoCanvs.UpgradeCanvs",
         .first = growPet,
         .comesHome = true},
        {3418, "ConsortiaPetListFrame", "CanvasRankMain.ConsortiaInfoCanvs.HelpCanvs", layInEgg},
        {3755, "HeroFrame", "HeroInfoCanvs.SoulArmsCanvs.BaseCanvs.GetSoulArmsCanvs", wakeKeeper,
         showHeirloom},
        {3757, "SoulArmsHallFrame",
         "CanvasMain.SoulArmsListBox.0.ItemCanvas.CanvasInfo0.CanvasConfirm > "
         "CanvasMain.SoulArmsListBox.0.ItemCanvas.CanvasInfo0 > SoulArmsInfoFrame/CanvasTab_2 > " +
             Smithy + "NextImg > " + Smithy + "NextImg > " + Smithy + "UpgradeCanvs.UpgradeBtnCanvs"},
        {3759, "SoulArmsInfoFrame",
         "CanvasTab_2 > " + Smithy + "NextImg > " + Smithy + "UpgradeCanvs.AdvancedBtnCanvs > " + Finish +
             "BottomCanvs.HeroCanvs > " + Finish + "HeroListCanvs.HeroListBox.0.HeroCanvs1 > " + Finish +
             "HeroListCanvs.HeroListBox.0.HeroCanvs2 > " + Finish + "HeroListCanvs.RtnTermCanvs > " + Finish +
             "BottomCanvs.PromotionCanvs"},
        {6096, "HeroFrame_Recruit",
         "TabCanvs.TabListBox.1.ItemCanvas > RecruitCanvsMenu.RecruitListBox.0.ItemCanvas"},

        // Battles that are swept, or that need another attempt
        {1807, "DungenMainFrame", Dungeon + "CanvasAttack", tire},
        {1812, "DungenMainFrame", Dungeon + Sweep},
        {1856, "DefensiveBattleFrame", "CanvsMain.CanvasPage_1." + Sweep, holdLevel},
        {3308, "WorldBossActivityTrickFrame",
         "BtnChallenge > " + Trick + "EntranceCanvas.EnterCanvas > " + Trick + "NextCanvas > " + Trick +
             "NextCanvas > " + Trick + "PaidChanceCanvas.SubMitCanvas > " + Trick +
             "TrickQuestionCanvas.RightCanvas > " + Trick + "LuckCardCanvas.Card1Canvas > " + Trick +
             "HeroMemoryCanvas.Skill1Canvas > " + Trick + "HeroMemoryCanvas.SubMitCanvas"},
        {3654, "HeroChampionshipFrame",
         "CanvasMain.BtnFormation > HeroChampionshipEditFrame/CanvasBottom.ListBoxHero.7.CanvasItem"},

        // The guild
        {2212, "MyConsortiaPresentFrame", "CanvsChip.TomaxBtn > OKCanvs"},
        {2307, "MyConsortiaRenameFrame", "Canvs_1.OKCanvs", raiseClub},
        {2370, "MyConsortiaFrame",
         "CanvasTab_4 > CanvsRecruit.InfoCanvs.RecruitBtnCanvs > "
         "MyConsortiaRecruitAlertFrame/CanvasMain.SubMitCanvas",
         raiseClub},
        {3508, "ConsortiaResearchFrame",
         "CanvasMain.ListBoxMagicInfo.0.CanvasItem.InfoImg > CanvasBuffInfo.UpgradeCanvs > ExitFrame/OKCanvs",
         raiseClub},
        {3520, "ConsortiaWelfareHouseFrame", ClubGift + "SnatchCanvs", sample::leaveGift},
        {3522, "ConsortiaWelfareHouseFrame", ClubGift + "ViewCanvs", takeGift},
        {3533, "CD_MainFrame",
         "ButtomCanvas.UpgradeBtn > CD_BuildingFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > "
         "ButtomCanvas.SpeedBtn"},

        // Tasks and gifts
        {1917, "RewardTaskFrame",
         "CanvasMain_1.InfoCanvs.GetCanvas > RewardAlertFrame/CanvasMain.SubMitCanvas"},
        {1923, "RewardTaskFrame", "CanvasMain_1.Tasks.CanvasItem_7 > CanvasMain_1.InfoCanvs.GoCanvas"},
        {1924, "DraughtFrame", "CanvasSoldier.ListBoxSoldier.0.ItemCanvas > DonateCanvs"},
        // `asksAgain` is false: the servers send the board by themselves once it was renewed.
        {.request = 1926,
         .screen = "RewardTaskFrame",
         .first = forgetBoard,
         .open = [] { RewardTaskFrame::Instance()->OnMapBulletinBoardClick(); },
         .asksAgain = false},
        {1934, "GiftBagFrame", Gifts + "3" + FirstGift + "Btn_1"},
        {1936, "GiftBagFrame", Gifts + "4" + FirstGift + "Btn"},
        {3856, "SlotMachineFrame", "MainCanvas.BottomCanvas.BagImg", fillSlotBox},
        {6071, "ActivityExFrame", Game + "7.ItemCanvs" + InGame + "HeroCanvas.ListBox.0.ItemCanvas.Btn",
         helpHeroes},
        {6075, "BingoFrame", "FormCanvas.Reward_7", cheerUpRow},
        {6084, "ActivityExFrame", Game + "6.ItemCanvs" + InGame + "SavingBankCanvas.MainCanvas.Btn"},
        {6115, "ActivityExFrame", Cards},
        {6117, "ActivityExFrame", Cards + InGame + "FreeLotteryCanvas.MainCanvas.BtnCanvas.Btn_1"},

        // After a battle, which `open` plays. An invader's reward isn't requested again, since an invader who
        // was beaten can't be fought a second time.
        {.request = 1835, .open = [] { hold("defence"); }},
        {.request = 1849, .open = [] { hold("hero invasion"); }, .asksAgain = false},

        // Rewards of a night, a day or a season
        {3222, "ConsortiaActivityFrame", "ListBoxActivity.3.CanvasItem > DetailCanvas.Button_1", winWar},
        {3557, "CD_GuildDefendFrame", "DailyCanvas.BtnGetDaily", raiseClub},
        {.request = 1655,
         .screen = "CashRewardFrame",
         .taps = "CanvasTab_2 > CanvasSignInfo.CanvasRewardInfo.RewardCanvs",
         .first = signFiveDays,
         .comesHome = true},
        {.request = 1865,
         .screen = "CampDungeonFrame",
         .taps = "BossBtn > CampPopFrame/CanvasReward.BtnGetReward",
         .first = huntInCamp,
         .comesHome = true},
        {.request = 2415,
         .screen = "FlameFrame",
         .taps = "BaseInfoCanvas.CanvasOK",
         .first = sleep,
         .comesHome = true},
        {.request = 2823,
         .screen = "Best3RacingFrame",
         .taps = "CanvasMain.CanvsTop.CanvasLeft.Ranklist > RankCanvas.SelfInfoCanvs.GetCanvas",
         .first = playBestOfThree,
         .comesHome = true},
        {.request = 3112,
         .screen = "ConsortiaActivityFrame",
         .taps = "ListBoxActivity.2.CanvasItem > DetailCanvas.Button_1",
         .first = playWithClub,
         .comesHome = true},
        {.request = 3604,
         .screen = "WishingWellFrame",
         .taps = "CanvasPopGetReward.GetBtn",
         .first = wish,
         .comesHome = true},
        {.request = 3656,
         .screen = "HeroChampionshipFrame",
         .taps = "CanvasMain.BtnReward",
         .first = playChampionship,
         .comesHome = true},
        {.request = 3815, .screen = "UNC_MainFrame", .first = walkOnMoor, .comesHome = true},
    };
}

}  // namespace lost
