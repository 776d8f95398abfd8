// The window of the league: its ten stages as towns along a road, the heroes who fight, and the ranking.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/UI/Ranks/RankBoard.h"

struct MSG_RESP_LEAGUE_RESET;

class LeagueFrame : public FormBase {
public:
    LeagueFrame() : FormBase("League.xml") {}
    static LeagueFrame* Instance() { return single<LeagueFrame>(); }

    void AppendItem(const MSG_RESP_RANKINFO& page);  // shows a page of the ranking
    // Called with the server's answer: the player begins again with the first town, or has no item for that.
    void OnRespLeagueReset(const MSG_RESP_LEAGUE_RESET& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_LeagueFrameTab { Towns, Ranks };
    void _setFrameTab(int tab);
    void showHeroes(bool shown);        // whether the choice of heroes covers the towns
    void buildTowns(D_Canvas& ground);  // creates the pictures that `_initListBoxBattle` places
    void _initListBoxBattle();          // shows the towns, and the road up to the next one
    void _reflashPageOneResetBtn();     // the button that begins the league anew, with an item
    void refreshChosen();               // called after each change of the line-up
    bool checkStagesLeft() const;       // false after the last stage, with a message

    TabStrip m_tabs;
    HeroPicker m_heroes;
    GuardianPanel m_guardian;
    RankBoard m_ranks;
    bool m_ranksAsked = false;  // whether the ranking was requested since the window has opened
};
