// One against one: the player's hero stops whoever runs off with the guild's fire.
#pragma once

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class FlameBattleFrame : public BaseFrame {
public:
    FlameBattleFrame();
    static FlameBattleFrame* Instance() { return single<FlameBattleFrame>(); }

    void SetFlameDefendInfo(const MSG_RESP_FLAME_DEFEND& record);
    void Close(bool animated = false) override;
    void Update(float seconds);  // once a second
    void BattleEnd(bool won);
    void showGain();  // what the victory has brought; the servers say it a moment later

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_Flame_STATUS { HeroesEnter = 1, Fights = 2, Over = 3 };
    using BaseFrame::Show;
    void _sendHero();
    void fight();
    // The server hears of it once. True when it hadn't yet.
    bool finish(bool won);
    void gather();
    void leave();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    MSG_RESP_FLAME_DEFEND m_record{};
    int m_step = 0;     // of the entry
    int m_pledges = 0;  // that he had before
    Effects m_shine;
};
