// The screen over a battle of the player's hero against one who steals fire from the guild's flame.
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

    void SetFlameDefendInfo(const MSG_RESP_FLAME_DEFEND& record);  // opens the screen for this fight
    void Close(bool animated = false) override;
    void Update(float seconds);  // called once a second
    void BattleEnd(bool won);    // called when one of the heroes has won
    void showGain();             // shows what the victory has brought, which the server sends a moment later

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_Flame_STATUS { HeroesEnter = 1, Fights = 2, Over = 3 };
    using BaseFrame::Show;  // hidden, since the screen needs a fight
    void _sendHero();       // lets the thief enter, and a moment later the player's hero
    void fight();
    // Sends the result to the server, and opens the report. Returns false if the screen is closed, or the
    // fight is already over.
    bool finish(bool won);
    void gather();  // makes the report as high as the rows that it shows
    void leave();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    MSG_RESP_FLAME_DEFEND m_record{};  // the thief, and the player's hero who fights him
    enum Entrance { Nobody, Thief, OwnHero, AllHere };
    int m_next = Nobody;      // the `Entrance` of the next step; `Nobody`: a pause at the beginning
    int m_pledgesBefore = 0;  // the player's pledges before he gets those for his victory
    Effects m_shine;
};
