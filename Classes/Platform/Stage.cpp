// Begin reading at `tick`, which runs every frame, and at `tickLoggedIn`, which it calls once the player is
// logged in.
#include "Classes/Platform/device/Stage.h"

#include <algorithm>
#include <utility>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/Connection.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Net/Changes.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/actions/Actions.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/render/TileFade.h"
#include "engine/scene/Director.h"

namespace {

// Milliseconds.
constexpr double Second = 1'000;
constexpr double LongestPause = 48'928;     // between two ticks; after a longer one the game logs in again
constexpr double KeepAliveEvery = 30'000;   // between two keep-alive messages
constexpr double KeepAliveAnswer = 10'000;  // how long the answer to one may take
constexpr double LongestIdle = 1'800'000;   // without a touch: half an hour
constexpr double LoginAnswer = 5'000;       // how long each answer may take before the login is complete
constexpr double AIEvery = 198;             // between two calls of `StageHub::ai`

constexpr float MapFadeSeconds = 1.2f;
constexpr int MapFadeRows = 8;  // of the tiles that vanish one by one
constexpr int MapFadeTag = 10000;
constexpr float UpdateFileSeconds = 0.5f;  // between two looks at the files that an update loads
constexpr int BeforeOtherTouches = -999;

enum : uint32_t { TextTryAgain = 551, TextWait = 31639 };

// Whether an alert is open that stops the game.
bool isStoppedByAlert() {
    AlertFrame& alert = *AlertFrame::Instance();
    if (!alert.IsShow()) return false;
    const int kind = alert.kind();
    return kind == AlertConnectionLost || kind == AlertNoConnection || kind == AlertNoAnswer ||
           kind == AlertIdle || kind == AlertConnectionLostOutside;
}

// Calls the functions up to the first that returns true.
bool anyReturnsTrue(const std::vector<std::function<bool()>>& functions) {
    return std::any_of(functions.begin(), functions.end(), [](const auto& function) { return function(); });
}

bool isDisconnected() { return g_GameSrvConnetState == LinkConnecting || g_GameSrvConnetState == LinkLost; }

void forgetLoginServers() { GameLogic::Instance()->SetConSrvStep(ConnectNone, GameLogic::ForgetServers); }

void RespActive(const MSG_RESP_ACTIVE& m) { Stage::Instance()->SetServerTime(m.clock, m.clock2); }

}  // namespace

Stage* Stage::Instance() {
    static Stage* stage = new Stage;
    return stage;
}

Stage::Stage() {
    m_now = engine::Time::now();
    _resetAllTime();
    engine::KeyDispatcher::add(this);
    Messages::on<MSG_RESP_ACTIVE>(RespActive);
}

// --- Scene

void Stage::onEnter() {
    Node::onEnter();
    constexpr bool swallows = false;  // only notes the time of touches
    engine::TouchDispatcher::add(this, BeforeOtherTouches, swallows);
    m_now = engine::Time::now();
    _resetAllTime();
    schedule(bind(this, &Stage::_repositionSprite));
}

void Stage::onExit() {
    engine::TouchDispatcher::remove(this);
    unschedule(bind(this, &Stage::_repositionSprite));
    Node::onExit();
}

bool Stage::touchBegan(engine::Touch*) {
    m_lastTouch = engine::Time::now();
    return false;
}

void Stage::SetMap(engine::Node* map) {
    if (m_oldMap) finishReplaceMap();
    removeChildren(false);
    if (map) addChild(map);
}

void Stage::ReplaceMap(engine::Node* map, engine::Callback<void()> finished) {
    if (m_oldMap) finishReplaceMap();
    engine::Node* old = children().empty() ? nullptr : children().front();
    if (old == map) return finished();
    addChild(map);
    if (!old) return finished();

    m_oldMap = old;
    m_mapReplaced = finished;
    reorder(old, 1);  // above the new map
    const engine::Size window = engine::Director::winSize();
    const int columns = int(MapFadeRows * window.width / window.height);
    old->run(engine::Sequence::create(engine::TileFade::create(MapFadeSeconds, columns, MapFadeRows),
                                      engine::Call::create(bind(this, &Stage::finishReplaceMap))))
        ->setTag(MapFadeTag);
}

