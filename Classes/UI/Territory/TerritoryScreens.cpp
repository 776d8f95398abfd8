#include "Classes/UI/Territory/TerritoryScreens.h"

#include <string>
#include <utility>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/GuideTiming.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/PerAccount.h"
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
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/GuildLists.h"
#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"
#include "Classes/UI/Territory/TerritoryEnrollFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Territory/TerritoryResultFrame.h"
#include "engine/scene/Scheduler.h"

using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t { TextBegins = 992762, TextCall = 992770, TextNobodyMarches = 992772, TextWatch = 992773 };

War& war() { return *War::Instance(); }

// Updates the war in the list of the guild's activities.
void refreshActivity() { ConsortiaActivityFrame::Instance()->Reflash(GuildActivityTerritory); }

// Whether the war is in this phase now. False until the timetable has arrived.
bool isNow(MSG_RESP_TERRITORY_TIME::Phase phase) {
    return war().IsTerritoryInit() && war().time().phase == phase && war().secondsLeft() > 0;
}

// --- What the player has to be told

bool isAtWar() {
    const int state = GameLogic::Instance()->GetState();
    return state == StateTerritory || state == StateTerritoryWatch || Screens::isShown("TerritoryFrame");
}

// What the player still has to be told, once: the result of a war, or that one has begun.
struct Pending {
    bool resultWaits = false;
    bool warCalls = false;
};
PerAccount<Pending> pending;

// Like `callToWar`, returns whether there was something to show.
bool showResult() {
    const bool waits = std::exchange(pending->resultWaits, false);
    if (!waits || !war().result().userId) return false;
    TerritoryResultFrame::Instance()->Show();
    return true;
}

bool callToWar() {
    const bool waits = std::exchange(pending->warCalls, false);
    if (!waits || war().time().phase != War::Fights || isAtWar()) return false;
    Alerts::ask(AlertTerritoryWar);
    return true;
}

// Whether guides have to wait: for a result, for the call to a war, or for the last minutes of a war.
bool isUrgent() {
    constexpr int lastMinutes = 5 * 60;
    const bool isAlmostOver = isNow(War::Fights) && war().secondsLeft() < lastMinutes;
    return pending->resultWaits || pending->warCalls || (Guild::isMember() && isAlmostOver);
}

// --- Messages

// Shows the reward that has arrived, and updates the screens that offer it.
void handleReward(const MSG_RESP_TERRITORY_REWARD& m) {
    // The number of rewards is read first, since `Server_RespTerritoryReward` deletes it.
    const ItemInfo parcels{.id = territoryTables().territoryRankingItem(), .count = war().time().reward};
    war().Server_RespTerritoryReward(m);
    refreshActivity();
    TerritoryResultFrame::Instance()->Refresh();
    if (!m.result && parcels.count) GetRewardFrame::Instance()->ShowParcels({parcels});
}

void handleResult(const MSG_RESP_TERRITORY_RESULT& m) {
    const bool wasThere = isAtWar();
    const bool isOnFreeHill =
        GameLogic::Instance()->GetState() == StateGuildDomain && !Screens::isWindowOpen();
    war().RespTerritoryResult(m);
    pending->resultWaits = true;
    if (wasThere) {
        for (const char* screen : {"TerritoryRankFrame", "EventHelpFrame"}) Screens::close(screen);
        TerritoryBattleWatchFrame::Instance()->NotifyTerritoryEnd();
    }
    if (wasThere || isOnFreeHill)  // `CheckNotify` only opens windows in the town
        showResult();
    else
        playerNotices->CheckNotify();
}

// If the player's guild has begun to fight since the last timetable, or fights already when he logs in, he is
// called to the war, unless he is there.
void handleTime(const MSG_RESP_TERRITORY_TIME& m) {
    const bool fought = war().IsTerritoryInit() && war().time().phase == War::Fights;
    war().Server_RespTerritoryTime(m);
    if (!fought && m.phase == War::Fights && !isAtWar()) {
        if (GameLogic::Instance()->GetState() != StateMainCity)
            scrollingNotices->callOut(GetTextInfo(TextBegins));
        pending->warCalls = true;
        playerNotices->CheckNotify();
    }
    TerritoryResultFrame::Instance()->Refresh();
    refreshActivity();
}

// Lets the war handle a message, and then updates the list of activities.
template <class Record>
void passOn(void (War::*handler)(const Record&)) {
    Messages::on<Record>([=](const Record& m) {
        (war().*handler)(m);
        refreshActivity();
    });
}

