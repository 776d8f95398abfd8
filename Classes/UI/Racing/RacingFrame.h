// The window of races: five rivals to choose from, the player's place, the time left in the season, the best
// players, and reports of the last races.
#pragma once

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"

class D_Canvas;
class D_ListBox;

class RacingFrame : public FormBase {
public:
    RacingFrame() : FormBase("Racing.xml") {}
    static RacingFrame* Instance() { return single<RacingFrame>(); }

    // Requests the data from the server; the answer opens the window.
    void Show() override;
    void Show(const MSG_RESP_NEW_RACING_INFO& info);  // opens or updates the window with this answer
    // Whether the window is open, or waits for an answer to open.
    bool isWaitedFor() const { return IsShow() || m_opens.isTaken(); }
    // Called if the player is elsewhere when the rivals arrive. The window requests them again when it opens.
    void stopWaiting() { m_opens.release(); }
    void ShowFrame() override;  // shows the old data until the answer arrives

    void Update(float seconds);                                  // once a second
    void UpdateRacingNum(const MSG_RESP_NEW_RACING_ADD_NUM& m);  // shows how many races the player has left
    void ShowReward();    // shows the rewards for the player's places, if the window is open
    void RefreshEnemy();  // requests other rivals

    // --- Replays
    // The report of the race that is replayed, and the player's side in it.
    const NewRacingReportInfo& GetRacingReportInfo() const { return m_report; }
    E_Game_Camp_State ownCampInReport() const { return m_report.attacked ? CampAttacker : CampDefender; }
    // Called when the replay has ended, or if it can't be shown. `result`: a `ReplayResult`
    // (VideoFileManager.h).
    void ReplayBack(int result);

    // --- For guides with a race. The present guide has none.
    void BattleClickGuide(int row) { choose(row); }
    void BattleGuide();  // begins a race against the first practice rival, without the server

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum E_RacingTab { TopNames = 1, Reports = 2 };
    void _setFrameTab(int tab);  // an `E_RacingTab`
    void showTopNames();
    void fillEnemies();
    void fillReports();
    void showRefresh();  // shows the button for other rivals, and its price
    void showRacesLeft();
    void showTicket();         // shows the button to get another race for a ticket
    void choose(int row);      // chooses a rival
    void attack();             // challenges the chosen rival
    void closeSinceItRests();  // closes the window, and tells the player when races are open again
    void replay(const NewRacingReportInfo& report);
    static bool hasDefence();  // whether heroes defend the player's place

    D_ListBox* m_enemies = nullptr;
    int m_chosen = -1;               // row of the chosen rival; -1: none
    bool m_listsPractice = false;    // the guide's practice rivals are listed
    NewRacingReportInfo m_report{};  // the race that is replayed
    float m_season = 0,              // seconds until the season ends
        m_recovers = 0;              // seconds until the player gets another race
    RequestLock m_opens;             // taken while rivals are requested
    InnerPop m_reward;
};
