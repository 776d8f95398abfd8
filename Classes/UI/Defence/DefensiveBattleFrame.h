// The main screen of the nights on the hedge: the levels with their rewards, how often the player can still
// defend his town, and the rankings of how far and how fast others have come.
#pragma once

#include "Classes/Data/ItemKinds.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/AttemptBars.h"
#include "Classes/UI/Friends/PersonMenu.h"

class D_ListBox;
struct MSG_RESP_INSTANCE_RANK;

class DefensiveBattleFrame : public FormBase {
public:
    // The use of a ticket after which the battle starts: the item's id + 10'000. See `ItemUse::onUsed`.
    static constexpr int TicketAndStart = 10'000 + DefenceTicket;

    DefensiveBattleFrame() : FormBase("DefensiveBattle.xml") {}
    static DefensiveBattleFrame* Instance() { return single<DefensiveBattleFrame>(); }

    void Show() override;
    void ShowFrame() override;
    // Called once a second, while the player waits for another attempt.
    void Update();
    void UpdateBattleCount();  // called when the attempts have changed: also updates the signpost on the hill
    void UpdateAddTimeBtn();   // called when the number of tickets has changed
    void AppendRankItem(const MSG_RESP_INSTANCE_RANK& message);  // shows a page of one of the rankings
    void DoRequestInstanceStart();  // requests the battle against the first night of the chosen level
    // Requests a sweep of the level that begins with this night, for the heroes of the saved line-up.
    void requestClean(uint16_t night);
    bool answered() { return m_lock.answered(); }  // false if no answer was awaited
    bool isWaiting() const { return m_lock.isTaken(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_DefensiveBattleFrameTab { Levels = 0, Times = 1 };

    void _setFrameTab(int tab);
    void _setSelectBattleId(int night);  // chooses the level that begins with this night
    void reveal(int night);              // scrolls to that level
    void refreshLevels();
    void _refreshCanvasStart();   // the buttons to fight or sweep the chosen level
    void _refreshCanvasReward();  // the rewards of the chosen level
    void refreshNights();         // updates the page with the times
    void showBest(const MSG_RESP_INSTANCE_RANK& m);
    void showFastest(const MSG_RESP_INSTANCE_RANK& m);
    bool mayBegin() const;
    void _startFight();
    void _startClean();
    void setTouchable(bool on);  // false: while an answer is awaited, the player can't leave

    TabStrip m_tabs;
    AttemptBars m_attempts;
    PersonMenu m_menu;
    // The levels, and the players who have come farthest.
    D_ListBox *m_levelList = nullptr, *m_bestList = nullptr;
    // All nights, and the players who were the fastest in one of them.
    D_ListBox *m_nightList = nullptr, *m_fastestList = nullptr;
    int m_firstNight = 1;    // the first night of the chosen level
    int m_timedNight = 1;    // the night whose times are shown
    int m_highestNight = 0;  // the highest night that any player has won
    int64_t m_user = 0;      // the player for whom the screen was opened last
    RequestLock m_lock{[this] { setTouchable(!isWaiting()); }};  // for a battle or a sweep
};
