#include "Classes/UI/Territory/TerritoryScreens.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/GuideTiming.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/GuildScreens.h"
#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"
#include "Classes/UI/Territory/TerritoryEnrollFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Territory/TerritoryResultFrame.h"
#include "engine/scene/Scheduler.h"

using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t {
    TextEnrol = 101001,
    TextTooEarly = 101002,
    TextFirstPhase = 101006,  // the texts of the other phases follow it
    TextNotAllowed = 101018,
    TextEnrolled = 101019,
    TextBegins = 992762,
    TextEnrolledFor = 992767,
    TextCall = 992770,
    TextNobodyMarches = 992772,
    TextWatch = 992773
};

ConsortiaActivityFrame* list() { return ConsortiaActivityFrame::Instance(); }

void showRanks() {
    if (!War::Instance()->rankedGuilds()) return say(Texts::NobodyFought);
    list()->Close(false);
    TerritoryRankFrame::Instance()->Show(list());
}

void enrol() {
    switch (MSG_RESP_TERRITORY_TIME::Phase(War::Instance()->time().phase)) {
        case War::Waits: return say(TextTooEarly);
        case War::Closed: return say(TextEnrolled);
        case War::Enrols:
        case War::Fights: break;
    }
    if (!Guild::isManager()) return say(TextNotAllowed);
    list()->Close(false);
    TerritoryEnrollFrame::Instance()->Show(list());
}

// Shows the reward that has arrived, and updates the screens that offer it.
void handleReward(const MSG_RESP_TERRITORY_REWARD& m) {
    const ItemInfo parcels{territoryTables().territoryRankingItem(), War::Instance()->time().reward};
    War::Instance()->Server_RespTerritoryReward(m);
    list()->Reflash(GuildActivityTerritory);
    TerritoryResultFrame::Instance()->Refresh();
    if (!m.result && parcels.count) GetRewardFrame::Instance()->ShowParcels({parcels});
}

GuildActivity::State stateOf(War& war) {
    const MSG_RESP_TERRITORY_TIME& time = war.time();
    GuildActivity::State state{.isKnown = war.IsTerritoryInit() && war.secondsLeft() > 0,
                               .tip = TextFirstPhase + std::min<uint32_t>(time.phase, War::Fights),
                               .seconds = war.secondsLeft(),
                               .mayEnter = time.phase == War::Fights};
    if (!state.isKnown) return state;
    if (war.isEnrolled()) state.tip = TextEnrolledFor;
    if (time.reward) {
        const uint16_t item = territoryTables().territoryRankingItem();
        state.rewards = {{RewardItem, item, time.reward}};
        state.buttons = {{Texts::Take, [] { takeTerritoryReward(list()); }}};
        state.mayEnter = false;
        return state;
    }
    if (time.phase == War::Closed || (time.phase != War::Fights && !war.isEnrolled()))
        state.buttons.push_back({TextEnrol, enrol, time.phase != War::Enrols});
    if (time.phase == War::Waits) state.buttons.push_back({Texts::Ranking, showRanks});
    return state;
}

void addScreens() {
    Screens::add("TerritoryFrame", [] { return TerritoryFrame::Instance(); });
    Screens::add("TerritoryFormationFrame", [] { return TerritoryFormationFrame::Instance(); });
    Screens::add("TerritoryBattleWatchFrame", [] { return TerritoryBattleWatchFrame::Instance(); });
    Screens::add("TerritoryRankFrame", [] { return TerritoryRankFrame::Instance(); });
    Screens::add("TerritoryEnrollFrame", [] { return TerritoryEnrollFrame::Instance(); });
    Screens::add("TerritoryResultFrame", [] { return TerritoryResultFrame::Instance(); });
}

bool isAtWar() {
    const int state = GameLogic::Instance()->GetState();
    return state == StateTerritory || state == StateTerritoryWatch || Screens::isShown("TerritoryFrame");
}

// What the player still has to be told: the result of a war, or that one has begun.
struct Pending {
    bool resultWaits = false;
    bool warCalls = false;
};
PerAccount<Pending> pending;

bool showResult() {
    if (!std::exchange(pending->resultWaits, false) || !War::Instance()->result().userId) return false;
    TerritoryResultFrame::Instance()->Show();
    return true;
}

bool callToWar() {
    if (!std::exchange(pending->warCalls, false) || War::Instance()->time().phase != War::Fights || isAtWar())
        return false;
    Alerts::ask(AlertTerritoryWar);
    return true;
}