void handleMessages() {
    Messages::on<MSG_RESP_TERRITORY_TIME>(handleTime);
    Messages::on<MSG_RESP_TERRITORY_RESULT>(handleResult);
    Messages::on<MSG_RESP_TERRITORY_REWARD>(handleReward);
    passOn(&War::Server_RespTerritoryEnroll);
    passOn(&War::RespTerritoryEnter);
    passOn(&War::RespTerritoryLineUp);
    passOn(&War::RespTerritoryLineupPetinfo);
    passOn(&War::RespTerritorySetLineUp);
    passOn(&War::RespTerritoryMove);
    passOn(&War::RespTerritoryRally);
    passOn(&War::RespTerritoryUpdateLineup);
    passOn(&War::RespTerritoryUpdateFort);
    passOn(&War::RespTerritoryWatch);
    passOn(&War::RespTerritoryHeroAddAttr);
    passOn(&War::RespTerritoryFortInfo);
    passOn(&War::RespTerritorySelfArmyStatus);
    Messages::on<MSG_RESP_TERRITORY_CONSORTIA_RANK>([](auto& m) {
        war().Server_RespTerritoryConsortiaRank(m);
        TerritoryRankFrame::Instance()->RespTerritoryConsortiaRank(m);
    });
    Messages::on<MSG_RESP_TERRITORY_BATTLEFIELD_RANK>([](auto& m) {
        if (m.result == m.NotNow) say(Texts::NotNow);
        TerritoryRankFrame::Instance()->RespBattleFieldRank(m);
    });
}

// --- The town, and the question that calls the player to a war

std::string timeLeft() { return FormateTimeTrim(war().secondsLeft(), FormateMinutes); }

// The icon while the guild fights.
CityIcon warIcon() {
    const bool hasSeenMap = war().round() > 0;
    return {.shown = Guild::isMember() && isNow(War::Fights), .time = timeLeft(), .news = !hasSeenMap};
}

// The icon while guilds can enrol. The town calls this once a second, so the timetable is requested soon
// after a login.
CityIcon enrolmentIcon() {
    if (!Guild::isMember()) return {};
    if (!war().IsTerritoryInit()) war().MyRequestTerritoryTime();
    return {.shown = isNow(War::Enrols), .time = timeLeft()};
}

void addIcons() {
    constexpr const char* picture = "ui/res/main/club.png";
    const auto open = [] { Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory}); };
    City::addIcon({.name = "TerritoryWarCanvas", .picture = picture, .open = open, .state = warIcon});
    City::addIcon({.name = "TerritoryCanvas", .picture = picture, .open = open, .state = enrolmentIcon});
}

// Returns the question. A player without a hero who can fight is led from the open map to his heroes, and
// from elsewhere to the map, where he can watch.
std::string callText() {
    if (TerritoryFormationFrame::hasEligibleHero()) return GetTextInfo(TextCall);
    return GetTextInfo(TerritoryFrame::Instance()->IsShow() ? TextNobodyMarches : TextWatch);
}

// Called when the player agrees to go to the war.
void followCall() {
    constexpr double aLook = 60;  // seconds
    TerritoryFrame* map = TerritoryFrame::Instance();
    if (!map->IsShow()) return war().GotoTerritoryWorld();
    tapOn(map->get("HomeCanvas"));
    if (GameLogic::Instance()->GetState() != StateMainCity)
        GameLogic::Instance()->SetGameState(StateMainCity);
    GuideTiming::keepQuietFor(aLook);
    Screens::show("HeroFrame");
}

// --- Screens

void addScreens() {
    Screens::add("TerritoryFrame", [] { return TerritoryFrame::Instance(); });
    Screens::add("TerritoryFormationFrame", [] { return TerritoryFormationFrame::Instance(); });
    Screens::add("TerritoryBattleWatchFrame", [] { return TerritoryBattleWatchFrame::Instance(); });
    Screens::add("TerritoryRankFrame", [] { return TerritoryRankFrame::Instance(); });
    Screens::add("TerritoryEnrollFrame", [] { return TerritoryEnrollFrame::Instance(); });
    Screens::add("TerritoryResultFrame", [] { return TerritoryResultFrame::Instance(); });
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

void updateScreens() {
    PlayerHub::on(PlayerHub::Tick::Territory, [](float seconds) {
        const int before = war().round();
        war().Update(seconds);
        TerritoryFrame::Instance()->Update(seconds);
        TerritoryBattleWatchFrame::Instance()->Update(seconds);
        // In a new round, dead heroes live again.
        if (before && war().round() > before) TerritoryFormationFrame::Instance()->ReviveDeadHeros();
    });
    engine::Scheduler::schedule(engine::bind(TerritoryFrame::Instance(), &TerritoryFrame::repositionSprite));
}

}  // namespace

void InstallTerritoryScreens() {
    addScreens();
    addIcons();
    handleMessages();
    followWar();
    Notices::on(Notices::ClubWar, [] { return showResult() || callToWar(); });
    GuideTiming::waitWhile(isUrgent);
    Alerts::text(AlertTerritoryWar, [](const AlertArgs&) { return callText(); });
    Alerts::ok(AlertTerritoryWar, [](const AlertArgs&) { followCall(); });
    updateScreens();
    SceneHub::get().squares[StateTerritory] = [](engine::Point, const CellTypeInfo* square) {
        TerritoryFormationFrame::Instance()->SendHero(square);
    };
    BattleHub::get().modes[StateTerritoryWatch].finishAttack = [] {
        TerritoryBattleWatchFrame::Instance()->FinishAttack();
    };
    addTerritoryActivity();
}
