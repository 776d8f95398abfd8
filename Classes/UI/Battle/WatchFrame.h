// The screen over a battle in which the player's own town is attacked, and he only watches. The phases: a
// moment to look around, the battle against the clock, the server's result, and the rewards.
#pragma once

#include "Classes/Battle/BattleHub.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

enum E_DefensiveBattleStatus {
    WatchPrepare = 0,  // the player looks around; then `requestAttackers` is called
    WatchBattle = 1,
    WatchWaitingStatus = 2,  // for the server's result
    WatchWaitReward = 3,     // for the server's rewards
    WatchBattleDelay = 4,    // a pause; then `BattleDelayEnd` is called
    WatchReward = 5,         // the rewards are shown; then `ShowRewardDone` is called
    WatchBattleReport = 6,   // the report is open
};

class WatchFrame : public PlayerInfoFrame, public BattleScreen {
public:
    // Called once a second, and in every frame while the battle is speeded up.
    void Update(float seconds);
    // With `now`, the player ends the battle, and waits for its result. Otherwise he returns to his town.
    void EndBattle(bool now);
    virtual void ReturnHome();

    E_BattleStatus GetStatus() const override;
    void BattleBegin(int attackers) override;
    void MonsterSoldierDead(uint16_t kind) override { attackerDied(LostSoldier, kind); }
    void MonsterHeroDead(uint16_t hero) override { attackerDied(LostHero, hero); }
    void CheckFinishAttack() override;
    void RequestFinishBattle() override;

    // The phase; before the first one `BattleCourse::NotBegun`.
    E_DefensiveBattleStatus status() const { return E_DefensiveBattleStatus(m_course.phase()); }

protected:
    WatchFrame(std::string layout, E_Game_State state);  // `state`: the game state of its battles
    void _initUI() override;
    void _setText() override;
    void _initData() override;

    bool isPlaying() const;  // whether the screen is shown, and its battle is being played
    void SetStatus(E_DefensiveBattleStatus status);
    // Begins with the moment to look around, for the first battle or another one.
    void prepare();
    void finish();  // stops the battle, before the report opens

    virtual std::string battleName() const = 0;
    // The mode sets the phase `WatchBattle` in this function, or when the attackers have arrived.
    virtual void requestAttackers() = 0;
    virtual void BattleDelayEnd() = 0;
    virtual void ShowRewardDone() = 0;
    // Whether dead attackers are reported to the server in this game state.
    virtual bool reportsDeaths(int state) const { return state == m_state; }

    BattleCourse m_course;
    GuardianPanel m_guardian;

private:
    void attackerDied(E_BattleLoss kind, uint16_t id);
    bool mayEnd() const;  // whether the player can end the battle, or leave

    E_Game_State m_state;
    int m_attackersLeft = 0;       // how many attackers from the server are still alive
    bool m_finishPending = false;  // the connection was lost when the battle should have ended
};
