// The rankings of players and of guilds in the championship.
#pragma once

#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"

class HeroChampionshipRankFrame : public FormBase {
public:
    HeroChampionshipRankFrame() : FormBase("HeroChampionshipRank.xml") {}
    static HeroChampionshipRankFrame* Instance() { return single<HeroChampionshipRankFrame>(); }

    // Opens with the page that has just arrived. When the window closes, `caller` opens again.
    void Show(FormBase* caller, const MSG_RESP_CHAMPIONSHIP_RANKINFO& page);
    void RespChampionshipUserRank(const MSG_RESP_CHAMPIONSHIP_RANKINFO& page);  // shows the page

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    // Closes without an animation if a caller opens in its place.
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;
    void choose(int ranking);  // requests its first page

    int m_ranking = RanksPlayers;  // a `ChampionshipRanking`, which is also the number of its tab
    TabStrip m_tabs;
    Pager m_pager;
};