void Stage::finishReplaceMap() {
    // The old map may be shown again, so it has to be whole, and keeps its running actions.
    engine::Ptr<engine::Node> old = std::exchange(m_oldMap, nullptr);
    old->stopActions(MapFadeTag);
    old->setMask(nullptr);
    removeChild(old, false);
    old->setZ(0);
    std::exchange(m_mapReplaced, nullptr)();
}

// --- Tick

void Stage::_repositionSprite(float dt) {
    tick(dt);
    updateJava();
}

void Stage::tick(float dt) {
    GameLogic& logic = *GameLogic::Instance();
    constexpr bool allStages = false;
    if (!logic.IsInited()) return logic.DoInit(allStages);
    // This is the screen of `StateAccountLogin`, which only lasts until the next tick.
    if (Screens::isShown("VekLoginFrame")) {
        logic.SetGameState(StateLogin);
        return;
    }

    m_now = engine::Time::now();
    m_sinceTick = 0;
    m_secondPassed = false;
    if (isStoppedByAlert()) return stop();
    if (m_loginPending && !AlertFrame::Instance()->IsShow()) {
        m_loginPending = false;
        forgetLoginServers();
        logic.LoginByAccount();
        return stop();
    }
    const bool goesOn = GetMainPlayer()->IsLogined() ? tickLoggedIn(dt) : tickLoggedOut();
    if (!goesOn) return stop();

    logic.Update(dt);
    if (IsVelmoraVersion()) LoginFrame::Instance()->CheckVelmora();
    countDown();
    m_lastTick = m_now;
    StageHub& hub = StageHub::get();
    if (m_interlude && hub.interlude) hub.interlude(dt);
    AuthManager::Instance()->HearbeatBindAccount(dt);

    NetMessage& net = *NetMessage::Instance();
    RequestLock::advance(dt);
    net.ProcessConnect();
    if (m_listen) {
        if (m_secondPassed) net.CheckWeakNet(int(m_sinceTick));
        // After a long frame more messages wait: one is handled for each 1/30 s, up to three.
        net.NetMessageProcess(std::clamp(int(m_sinceTick * 30 / Second), 1, 3));
    }
    FrameManager::Instance()->LoadFrameData();
}

bool Stage::tickLoggedIn(float dt) {
    Player& player = *GetMainPlayer();
    player.DoVerifyPurchaseBack();
    m_sinceTick = m_now - m_lastTick;
    if (!checkConnection()) return false;

    StageHub& hub = StageHub::get();
    const double sinceSecond = m_now - m_lastSecond;
    if (sinceSecond >= Second) {
        const float seconds = float(sinceSecond / Second);
        player.Update(seconds);
        if (auto* owner = Owners::get(gameState(GameLogic::Instance()->GetState()).ticks))
            owner->update(seconds);
        hub.everySecond(seconds);
        m_lastSecond = m_now;
        m_secondPassed = true;
    }
    // In accelerated battles countdowns are updated in each frame, else once a second.
    if (m_battle.speedUp > 1)
        player.UpdateUI(dt);
    else if (m_secondPassed)
        player.UpdateUI(float(sinceSecond / Second));

    const bool isLate = !isServerSilent() && isAnswerLate(m_lastAlive);
    if (m_now - m_lastAlive >= KeepAliveEvery || isLate) requestKeepAlive();
    runBattle(dt);
    if (m_secondPassed && m_guidesWait && !StepManager::Instance()->isResting()) g_bDoCheckNotify = true;
    if (g_bDoCheckNotify) checkNotices();
    return true;
}

bool Stage::isServerSilent() const { return m_awaitsAnswer || isDisconnected(); }

void Stage::requestKeepAlive() {
    if (m_awaitsKeepAlive || isDisconnected()) return;
    m_awaitsKeepAlive = m_awaitsAnswer = true;
    RequestActive();
    m_lastAlive = m_now;
}

