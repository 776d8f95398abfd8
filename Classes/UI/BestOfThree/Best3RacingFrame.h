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
    void RefreshOpponent();
    void RefreshOpponentLineup(const MSG_RESP_BEST3_OPPONENT_LINEUP& m);
    void AppendItem(const MSG_RESP_BEST3_RANKING& m);
    void NotifyGetReward();   // called when the server has answered the request for the reward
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
    void _updateRacingInfo();
    void _updateOpponentInfo();
    void openRanking();
    void _updateRankingInfo();
    void _updateRankMemListBox();
    void _initIntroUI();  // fills the list of levels
    void showRefresh();
    void fight(int64_t opponent);
    void _hidePopUI();

    E_Best3RacingFrameTab m_tab = Home;
    D_ListBox* m_opponents = nullptr;
    AttemptBars m_battles;
    Pager m_pager;
    MSG_RESP_BEST3_RANKING m_ranking{};
    int64_t m_looked = 0;  // the opponent whose line-ups are shown
    float m_cooldown = 0;  // seconds until the player can request other opponents
    Effects m_badge, m_reward;
};
