// Wakes one of the guild's bosses now, or sets the half hour at which he comes every day.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

enum E_BossTimingFrameType {
    OpenBossNow = 0,     // wakes the boss; a second button leads to `SetBossTime`
    SetBossTime = 1,     // for a boss who has no time yet
    ChangeBossTime = 2,  // for a boss who has a time: chooses another one, or cancels it
};

class BossTimingFrame : public GuildPopFrame {
public:
    BossTimingFrame() : GuildPopFrame("BossTiming.xml") {}
    static BossTimingFrame* Instance() { return single<BossTimingFrame>(); }

    void Show(E_BossTimingFrameType type, uint8_t boss, FormBase* caller);
    void Update();  // once a second

protected:
    void _initUI() override;
    void _initData() override;

private:
    bool setsTime() const { return m_kind != OpenBossNow; }
    void showKind();
    void turn(int slots);   // chooses a later time, or an earlier one if `slots` is negative
    void accept();          // the first button: wakes the boss, or sets his time
    void changeOrCancel();  // the second button: changes to `SetBossTime`, or cancels the boss's time
    enum TimePlan { Cancelled, Daily };
    void requestTime(TimePlan plan);

    E_BossTimingFrameType m_kind = OpenBossNow;
    uint8_t m_boss = 0;  // the boss's id
    int m_slot = 0;      // the chosen half hour of the day, from 0 to 47
};