bool Stage::checkConnection() {
    if (isDisconnected()) m_awaitsAnswer = false;  // the answer may be lost
    if (m_sinceTick >= LongestPause) {
        engine::note("connection: given up after a pause of %d s", int(m_sinceTick / Second));
        loginLater();
        return false;
    }
    // After a long frame, the answer may not have been read yet.
    const bool isAnswerLate = m_awaitsKeepAlive && m_now - m_lastAlive >= m_sinceTick + KeepAliveAnswer;
    if (isAnswerLate && g_GameSrvConnetState != LinkLost) {
        engine::note("connection: the server is silent");
        const bool mayResume = g_WeakNetSwitch && g_GameSrvConnetState == LinkUp;
        if (!mayResume) {
            reload(AlertConnectionLost);
            return false;
        }
        RespConnectClose();  // the player stays logged in while the game connects anew
        m_awaitsKeepAlive = false;
        m_lastAlive = m_now;
    }
    if (m_now - m_lastTouch >= LongestIdle) {
        engine::note("connection: closed, since the player was idle for half an hour");
        NetMessage::Instance()->CloseConnect();
        reload(AlertIdle);
        return false;
    }
    return true;
}

void Stage::reload(int alert) {
    GameLogic::Instance()->ReloadGame();
    forgetLoginServers();
    AlertFrame::Instance()->Show(alert);
}

void Stage::loginLater() {
    GameLogic::Instance()->ReloadGame();
    m_loginPending = true;
}

void Stage::runBattle(float dt) {
    StageHub& hub = StageHub::get();
    const int state = GameLogic::Instance()->GetState();
    const BattleKind kind = gameState(state).battle;
    if (auto& battle = hub.battles[size_t(kind)]; battle.step)
        m_battle.run(kind, battle, state == StateCoopRoom ? hub.coop : nullptr, dt);

    if (kind != BattleKind::Replay && m_now - m_lastAI >= AIEvery) {
        hub.ai(float((m_now - m_lastAI) / Second));
        m_lastAI = m_now;
    }
    if (m_battle.speedUp != m_reportedSpeed && state != StateRaidReplay) {
        m_reportedSpeed = m_battle.speedUp;
        hub.speedUp(m_reportedSpeed);
    }
}

void Stage::showNext() {
    if (g_bDoCheckNotify && GetMainPlayer()->IsLogined()) checkNotices();
}

void Stage::checkNotices() {
    if (m_ledToMenu && GameFrame::Instance()->isMenuOpen()) return;
    if (FrameManager::Instance()->isWindowClosing()) return;  // the end of the animation calls `showNext`
    m_ledToMenu = false;
    g_bDoCheckNotify = false;
    if (g_bKeepQuiet || FrameManager::Instance()->IsShowPop()) return;
    constexpr bool mayLookAtQueue = false;  // `checkDelayStep` looks at the queue below
    StepManager::Instance()->checkStep(mayLookAtQueue);
    playerNotices->CheckNotify();
    m_guidesWait = StepManager::Instance()->isResting();
    if (!m_guidesWait) StepManager::Instance()->checkDelayStep();
}

bool Stage::tickLoggedOut() {
    _resetAllTime();
    if (VersionManager::Instance()->isUpdating()) m_connectTime = m_now;  // the player may take his time
    if (!m_connected || AlertFrame::Instance()->IsShow() || m_now - m_connectTime <= LoginAnswer) return true;
    engine::note("login: no answer for %d s, it begins again", int(LoginAnswer / Second));
    SetConnected(false);
    loginLater();
    return false;
}

void Stage::StartReconnectCountdown(uint8_t seconds) {
    m_reconnectTime = seconds;
    m_lastCount = engine::Time::now();
    showCountdown();
}

void Stage::countDown() {
    AlertFrame& alert = *AlertFrame::Instance();
    const bool isAsking = alert.isOpenFor({AlertWaitAndRetry});
    if (!isAsking || m_reconnectTime == 0 || m_now - m_lastCount < Second) return;
    --m_reconnectTime;
    m_lastCount = m_now;
    showCountdown();
}

void Stage::showCountdown() {
    AlertFrame& alert = *AlertFrame::Instance();
    const bool waits = m_reconnectTime > 0;
    const std::string ok = GetTextInfo(Texts::Ok);
    alert.SetGrayBtn(waits);
    alert.SetTip(GetTextInfo(waits ? TextWait : TextTryAgain));
    alert.SetBtnLabel(waits ? nameAndCount(ok, m_reconnectTime) : ok);
}

