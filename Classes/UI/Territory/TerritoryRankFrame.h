// The rankings of guilds: in all wars for territory, and in the latest one with the members of a guild.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/TerritoryRecords.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"

class TerritoryRankFrame : public FormBase {
public:
    TerritoryRankFrame() : FormBase("TerritoryRank.xml") {}
    static TerritoryRankFrame* Instance() { return single<TerritoryRankFrame>(); }

    // Both only open the window for members of a guild. `caller`: the window to return to; may be null.
    void Show(FormBase* caller);
    void Show() override;
    void ShowFor(const ScreenTarget&) override { Show(nullptr); }

    void RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& m);
    void RespBattleFieldRank(const MSG_RESP_TERRITORY_BATTLEFIELD_RANK& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_TerritoryRankTab { AllWars = 0, LatestWar = 1 };
    void _changeTab(int tab);
    // Shows a guild in the ranking of all wars.
    void fillGuildRow(D_Canvas* row, const TerritoryConsortiaRanker& guild, int rank);
    void showLatestWar();
    void showChosenGuild();
    void showMembers();  // shows the members of the chosen guild
    void chooseGuild(uint32_t guildId);

    TabStrip m_tabs;
    Pager m_guildPages, m_memberPages;                  // in all wars; of the chosen guild in the latest war
    MSG_RESP_TERRITORY_BATTLEFIELD_RANK m_latestWar{};  // `count` 0: the war isn't known, or there was none
    uint32_t m_chosenGuild = 0;                         // the guild chosen in the ranking of the latest war
};
