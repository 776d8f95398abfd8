// Wakes one of the guild's bosses now, or sets the half hour at which he comes every day.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

enum E_BossTimingFrameType { OpenBossNow = 0, SetBossTime = 1, ChangeBossTime = 2 };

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
    void showType();
    void turn(int slots);
    void accept();
    void cancel();

    E_BossTimingFrameType m_kind = OpenBossNow;
    uint8_t m_boss = 0;
    int m_slot = 0;  // half hour of the day, from 0 to 47
};