// Whether guides have to wait: for a result, for the call to a war, or for the last minutes of a war.
bool isUrgent() {
    constexpr int lastMinutes = 5 * 60;
    const War& war = *War::Instance();
    return pending->resultWaits || pending->warCalls ||
           (Guild::isMember() && war.IsTerritoryInit() && war.time().phase == War::Fights &&
            war.secondsLeft() > 0 && war.secondsLeft() < lastMinutes);
}

void handleResult(const MSG_RESP_TERRITORY_RESULT& m) {
    const bool wasThere = isAtWar(),
               isOnHill = GameLogic::Instance()->GetState() == StateGuildDomain && !Screens::isWindowOpen();
    War::Instance()->RespTerritoryResult(m);
    pending->resultWaits = true;
    if (wasThere) {
        for (const char* screen : {"TerritoryRankFrame", "EventHelpFrame"}) Screens::close(screen, false);
        TerritoryBattleWatchFrame::Instance()->NotifyTerritoryEnd();
    }
    if (wasThere || isOnHill)
        showResult();
    else
        playerNotices->CheckNotify();
}

// If the player's guild has begun to fight since the last timetable, or fights already when he logs in, he is
// called to the war, unless he is there.
void handleTime(const MSG_RESP_TERRITORY_TIME& m) {
    War& war = *War::Instance();
    const bool fought = war.IsTerritoryInit() && war.time().phase == War::Fights;
    war.Server_RespTerritoryTime(m);
    if (!fought && m.phase == War::Fights && !isAtWar()) {
        if (GameLogic::Instance()->GetState() != StateMainCity)
            scrollingNotices->callOut(GetTextInfo(TextBegins));
        pending->warCalls = true;
        playerNotices->CheckNotify();
    }
    TerritoryResultFrame::Instance()->Refresh();
    list()->Reflash(GuildActivityTerritory);
}

void showInTown() {
    // An icon in the town while the guild fights.
    City::addIcon({.name = "TerritoryWarCanvas",
                   .picture = "ui/res/main/club.png",
                   .open = [] { Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory}); },
                   .state =
                       [] {
                           const War& war = *War::Instance();
                           return CityIcon{.shown = Guild::isMember() && war.IsTerritoryInit() &&
                                                    war.time().phase == War::Fights && war.secondsLeft() > 0,
                                           .time = FormateTimeTrim(war.secondsLeft(), FormateMinutes),
                                           .news = !war.round()};
                       }});
    // An icon in the town while the player's guild can enrol, with the time that is left for it.
    City::addIcon({.name = "TerritoryCanvas",
                   .picture = "ui/res/main/club.png",
                   .open = [] { Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory}); },
                   .state =
                       [] {
                           War& war = *War::Instance();
                           if (GetMainPlayer()->GetConsortiaMySelf().guildId <= 0) return CityIcon();
                           if (!war.IsTerritoryInit()) war.MyRequestTerritoryTime();
                           return CityIcon{.shown = war.IsTerritoryInit() &&
                                                    war.time().phase == War::Enrols && war.secondsLeft() > 0,
                                           .time = FormateTimeTrim(war.secondsLeft(), FormateMinutes)};
                       }});
}

void handleMessages() {
    War* war = War::Instance();
    const auto on = [=]<class Record>(void (War::*answered)(const Record&)) {
        Messages::on<Record>([=](const Record& m) {
            (war->*answered)(m);
            list()->Reflash(GuildActivityTerritory);
        });
    };
    Messages::on<MSG_RESP_TERRITORY_TIME>(handleTime);
    Messages::on<MSG_RESP_TERRITORY_RESULT>(handleResult);
    on(&War::Server_RespTerritoryEnroll);
    Messages::on<MSG_RESP_TERRITORY_REWARD>(handleReward);
    on(&War::RespTerritoryEnter);
    on(&War::RespTerritoryLineUp);
    on(&War::RespTerritoryLineupPetinfo);
    on(&War::RespTerritorySetLineUp);
    on(&War::RespTerritoryMove);
    on(&War::RespTerritoryRally);
    on(&War::RespTerritoryUpdateLineup);
    on(&War::RespTerritoryUpdateFort);
    on(&War::RespTerritoryWatch);
    on(&War::RespTerritoryHeroAddAttr);
    on(&War::RespTerritoryFortInfo);
    on(&War::RespTerritorySelfArmyStatus);
    Messages::on<MSG_RESP_TERRITORY_CONSORTIA_RANK>([=](auto& m) {
        war->Server_RespTerritoryConsortiaRank(m);
        TerritoryRankFrame::Instance()->RespTerritoryConsortiaRank(m);
    });
    Messages::on<MSG_RESP_TERRITORY_BATTLEFIELD_RANK>([](auto& m) {
        if (m.result == m.NotNow) say(Texts::NotNow);
        TerritoryRankFrame::Instance()->RespBattleFieldRank(m);
    });
}

