// The main screen of best of three: the season and the player's level in it, the opponents whom he can
// challenge, the ranking with its rewards, and a list of the levels.
#pragma once

#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Common/AttemptBars.h"

class D_ListBox;

class Best3RacingFrame : public FormBase {
public:
    Best3RacingFrame() : FormBase("Best3Racing.xml") {}
    static Best3RacingFrame* Instance() { return single<Best3RacingFrame>(); }
    // The screen to which the line-ups return; null if it was never open.
    static Best3RacingFrame* ifLoaded() { return Instance()->layout() ? Instance() : nullptr; }

    void Show() override;
    void Update(float seconds);  // once a second, as long as the season lasts
    void RefreshOpponent();      // called when the opponents or the player's score have changed
    // Shows an opponent's line-ups in a pop-up. If it is already open, or the server has refused, closes it.
    void RefreshOpponentLineup(const MSG_RESP_BEST3_OPPONENT_LINEUP& m);
    void AppendItem(const MSG_RESP_BEST3_RANKING& m);  // shows a page of the ranking
    void NotifyGetReward();                            // called when no reward waits any more
    void UpdateAddTimeBtn();  // shows how many battles are left, and whether a ticket can add some

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_Best3RacingFrameTab { Home, Ranking, Levels };
    void _changeTab(E_Best3RacingFrameTab tab);
    bool shows(E_Best3RacingFrameTab tab) const { return IsShow() && m_tab == tab; }
    // Lets a control shine if a reward can be collected.
    void markReward(const std::string& control);

    // --- Home
    void _updateRacingInfo();  // shows the player's score and level
    void _updateOpponentInfo();
    void showRefresh();                // updates the button that requests other opponents
    void challenge(int64_t opponent);  // opens the line-ups, so that the player chooses their order
    void _hidePopUI();

    // --- Ranking
    void openRanking();
    void _updateRankingInfo();     // shows the player's rank and reward
    void _updateRankMemListBox();  // shows the page in `m_ranking`

    void _initIntroUI();  // fills the list of levels

    E_Best3RacingFrameTab m_tab = Home;
    D_ListBox* m_opponents = nullptr;
    AttemptBars m_battles;
    Pager m_pager;
    MSG_RESP_BEST3_RANKING m_ranking{};  // the page that has arrived last; `total` is 0 before the first one
    int64_t m_shownOpponent = 0;         // whose line-ups the pop-up shows; 0: it is closed
    float m_cooldown = 0;                // seconds until the player can request other opponents
    Effects m_badge, m_reward;           // on the picture of the player's level; see `markReward`
};
