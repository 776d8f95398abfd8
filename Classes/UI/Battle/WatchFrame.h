// The screen over a battle in which the player's own town defends itself, and he watches: a moment to look
// around, the battle against the clock, the server's word, and what it has brought.
#pragma once

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

enum E_DefensiveBattleStatus {
    WatchPrepare = 0,
    WatchBattle = 1,
    WatchWaitingStatus = 2,  // for the server's word
    WatchWaitReward = 3,
    WatchBattleDelay = 4,
    WatchReward = 5,
    WatchBattleReport = 6,
};

class WatchFrame : public PlayerInfoFrame, public BattleScreen {
public:
    // Once a second, and every frame while it goes fast.
    void Update(float seconds);
    // True: it ends now. False: home.
    void EndBattle(bool now);
    virtual void ReturnHome();

    E_BattleStatus GetStatus() const override;
    void BattleBegin(int attackers) override;
    void MonsterSoldierDead(uint16_t kind) override { lost(0, kind); }
    void MonsterHeroDead(uint16_t hero) override { lost(1, hero); }
    void CheckFinishAttack() override;
    void RequestFinishBattle() override;

    E_DefensiveBattleStatus status() const { return E_DefensiveBattleStatus(m_course.phase()); }

protected:
    WatchFrame(std::string layout, E_Game_State state);
    void _initUI() override;
    void _setText() override;
    void _initData() override;

    bool isPlaying() const;  // shown, and its battle is the one that is played
    void SetStatus(E_DefensiveBattleStatus status);
    // Again from a moment to look around.
    void prepare();
    void finish();  // nobody fights any more, and the report follows

    virtual std::string battleName() const = 0;
    virtual void callAttackers() = 0;
    virtual void BattleDelayEnd() = 0;
    virtual void ShowRewardDone() = 0;
    virtual bool hears(int state) const { return state == m_state; }  // of whose dead the server has to know

    BattleCourse m_course;
    GuardianPanel m_guardian;

private:
    void lost(uint32_t kind, uint16_t id);
    bool mayEnd() const;

    E_Game_State m_state;
    int m_attackersLeft = 0;
    bool m_owesFinish = false;  // the link was down when it should have ended
};
