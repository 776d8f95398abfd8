#include "Classes/UI/Territory/TerritoryRankFrame.h"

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

enum : uint32_t { TextBattle = 101011 };

int rowsOf(int total, int page) { return std::clamp(total - page * Pager::RowsAPage, 0, Pager::RowsAPage); }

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
        if (tab == Battle && !m_battle.count) return say(Texts::NobodyFought);
        _changeTab(tab);
    });
    m_guilds.attach(this, get<D_Canvas>("CanvasRankMain.PageCanvs"), [](int page) {
        RequestTerritoryConsortiaRank(page < 0 ? RankOpens : RankPage, uint16_t(std::max(page, 0)));
    });
    m_members.attach(this, get<D_Canvas>("CanvasRankBattle.PageCanvs"), [this](int page) {
        RequestTerritoryBattleFieldRank(page < 0 ? RankOpens : RankPage, uint16_t(std::max(page, 0)),
                                        m_guild);
    });
    onClick("BackImg", [this] { closeToCaller(); });
}

void TerritoryRankFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(Guilds, Texts::Clubs);
    m_tabs.setText(Battle, TextBattle);
}

void TerritoryRankFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    show("CanvasRankMain.ConsortiaInfoCanvs", false);
    m_battle = {};
    m_guilds.forget();
    m_members.forget();
    get<D_ListBox>("CanvasRankMain.MainListBox")->RemoveAll();
    m_guild = uint32_t(Guild::record().guildId);
    // Without a caller, as when it is opened from the map, the window shows the current war first.
    _changeTab(m_caller ? Guilds : Battle);
    if (m_caller) m_members.requestOwnPage();
}

void TerritoryRankFrame::_changeTab(int tab) {
    m_tabs.select(tab);
    if (tab == Guilds) return m_guilds.requestOwnPage();
    m_guild = uint32_t(Guild::record().guildId);
    m_members.requestOwnPage();
    showBattle();
}

void TerritoryRankFrame::fill(D_Canvas* row, const TerritoryConsortiaRanker& guild, int rank) {
    showRank(row, {rank, text(guild.name), guild.score, guild.guildId == uint32_t(Guild::record().guildId)});
    showBanner(row->Find<D_Image>("MarkImg"), int(guild.banner));
}

// The player's guild is also shown above the list, once a page has contained it.
void TerritoryRankFrame::RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& m) {
    if (!layout()) return;
    if (m.result) return m_guilds.cancelRequest();
    m_guilds.answered(m.page, Pager::pagesFor(m.total));
    auto* list = get<D_ListBox>("CanvasRankMain.MainListBox");
    list->Build(rowsOf(m.total, m.page));
    for (int i = 0; i < list->Count(); ++i) {
        const int rank = m_guilds.rank(i);
        fill(list->Data(i)->Find<D_Canvas>("ItemCanvs"), m.guilds[i], rank);
        if (m.guilds[i].guildId != uint32_t(Guild::record().guildId)) continue;
        show("CanvasRankMain.ConsortiaInfoCanvs");
        fill(get<D_Canvas>("CanvasRankMain.ConsortiaInfoCanvs"), m.guilds[i], rank);
    }
}

void TerritoryRankFrame::RespBattleFieldRank(const MSG_RESP_TERRITORY_BATTLEFIELD_RANK& m) {
    if (!layout()) return;
    if (m.result) return m_members.cancelRequest();
    m_battle = m;
    m_members.answered(m.page, Pager::pagesFor(m.total));
    showBattle();
}

void TerritoryRankFrame::showBattle() {
    const auto ranks = War::SortBattleRank(Message::entries(m_battle.guilds, m_battle.count));
    auto* guilds = get<D_ListBox>("CanvasRankBattle.ConsortiaListBox");
    guilds->Build(int(ranks.size()));
    showChosen();
    const bool fights = War::Instance()->time().phase == War::Fights;
    for (int i = 0; i < guilds->Count(); ++i) {
        const auto& [guild, rank] = ranks[size_t(i)];
        auto* row = guilds->Data(i)->Find<D_Canvas>("ItemCanvas");
        auto* flag = row->Find<D_Image>("ImgFlag");
        showBanner(flag, int(guild.banner));
        if (fights && War::Instance()->GetTyConsoritiaFlag(guild.guildId) != War::Grey)
            flag->setVisible(true), flag->SetImage(War::Instance()->GetTyConsoritiaFlagRes(guild.guildId));
        row->SetText("LabelRank", std::to_string(rank + 1));
        row->SetText("LabelName", text(guild.name));
        row->SetText("LabelForts", std::to_string(guild.forts));
        row->SetText("LabelScore", std::to_string(guild.score));
        row->Show("Chosen", guild.guildId == m_guild);
        row->RemoveAllEvent();
        onTap(row, this, [this, id = uint32_t(guild.guildId)] { chooseGuild(id); });
    }
    showMembers();
}

void TerritoryRankFrame::showMembers() {
    auto* members = get<D_ListBox>("CanvasRankBattle.MemberListBox");
    members->Build(rowsOf(m_battle.total, m_battle.page));
    for (int i = 0; i < members->Count(); ++i) {
        const auto& member = m_battle.members[i];
        auto* row = members->Data(i)->Find<D_Canvas>("ItemCanvs");
        showRank(row, {m_members.rank(i), text(member.name), member.score});
        row->SetText("LabelPower", std::to_string(member.battlePower));
    }
}

void TerritoryRankFrame::showChosen() {
    const auto guilds = Message::entries(m_battle.guilds, m_battle.count);
    const auto chosen =
        std::ranges::find(guilds, m_guild, [](const auto& guild) { return uint32_t(guild.guildId); });
    const auto fill = [&](const char* value, uint32_t TerritoryConsortiaRanker::*member) {
        setText(formatText("CanvasRankBattle.InfoCanvs.%s.LabelNum", value),
                chosen == guilds.end() ? "" : std::to_string((*chosen).*member));
    };
    fill("PowerCanvas", &TerritoryConsortiaRanker::battlePower);
    fill("FortCanvas", &TerritoryConsortiaRanker::forts);
    fill("ScoreCanvas", &TerritoryConsortiaRanker::score);
}

void TerritoryRankFrame::chooseGuild(uint32_t guildId) {
    if (m_members.isPending() || guildId == m_guild) return;
    m_guild = guildId;
    m_members.forget();
    m_members.ask(0);
    showBattle();
}