void Stage::updateJava() {
    updateJavaAnswers([](JavaAnswers& answers) {
        const GameServer& server = NetMessage::Instance()->gameServer;
        const Player& player = *GetMainPlayer();
        answers.gameState = GameLogic::Instance()->GetState();
        answers.playerName = player.GetName();
        answers.userId = player.GetUserId();
        answers.accessKey = AuthManager::Instance()->GetAccessKey();
        answers.gameServer = server.address;
        answers.gameServerPort = server.port;
        answers.writablePath = engine::writablePath();
    });
}

void Stage::_resetAllTime() {
    m_lastAlive = m_lastTick = m_lastTouch = m_lastSecond = m_lastAI = m_now;
    m_awaitsKeepAlive = m_awaitsAnswer = false;
}

void Stage::stop() {
    _resetAllTime();
    _stopLoadGame();
}

// --- Work that goes on for several frames

void Stage::LoadGame() { schedule(bind(this, &Stage::_loadGame)); }

void Stage::_loadGame(float) {
    if (!GameLogic::Instance()->LoadGame()) return;
    unschedule(bind(this, &Stage::_loadGame));
    PlatformImpl::getInstance()->RegistSDKUid(int(GetMainPlayer()->GetUserId()));
    showNext();
}

void Stage::_stopLoadGame() {
    unschedule(bind(this, &Stage::_loadGame));
    AudioManager::Instance()->StopAllBackgroundAudio();
    AudioManager::Instance()->StopAllEffectAudio();
}

void Stage::UpdateGame() { schedule(bind(this, &Stage::_updateGame), UpdateFileSeconds); }

void Stage::_updateGame(float) {
    if (VersionManager::Instance()->UpdateFile()) unschedule(bind(this, &Stage::_updateGame));
}

// --- Messages

void Stage::SetConnected(bool connected) {
    if (connected) m_connectTime = engine::Time::now();
    m_connected = connected;
    ReSetBattleFrameCount();
}

void Stage::SetServerTime(uint32_t clock, uint32_t chatClock) {
    GetMainPlayer()->SetServerTime(clock, chatClock);
    m_awaitsKeepAlive = m_awaitsAnswer = false;
}

// --- Back key

namespace {

// Folds the side panels and the menus of the town. Returns whether one was open.
bool foldPanels() {
    const bool wasPanelOpen = Screens::isPanelOpen();
    GameFrame* town = GameFrame::Instance();
    if (!town) return wasPanelOpen;
    town->UnExpandAll();
    return town->foldMenus() || wasPanelOpen;
}

// Closes the small window inside the front window, or else the front window. Returns false if neither may be
// closed, as in battles.
bool closeFront() {
    const int state = GameLogic::Instance()->GetState();
    if (!GetMainPlayer()->IsLogined() || gameState(state).battle != BattleKind::None) return false;
    BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
    // The player leaves the line-up only by its own buttons, which ask about unsaved changes.
    if (!front || front == Screens::get("HeroTeamFrame")) return false;
    if (!InnerPop::hideLast(front->layout()->GetRoot())) front->onBackKey();
    return true;
}

}  // namespace

void Stage::keyBackClicked() {
    if (!GameLogic::Instance()->IsInited()) return;
    StepManager& guide = *StepManager::Instance();
    StageHub& hub = StageHub::get();
    if (AlertFrame::Instance()->IsShow() || std::ranges::any_of(hub.reports, Screens::isShown) ||
        Interlude::isClosingWindow() || anyReturnsTrue(hub.backKeyBlocks))
        return;
    if (ExitFrame::Instance()->IsShow()) return ExitFrame::Instance()->onBackKey();
    // A running guide needs the windows that it has opened: the back key only taps a close button to which
    // the guide points. If only help is shown, the key closes it.
    if (guide.IsRunning()) return guide.GetCurGuideSub() ? guide.tapCloseButton() : void(guide.Pause());
    if (foldPanels() || anyReturnsTrue(hub.backKeys) || closeFront()) return;
    // Asks whether to leave the game. The front window is hidden meanwhile, and shown again afterwards.
    ExitFrame::Instance()->Show(AskQuitGame, {},
                                dynamic_cast<FormBase*>(FrameManager::Instance()->GetFrontFrame()));
}
