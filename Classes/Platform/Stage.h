// The root of the one scene and the only place where time passes: its tick drives start-up, the connection,
// the model, the battles and the screens.
#pragma once

#include <cstdint>

class Stage {
public:
    static Stage* Instance();

    // Network polling; on from the first connect.
    void SetListenNet(bool on);
    // A connection is up but nobody is logged in yet: it must answer within 5 seconds. Resets the battle step
    // budget.
    void SetConnected(bool connected);

    // Counts down in the alert that asks the player to wait before the next login.
    void StartReconnectCountdown(uint8_t seconds);

    // Run every frame until the game controller, or the file update, is done. Nothing when already running.
    void LoadGame();
    void UpdateGame();

    // Battles: 1, 2 or 4 times as fast.
    void SetSpeedUp(int factor);
    int GetSpeedUp() const { return m_speedUp; }
    // Battle steps that the server still allows; without a budget all run.
    static constexpr int Unlimited = -9999;
    void SetBattleFrameCount(int steps) { m_stepBudget = steps; }
    int GetBattleFrameCount() const { return m_stepBudget; }
    void ReSetBattleFrameCount() { m_stepBudget = Unlimited; }
    // Drops the fraction of a step that the last tick left over.
    void ResetAITime();

    // Any message is a sign of life.
    void SetRequestActive();
    void SetServerTime(uint32_t first, uint32_t second);

    // The interlude screen is updated every tick while it plays.
    void PlayInterludeFrame(bool playing);

private:
    int m_speedUp = 1;
    int m_stepBudget = Unlimited;
};
