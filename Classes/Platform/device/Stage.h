// The root of the scene. Its tick drives start-up, the connection, the model, the battles and the screens.
// Stage.cpp is in the folder above, since only that layer may include screens.
#pragma once

#include "Classes/Platform/device/BattleClock.h"
#include "engine/base/Callback.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Node.h"
#include "engine/scene/Touch.h"

class Stage : public engine::Node, public engine::KeyDelegate, public engine::TouchDelegate {
public:
    static Stage* Instance();

    // Whether messages are read from the network. The first login switches it on.
    void SetListenNet(bool on) { m_listen = on; }
    // Called with true when a server has accepted the connection, and for its answers before the login is
    // complete: if the next answer takes more than 5 seconds, the game connects anew. Resets the battle step
    // budget.
    void SetConnected(bool connected);
    // Counts down in the alert that asks the player to wait before the next login.
    void StartReconnectCountdown(uint8_t seconds);

    // Start a task that runs until it is done: `LoadGame` in every frame, `UpdateGame`, which updates the
    // game's files, every half second. Do nothing if the task is already running.
    void LoadGame();
    void UpdateGame();

    // The speed of battles: 1, 2 or 4.
    void SetSpeedUp(int factor) { m_battle.speedUp = factor; }
    int GetSpeedUp() const { return m_battle.speedUp; }
    // How many battle steps may still run; without a budget, all may.
    void SetBattleFrameCount(int steps) { m_battle.stepBudget = steps; }
    int GetBattleFrameCount() const { return m_battle.stepBudget; }
    void ReSetBattleFrameCount() { m_battle.stepBudget = BattleClock::Unlimited; }
    // Drops the fraction of a step that the last tick left over.
    void ResetAITime() { m_battle.reset(); }

    // Called for every message: the server is still there.
    void SetRequestActive() { m_awaitsKeepAlive = false; }
    void requestKeepAlive();  // sends a keep-alive message now, to check the connection
    // Whether the last keep-alive message isn't answered yet, or the connection is lost. Answers to earlier
    // requests may then still be on their way, even if other messages arrive.
    bool isServerSilent() const;
    // The server's clocks, in seconds since 1970. `chatClock` is also for pages of the publisher.
    void SetServerTime(uint32_t clock, uint32_t chatClock);

    // Called when a "Let's go" may lead to a menu of the town or a building's buttons: notices wait until
    // that menu is closed.
    void LedToMenu() { m_ledToMenu = true; }

    // Opens the notice or guide that has waited for the loading screen or a window. The next tick would open it
    // too late: the town would flash up before it.
    void showNext();

    // Whether ticks update the interlude.
    void PlayInterludeFrame(bool playing) { m_interlude = playing; }

    // Shows another map, or none. The old one stays as it is, and can be shown again.
    void SetMap(engine::Node* map);
    // As `SetMap`, but the old map first vanishes tile by tile, for 1.2 s. `finished` is called afterwards;
    // at once if no map is replaced.
    void ReplaceMap(engine::Node* map, engine::Callback<void()> finished);

    void onEnter() override;
    void onExit() override;
    void keyBackClicked() override;
    bool touchBegan(engine::Touch* touch) override;

private:
    Stage();

    void _repositionSprite(float dt);  // called every frame: calls `tick`, and updates the answers for Java
    void tick(float dt);
    // These three return false if the connection is given up: nothing else may then run in this tick.
    bool tickLoggedIn(float dt);
    bool tickLoggedOut();
    bool checkConnection();
    void runBattle(float dt);
    void checkNotices();
    void countDown();  // counts down the seconds until the next login
    void showCountdown();
    void updateJava();

    void _resetAllTime();  // restarts intervals, such as that of keep-alive messages
    void _stopLoadGame();
    // Ends the loading of the game and all sounds, and restarts intervals.
    void stop();
    // Ends the session, and shows this alert.
    void reload(int alert);
    // Ends the session, and logs in again as soon as no alert is shown.
    void loginLater();
    void _loadGame(float);
    void _updateGame(float);
    void finishReplaceMap();

    BattleClock m_battle;
    int m_reportedSpeed = 1;  // the battle speed that `StageHub::speedUp` has reported last

    bool m_listen = false;
    bool m_awaitsKeepAlive = false;  // a keep-alive was sent, and no message has arrived since
    bool m_awaitsAnswer = false;     // the last keep-alive isn't answered yet
    bool m_loginPending = false;     // set by `loginLater`
    bool m_interlude = false;        // whether ticks update the interlude
    bool m_ledToMenu = false;
    bool m_guidesWait = false;    // whether guides rested when they were last checked
    bool m_connected = false;     // set by `SetConnected`
    uint8_t m_reconnectTime = 0;  // seconds until the player may try again

    // Milliseconds of the engine's clock.
    double m_now = 0;          // at the beginning of this tick
    double m_connectTime = 0;  // when `SetConnected(true)` was called
    double m_lastTick = 0;
    double m_lastTouch = 0;
    double m_lastSecond = 0;  // when the once-a-second step last ran
    double m_lastAI = 0;      // when `StageHub::ai` was last called
    double m_lastAlive = 0;   // when the last keep-alive was sent
    double m_lastCount = 0;   // when the countdown last changed

    double m_sinceTick = 0;       // milliseconds since the last tick; 0 before the login
    bool m_secondPassed = false;  // whether the once-a-second step ran in this tick

    // While `ReplaceMap` fades a map: that map, and the function to call afterwards.
    engine::Ptr<engine::Node> m_oldMap;
    engine::Callback<void()> m_mapReplaced;
};
