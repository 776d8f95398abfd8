// The window of races: five rivals to choose from, the player's place, the time left in the season, the best
// players, and reports of the last races.
#pragma once

#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"

class D_Canvas;
class D_ListBox;

class RacingFrame : public FormBase {
public:
    RacingFrame() : FormBase("Racing.xml") {}
    static RacingFrame* Instance() { return single<RacingFrame>(); }

    // Requests the data from the server; the answer opens the window.
    void Show() override;
    void Show(const MSG_RESP_NEW_RACING_INFO& info);
    bool isWaitedFor() const { return IsShow() || m_opens.isTaken(); }
    void ShowFrame() override;  // shows the old data until the answer arrives

    void Update(float seconds);  // once a second
    void UpdateRacingNum(const MSG_RESP_NEW_RACING_ADD_NUM& m);
    void ShowReward();
    void RefreshEnemy();  // requests other rivals
    const NewRacingReportInfo& GetRacingReportInfo() const { return m_report; }
    void ReplayBack(int result);  // a `ReplayResult`

    // --- For the guide
    void BattleClickGuide(int row) { choose(row); }
    void BattleGuide();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum E_RacingTab { TopNames = 1, Reports = 2 };
    void _setFrameTab(int tab);
    void fillEnemies();
    void fillReports();
    void showRefresh();
    void showTicket();
    void choose(int row);
    void attack();
    void closed();
    void hideReward();
    void replay(const NewRacingReportInfo& report);
    bool hasDefence() const;

    D_ListBox* m_enemies = nullptr;
    int m_tab = 0;             // an `E_RacingTab`; 0: none yet
    int m_chosen = -1;         // row of the chosen rival
    bool m_practises = false;  // the guide's practice rivals are listed
    NewRacingReportInfo m_report{};
    float m_season = 0,  // seconds until the season ends
        m_recovers = 0;  // seconds until the player gets another race
    RequestLock m_opens;
};