void followWar() {
    War::armyNews.listen([](const std::string& news) { ChatFrame::Instance()->ConsortiaTerritoryBro(news); });
    War::fortChanged.listen([](int fort) { TerritoryFrame::Instance()->RespTerritoryUpdateFort(fort); });
    GuildLists::members.listen(
        [](const MSG_RESP_CONSORTIAMEMBER& m) { TerritoryFrame::Instance()->setMemberNames(m); });
    War::watchChanged.listen([](War::WatchNews news) {
        using Screen = TerritoryBattleWatchFrame;
        switch (news) {
            case War::BattleBegins: return Screen::Instance()->StartTerritoryWatch();
            case War::BattleOver: return Screen::Instance()->ChangeStatus(Screen::RoundEnd);
            case War::NextIsAwaited: return Screen::Instance()->ChangeStatus(Screen::WaitsForNext);
            case War::FortDecided: return Screen::Instance()->ChangeStatus(Screen::BattleEnd);
        }
    });
}

// Defines the question that calls the player to a war. If the map is already open, OK leads him to his
// heroes. Otherwise it leads to the map; a player without a hero who can fight is invited to watch.
void askToFight() {
    Alerts::text(AlertTerritoryWar, [](const AlertArgs&) {
        return GetTextInfo(TerritoryFormationFrame::hasEligibleHero() ? TextCall
                           : TerritoryFrame::Instance()->IsShow()     ? TextNobodyMarches
                                                                      : TextWatch);
    });
    Alerts::ok(AlertTerritoryWar, [](const AlertArgs&) {
        if (!TerritoryFrame::Instance()->IsShow()) return War::Instance()->GotoTerritoryWorld();
        tapOn(TerritoryFrame::Instance()->get("HomeCanvas"));
        if (GameLogic::Instance()->GetState() != StateMainCity)
            GameLogic::Instance()->SetGameState(StateMainCity);
        constexpr double aLook = 60;
        GuideTiming::keepQuietFor(aLook);
        Screens::show("HeroFrame");
    });
}

void updateScreens() {
    PlayerHub::on(PlayerHub::Tick::Territory, [war = War::Instance()](float seconds) {
        const int round = war->round();
        war->Update(seconds);
        TerritoryFrame::Instance()->Update(seconds);
        TerritoryBattleWatchFrame::Instance()->Update(seconds);
        // In a new round, dead heroes live again.
        if (round && war->round() > round) TerritoryFormationFrame::Instance()->ReviveDeadHeros();
    });
    engine::Scheduler::schedule(engine::bind(TerritoryFrame::Instance(), &TerritoryFrame::repositionSprite));
}

void addToActivities() {
    War* war = War::Instance();
    ConsortiaActivityFrame::add(
        GuildActivityTerritory,
        {.state = [=] { return stateOf(*war); },
         .ask =
             [=] {
                 if (war->IsNeedReqTerritory()) war->MyRequestTerritoryTime();
                 war->CheckConsortiaRank();
             },
         .enter = [=](FormBase*) { war->GotoTerritoryWorld(); },
         .help = [](BaseFrame* caller) { EventHelpFrame::Instance()->Show(caller, EventHelpTerritory); }});
}

}  // namespace

void takeTerritoryReward(FormBase* caller) {
    War& war = *War::Instance();
    if (!CItemMgr::Instance()->CheckItemIsFull(territoryTables().territoryRankingItem(), war.time().reward,
                                               caller))
        war.MyRequestTerritoryReward();
}

void InstallTerritoryScreens() {
    addScreens();
    showInTown();
    handleMessages();
    followWar();
    Notices::on(Notices::ClubWar, [] { return showResult() || callToWar(); });
    GuideTiming::waitWhile(isUrgent);
    askToFight();
    updateScreens();
    SceneHub::get().squares[StateTerritory] = [](engine::Point, const CellTypeInfo* square) {
        TerritoryFormationFrame::Instance()->SendHero(square);
    };
    BattleHub::get().modes[StateTerritoryWatch].finishAttack = [] {
        TerritoryBattleWatchFrame::Instance()->FinishAttack();
    };
    addToActivities();
}
