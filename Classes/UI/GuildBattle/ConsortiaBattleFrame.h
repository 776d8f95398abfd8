// The window of the guild season, in which guilds attack each other's towns: opponents, the ranking of the
// group, and reports of attacks.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Guild/GuildLook.h"

class D_ListBox;

class ConsortiaBattleFrame : public FormBase {
public:
    ConsortiaBattleFrame() : FormBase("ConsortiaBattle.xml") {}
    static ConsortiaBattleFrame* Instance() { return single<ConsortiaBattleFrame>(); }

    void Show(FormBase* caller);
    void Show() override { FormBase::Show(); }
    void ShowFor(const ScreenTarget&) override { Show(nullptr); }
    void ShowFrame() override;

    // These show what `GuildBattle` has received. Only the pages of ranks are passed to the window.
    void RespInfo();
    void RespRank(const MSG_RESP_CONSORTIA_BATTLE_RANK& message);
    void RespReport();
    void Update(float seconds);  // once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_CiaBattleTab { Opponents, Ranks, Reports };
    void ask();  // requests the season's state, or the last season's results, and the reports
    void choose(int tab);
    // Whether the player can open this page now. If not, it may show a message that says why.
    bool mayLookAt(int tab) const;
    void showPage();
    void showOwn();
    void showTime();
    void showOpponents();
    void tapOpponent(size_t i);  // `i`: the guild's place in `GuildBattle::info().opponents`
    void showGroup();
    void chooseGuild(uint32_t guildId);
    void askRanks(int page);
    void showRanks(const MSG_RESP_CONSORTIA_BATTLE_RANK& page);
    void askReports();
    void showReports();

    TabStrip m_tabs;
    BannerView m_banner;
    Effects m_chosenGlow;
    uint32_t m_opponent = 0;  // id of the guild that is chosen on the page of opponents; 0: none
    uint32_t m_guild = 0;     // id of the guild whose members the ranking shows
    // `m_group`: the guilds in the ranking. `m_ranks`: the members of one of them.
    D_ListBox *m_group = nullptr, *m_ranks = nullptr, *m_reports = nullptr;
    Pager m_pager;             // turns the pages of `m_ranks`
    float m_untilReports = 0;  // seconds until the reports are requested again
};
