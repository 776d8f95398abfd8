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
    void UpdateBattleCount();
    void UpdateAddTimeBtn();  // called when the number of tickets has changed
    void AppendRankItem(const MSG_RESP_INSTANCE_RANK& message);
    void DoRequestInstanceStart();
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
    void _refreshCanvasStart();
    void _refreshCanvasReward();
    void refreshTimes();
    void showBest(const struct MSG_RESP_INSTANCE_RANK& m);
    void showFastest(const struct MSG_RESP_INSTANCE_RANK& m);
    bool mayBegin() const;
    void _startFight();
    void _startClean();
    void touchable(bool on);

    TabStrip m_tabs;
    AttemptBars m_attempts;
    PersonMenu m_menu;
    D_ListBox *m_levels = nullptr, *m_best = nullptr, *m_nights = nullptr, *m_fastest = nullptr;
    int m_night = 1;      // the first night of the chosen level
    int m_timeNight = 1;  // the night whose times are shown
    int m_topNight = 0;   // the highest night that a player has reached
    int64_t m_user = 0;
    RequestLock m_lock{[this] { touchable(!isWaiting()); }};  // for a battle or a sweep
};
