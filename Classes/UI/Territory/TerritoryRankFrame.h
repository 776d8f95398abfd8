// The rankings of guilds: in all wars for territory, and in the latest one.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"

class TerritoryRankFrame : public FormBase {
public:
    TerritoryRankFrame() : FormBase("TerritoryRank.xml") {}
    static TerritoryRankFrame* Instance() { return single<TerritoryRankFrame>(); }

    void Show(FormBase* caller);
    void Show() override;  // only opens for members of a guild
    void ShowFor(const ScreenTarget&) override { Show(nullptr); }

    void RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& message);
    void RespBattleFieldRank(const MSG_RESP_TERRITORY_BATTLEFIELD_RANK& message);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_TerritoryRankTab { Guilds = 0, Battle = 1 };
    void _changeTab(int tab);
    void fill(D_Canvas* row, const TerritoryConsortiaRanker& guild, int rank);
    void showBattle();  // the guilds of this war, and the members of the chosen one
    void showMembers();
    void showChosen();
    void chooseGuild(uint32_t guildId);

    TabStrip m_tabs;
    Pager m_guilds, m_members;
    MSG_RESP_TERRITORY_BATTLEFIELD_RANK m_battle{};
    uint32_t m_guild = 0;  // the guild whose members are listed
};
