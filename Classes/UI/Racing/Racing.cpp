// Installs the screens of races, and handles their messages.
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextPlacesChanged = 34142,
    TextPayForRivals = 34202,
    TextFriendHasNobody = 37250,
    TextFriendRaces = 37251,
    TextRivalMovedOn = 60318,
    TextRivalRaces = 60319
};

bool inCity() { return GameLogic::Instance()->GetState() == StateMainCity; }

void RespRacingInfo(const MSG_RESP_NEW_RACING_INFO& m) {
    playerRacing->take(m);
    RacingFrame* screen = RacingFrame::Instance();
    const bool hasOpenedAnother = FrameManager::Instance()->IsShowPop() && !screen->IsShow();
    if (!inCity() || !screen->isWaitedFor() || hasOpenedAnother || Screens::isShown("NobilityUpLevelFrame"))
        return screen->stopWaiting();
    StepManager* guides = StepManager::Instance();
    if (guides->IsRunning() && !guides->IsRunning(Guide::Racing)) guides->Pause();
    screen->Show(m);
}

void RespRacingBattle(const MSG_RESP_NEW_RACING_BATTLE& m) {
    using Answer = MSG_RESP_NEW_RACING_BATTLE;
    playerRacing->battle = m;
    switch (Answer::Result(m.result)) {
        case Answer::Granted:
            if (!inCity() || !RacingFrame::Instance()->IsShow()) return;  // the player has left since
            BattleHub::get().reportId = m.report;
            GameLogic::Instance()->SetGameState(StateArena);
            return;
        case Answer::RivalHasMoved: return say(TextRivalMovedOn);
        case Answer::RivalFights: return say(TextRivalRaces);
        case Answer::PlaceHasMoved: say(TextPlacesChanged); return RequestRacingInfo(RacingInfo);
        case Answer::Rests: return say(Texts::NotJustYet);
    }
}

void RespFriendRacingInfo(const MSG_RESP_FRIEND_NEW_RACING_INFO& m) {
    // If the player has closed the panel of friends, he no longer waits for this race.
    if (!inCity() || !Screens::isPanelOpen()) return;
    playerRacing->friendInfo = m;
    BattleHub::get().reportId = 0;
    using Friend = MSG_RESP_FRIEND_NEW_RACING_INFO;
    switch (Friend::Result(m.result)) {
        case Friend::Stands: GameLogic::Instance()->SetGameState(StateFriendRacing); return;
        case Friend::HasNobody: return say(TextFriendHasNobody);
        case Friend::Races: return say(TextFriendRaces);
    }
}

void handleAnswers() {
    Messages::on<MSG_RESP_NEW_RACING_INFO>(RespRacingInfo);
    Messages::on<MSG_RESP_NEW_RACING_BATTLE>(RespRacingBattle);
    Messages::on<MSG_RESP_FRIEND_NEW_RACING_INFO>(RespFriendRacingInfo);
    Messages::on<MSG_RESP_NEW_RACING_REWARD_INFO>([](auto& m) {
        playerRacing->reward = m;
        playerRacing->rewardWaits = true;
        RacingFrame::Instance()->ShowReward();
    });
    Messages::on<MSG_RESP_NEW_RACING_ADD_NUM>([](auto& m) {
        constexpr uint32_t most = 255;  // as in `MSG_RESP_NEW_RACING_INFO`, which has one byte for it
        GetMainPlayer()->racingNum = int(std::min(m.left, most));
        RacingFrame::Instance()->UpdateRacingNum(m);
        if (SelfScene* hill = SceneManager::GetInstance()->GetSelfScene())
            hill->UpdateRacingFight(GetMainPlayer()->GetRacingBuilding());
    });
    // The race may begin.
    Messages::on(1763, [] { ArenaFrame::Instance()->RespRacingBegin(); });
    // A fight was prepared.
    Messages::on(2050, [] {
        if (inCity()) GameLogic::Instance()->SetGameState(StateArena);
    });
    // A part of a fight: nothing to do.
    Messages::on(2051, [] {});
}

void connectMap() {
    for (auto [state, status] : {std::pair(StateArena, ArenaFrame::AttackIsPlaced),
                                 {StateFriendRacing, ArenaFrame::AttackIsPlaced},
                                 {StateRacingSetup, ArenaFrame::DefenceIsPlaced},
                                 {StateArenaReplay, ArenaFrame::Replays}})
        FrameManager::Instance()->onState(state, [status = status] { ArenaFrame::Instance()->Show(status); });
    for (auto state : {StateArena, StateFriendRacing, StateRacingSetup})
        SceneHub::get().squares[state] = [](engine::Point at, const CellTypeInfo* square) {
            ArenaFrame::Instance()->SendHero(at, square);
        };
    BattleHub::get().arenaFights = [] {
        const int status = ArenaFrame::Instance()->status();
        return status == ArenaFrame::Fights || status == ArenaFrame::Over;
    };
    VideoFileManager::Instance()->ReplayBack[VideoOfRacing] = [](int result) {
        RacingFrame::Instance()->ReplayBack(result);
    };
}

void answerQuestions() {
    FormationAlertFrame::on(FormationArena, {.save = [] { ArenaFrame::Instance()->CheckFormation(); },
                                             .leave = [] { ArenaFrame::Instance()->goHome(); }});
    FormationAlertFrame::on(FormationRacing, {.save = [] { RacingSetting::Instance()->UpdateData(); },
                                              .leave = [] { RacingSetting::Instance()->BackFrame(); }});
    Alerts::text(AlertContestRests, [](const AlertArgs&) { return Player_Racing::openingText(); });
    Alerts::text(AlertRivalsForSparks, [](const AlertArgs&) {
        return engine::formatText(GetTextInfo(TextPayForRivals),
                                  arenaTables().GetRacingConfig().PayRefreshPrice);
    });
    for (int kind : {AlertRivalsForSparks, AlertOtherRivals})
        Alerts::ok(kind, [](const AlertArgs&) {
            RacingFrame::Instance()->RefreshEnemy();
            return true;  // the window opens again
        });
    PaidActions::on(PayRacingInfo, [](const PaidArgs&) { RequestRacingInfo(RacingFreeRefresh); });
}

}  // namespace

void InstallRacingScreens() {
    ExitFrame::onOk(AskStartFight, [](const ExitFrame::Values&) { ArenaFrame::Instance()->StartFight(); });
    Screens::add("RacingFrame", [] { return RacingFrame::Instance(); });
    Screens::add("RacingSetting", [] { return RacingSetting::Instance(); });
    Screens::add("ArenaFrame", [] { return ArenaFrame::Instance(); });
    HeroNews::dressedAnew.listen([] { RacingSetting::Instance()->Reset(); });

    handleAnswers();

    PlayerHub::on(PlayerHub::Tick::Racing, [](float seconds) {
        playerRacing->update(seconds);
        RacingFrame::Instance()->Update(seconds);
    });
    PlayerHub::onRefreshUI([](float seconds) { ArenaFrame::Instance()->Update(seconds); });

    connectMap();
    answerQuestions();
}
