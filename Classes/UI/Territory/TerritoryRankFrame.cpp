#include "Classes/UI/Territory/TerritoryRankFrame.h"

#include <algorithm>
#include <string>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t { TextThisWar = 101011 };

uint32_t ownGuild() { return uint32_t(Guild::record().guildId); }

int rowsOnPage(int total, int page) {
    return std::clamp(total - page * Pager::RowsAPage, 0, Pager::RowsAPage);
}

}  // namespace

void TerritoryRankFrame::Show(FormBase* caller) {
    m_caller = caller;
    Show();
}

void TerritoryRankFrame::Show() {
    if (Guild::isMember()) FormBase::Show();
}

void TerritoryRankFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvasRankMain", "CanvasRankBattle"});
    m_tabs.onChoose([this](int tab) {
        if (tab == m_tabs.selected()) return;
        if (tab == LatestWar && !m_latestWar.count) return say(Texts::NobodyFought);
        _changeTab(tab);
    });
    // Both rankings open with the page that `Pager::requestOwnPage` requests.
    m_guildPages.attach(this, get<D_Canvas>("CanvasRankMain.PageCanvs"), RequestTerritoryConsortiaRank);
    m_memberPages.attach(this, get<D_Canvas>("CanvasRankBattle.PageCanvs"),
                         [this](int page) { RequestTerritoryBattleFieldRank(page, m_chosenGuild); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void TerritoryRankFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(AllWars, Texts::Clubs);
    m_tabs.setText(LatestWar, TextThisWar);
}

void TerritoryRankFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    show("CanvasRankMain.ConsortiaInfoCanvs", false);
    m_latestWar = {};
    m_guildPages.forget();
    m_memberPages.forget();
    get<D_ListBox>("CanvasRankMain.MainListBox")->RemoveAll();
    m_chosenGuild = ownGuild();
    // Without a caller, as when it is opened from the map, the window shows the current war first.
    _changeTab(m_caller ? AllWars : LatestWar);
    // The other tab only opens once its ranking is known.
    if (m_caller) m_memberPages.requestOwnPage();
}

void TerritoryRankFrame::_changeTab(int tab) {
    m_tabs.select(tab);
    if (tab == AllWars) return m_guildPages.requestOwnPage();
    m_chosenGuild = ownGuild();
    m_memberPages.requestOwnPage();
    showLatestWar();
}

// --- All wars

void TerritoryRankFrame::fillGuildRow(D_Canvas* row, const TerritoryConsortiaRanker& guild, int rank) {
    showRank(row, {.rank = rank,
                   .name = text(guild.name),
                   .points = guild.score,
                   .isOwn = guild.guildId == ownGuild()});
    showBanner(row->Find<D_Image>("MarkImg"), int(guild.banner));
}

// The player's guild is also shown above the list, once a page has contained it.
void TerritoryRankFrame::RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& m) {
    if (!layout()) return;
    if (m.result) return m_guildPages.cancelRequest();
    m_guildPages.answered(m.page, Pager::pagesFor(m.total));
    auto* list = get<D_ListBox>("CanvasRankMain.MainListBox");
    list->Build(rowsOnPage(m.total, m.page));
    for (int i = 0; i < list->Count(); ++i) {
        const TerritoryConsortiaRanker& guild = m.guilds[i];
        const int rank = m_guildPages.rank(i);
        fillGuildRow(list->Data(i)->Find<D_Canvas>("ItemCanvs"), guild, rank);
        if (guild.guildId != ownGuild()) continue;
        show("CanvasRankMain.ConsortiaInfoCanvs");
        fillGuildRow(get<D_Canvas>("CanvasRankMain.ConsortiaInfoCanvs"), guild, rank);
    }
}

// --- The latest war

void TerritoryRankFrame::RespBattleFieldRank(const MSG_RESP_TERRITORY_BATTLEFIELD_RANK& m) {
    if (!layout()) return;
    if (m.result) return m_memberPages.cancelRequest();
    m_latestWar = m;
    m_memberPages.answered(m.page, Pager::pagesFor(m.total));
    showLatestWar();
}

void TerritoryRankFrame::showLatestWar() {
    const War& war = *War::Instance();
    const bool isWarOn = war.time().phase == War::Fights;
    const auto ranks = War::SortBattleRank(Message::entries(m_latestWar.guilds, m_latestWar.count));
    auto* guilds = get<D_ListBox>("CanvasRankBattle.ConsortiaListBox");
    guilds->Build(int(ranks.size()));
    for (int i = 0; i < guilds->Count(); ++i) {
        const auto& [guild, rank] = ranks[size_t(i)];
        const uint32_t guildId = guild.guildId;
        auto* row = guilds->Data(i)->Find<D_Canvas>("ItemCanvas");
        // During the war, guilds are shown with their flags on the map.
        auto* flag = row->Find<D_Image>("ImgFlag");
        showBanner(flag, int(guild.banner));
        if (isWarOn && war.GetTyConsoritiaFlag(guildId) != War::Grey) {
            flag->setVisible(true);
            flag->SetImage(war.GetTyConsoritiaFlagRes(guildId));
        }
        row->SetText("LabelRank", std::to_string(rank + 1));
        row->SetText("LabelName", text(guild.name));
        row->SetText("LabelForts", std::to_string(guild.forts));
        row->SetText("LabelScore", std::to_string(guild.score));
        row->Show("Chosen", guildId == m_chosenGuild);
        row->RemoveAllEvent();  // the row may have shown another guild
        onTap(row, this, [=, this] { chooseGuild(guildId); });
    }
    showChosenGuild();
    showMembers();
}

void TerritoryRankFrame::showChosenGuild() {
    const auto guilds = Message::entries(m_latestWar.guilds, m_latestWar.count);
    const auto found =
        std::ranges::find_if(guilds, [this](const auto& guild) { return guild.guildId == m_chosenGuild; });
    const bool isListed = found != guilds.end();
    const TerritoryConsortiaRanker guild = isListed ? *found : TerritoryConsortiaRanker{};
    const auto fill = [&](const char* canvas, uint32_t value) {
        setText(formatText("CanvasRankBattle.InfoCanvs.%s.LabelNum", canvas),
                isListed ? std::to_string(value) : "");
    };
    fill("PowerCanvas", guild.battlePower);
    fill("FortCanvas", guild.forts);
    fill("ScoreCanvas", guild.score);
}

void TerritoryRankFrame::showMembers() {
    auto* members = get<D_ListBox>("CanvasRankBattle.MemberListBox");
    members->Build(rowsOnPage(m_latestWar.total, m_latestWar.page));
    for (int i = 0; i < members->Count(); ++i) {
        const auto& member = m_latestWar.members[i];
        auto* row = members->Data(i)->Find<D_Canvas>("ItemCanvs");
        showRank(row, {.rank = m_memberPages.rank(i), .name = text(member.name), .points = member.score});
        row->SetText("LabelPower", std::to_string(member.battlePower));
    }
}

void TerritoryRankFrame::chooseGuild(uint32_t guildId) {
    if (m_memberPages.isPending() || guildId == m_chosenGuild) return;
    m_chosenGuild = guildId;
    m_memberPages.forget();
    m_memberPages.ask(0);
    showLatestWar();
}
