// The root of the one scene and the only place where time passes: its tick drives start-up, the connection,
// the model, the battles and the screens.
#pragma once

#include "Classes/Platform/device/BattleClock.h"
#include "engine/base/Callback.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Node.h"
#include "engine/scene/Touch.h"

class Stage : public engine::Node, public engine::KeyDelegate, public engine::TouchDelegate {
public:
    static Stage* Instance();

    // Network polling; on from the first connect.
    void SetListenNet(bool on) { m_listen = on; }
    // A connection is up but nobody is logged in yet: it must answer within 5 seconds. Resets the battle step
    // budget.
    void SetConnected(bool connected);
    // Counts down in the alert that asks the player to wait before the next login.
    void StartReconnectCountdown(uint8_t seconds);

    // Run every frame until the game controller, or the file update, is done. Nothing when already running.
    void LoadGame();
    void UpdateGame();

    // Battles: 1, 2 or 4 times as fast.
    void SetSpeedUp(int factor) { m_battle.speedUp = factor; }
    int GetSpeedUp() const { return m_battle.speedUp; }
    // Battle steps that the server still allows; without a budget all run.
    void SetBattleFrameCount(int steps) { m_battle.stepBudget = steps; }
    int GetBattleFrameCount() const { return m_battle.stepBudget; }
    void ReSetBattleFrameCount() { m_battle.stepBudget = BattleClock::Unlimited; }
    // Drops the fraction of a step that the last tick left over.
    void ResetAITime() { m_battle.reset(); }

    // Any message is a sign of life.
    void SetRequestActive() { m_awaitsKeepAlive = false; }
    void requestKeepAlive();  // now, for who wants to know whether the server is there
    bool isServerSilent() const;
    void SetServerTime(uint32_t first, uint32_t second);

    // A "Let's go" leads to a menu of the town or to a house's buttons: news mustn't cover it, and wait until it
    // closes.
    void LedToMenu() { m_ledToMenu = true; }

    // The interlude is updated every tick while it plays.
    void PlayInterludeFrame(bool playing) { m_interlude = playing; }

    // Puts another map, or none, on the stage. The old one waits as it is; it may come back.
    void SetMap(engine::Node* map);
    // The same, but the old one crumbles away first, for 1.2 s; then `finished` is called.
    void ReplaceMap(engine::Node* map, engine::Callback<void()> finished);

    void onEnter() override;
    void onExit() override;
    void keyBackClicked() override;
    bool touchBegan(engine::Touch* touch) override;

private:
    Stage();

    void _repositionSprite(float dt);
    void tick(float dt);
    bool tickLoggedIn(float dt);
    bool tickLoggedOut();
    bool checkConnection();
    void runBattle(float dt);
    void checkNotices();
    void countDown();
    void showCountdown();
    void tellJava();

    void _resetAllTime();
    void _stopLoadGame();
    void stop();
    void reload(int alert);
    void _loadGame(float);
    void _updateGame(float);
    void finishReplaceMap();

    BattleClock m_battle;
    int m_toldSpeed = 1;

    bool m_listen = false;
    bool m_awaitsKeepAlive = false;  // a keep-alive is out, and nothing has come since
    bool m_reloadPending = false;    // log in again as soon as no alert is shown
    bool m_interlude = false;
    bool m_ledToMenu = false;
    bool m_guidesWait = false;  // for the player to have had some minutes of his own
    bool m_connected = false;
    uint8_t m_reconnectTime = 0;  // seconds until the player may try again

    // Milliseconds of the engine's clock.
    double m_now = 0, m_connectTime = 0, m_lastTick = 0, m_lastAlive = 0, m_lastTouch = 0, m_lastSecond = 0,
           m_lastAI = 0, m_lastCount = 0;
    // Of this tick: its length, and whether the once-a-second step ran.
    double m_frame = 0;
    bool m_second = false;

    engine::Ptr<engine::Node> m_oldMap;
    engine::Callback<void()> m_mapReplaced;
};
