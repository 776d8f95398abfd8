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
    void ask();
    void choose(int tab);
    bool mayLookAt(int tab) const;  // whether this page is open to the player now
    void showPage();
    void showOwn();
    void showTime();
    void showOpponents();
    void tapOpponent(size_t i);
    void showGroup();
    void chooseGuild(uint32_t guildId);
    void askRanks(int page);
    void showRanks(const MSG_RESP_CONSORTIA_BATTLE_RANK& page);
    void askReports();
    void showReports();

    TabStrip m_tabs;
    BannerView m_banner;
    Effects m_chosenGlow;
    uint32_t m_opponent = 0, m_guild = 0;  // chosen on the pages of opponents and ranking
    D_ListBox *m_group = nullptr, *m_ranks = nullptr, *m_reports = nullptr;
    Pager m_pager;
    float m_untilReports = 0;  // seconds until the reports are requested again
};
