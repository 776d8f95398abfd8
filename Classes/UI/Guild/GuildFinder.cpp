/*
 * Runs two lists of guilds: one that the server sends, and one that a search by name has found.
 * `refresh` and `search` only send requests; the rows come later through
 * `Server_RespRankConsortia`, which tells the two lists apart by the answer's `kind`. Both lists
 * keep their records in `m_guilds` under the guild's id, and the taps on a row use that id to look
 * the record up again. Season results come in a message of their own, and a guild can be viewed
 * only when both have arrived. `attach` has to run before the rest, since it sets the frame and
 * both lists.
 */
#include "Classes/UI/Guild/GuildFinder.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

using Kind = MSG_REQUEST_RANKCONSORTIA::Kind;

enum : uint32_t {
    TextSearch = 36003,
    TextName = 36013,
    TextHint = 36014,
    TextNone = 36028,
    TextRefresh = 34940
};

// The kind of list that this edition of the game requests.
constexpr Kind listKind() { return IsVelmoraVersion() ? Kind::PartnerList : Kind::List; }

}  // namespace

void GuildFinder::attach(MyConsortiaFrame* frame) {
    m_frame = frame;
    m_listed = frame->get<D_ListBox>("CanvsRank.ConsortiaListBox");
    m_found = frame->get<D_ListBox>("CanvsSearch.ConsortiaListBox");
    onTap(frame->get("CanvsRank.RefreshCanvs"), frame, [this] { refresh(); });
    onTap(frame->get("CanvsSearch.SearchBtn"), frame, [this] { search(); });
}

void GuildFinder::setText() {
    m_frame->get<D_Canvas>("CanvsRank")->SetText("RefreshCanvs.Label", TextRefresh);
    auto* search = m_frame->get<D_Canvas>("CanvsSearch");
    search->SetText("NameLabel", TextName);
    search->SetText("SearchBtn.Label", TextSearch);
}

// The loading label stays until a list with at least one guild arrives; an empty answer doesn't
// hide it.
void GuildFinder::reset() {
    m_listed->RemoveAll();
    m_found->RemoveAll();
    m_frame->get("CanvsRank.LabelLoading")->setVisible(true);
}

void GuildFinder::refresh() { RequestRankConsortia(0, listKind()); }

void GuildFinder::openSearch() {
    m_frame->showPage(GuildPage::Search);
    m_found->RemoveAll();
    m_frame->get<D_Label>("CanvsSearch.LabelTip")->SetTextId(TextHint);
}

void GuildFinder::search() {
    auto* name = m_frame->get<D_EditBox>("CanvsSearch.NameEdit");
    // The old results go before the check, so a search with an empty box still clears the list but
    // sends nothing.
    m_found->RemoveAll();
    if (name->GetText().empty()) return;
    RequestRankConsortia(0, Kind::ByName, name->GetText());
    // The box is emptied only after its text has gone into the request.
    name->SetText("");
}

void GuildFinder::Server_RespRankConsortia(const MSG_RESP_RANKCONSORTIA& m) {
    const auto entries = arrived(m, m.guilds, m.count);
    // The message is const, so the guilds are copied into a vector that can be sorted.
    std::vector<MSG_RESP_RANKCONSORTIA_TEMP> guilds(entries.begin(), entries.end());
    if (m.kind == Kind::ByName) {
        m_frame->get<D_Label>("CanvsSearch.LabelTip")->SetText(guilds.empty() ? GetTextInfo(TextNone) : "");
        // The search adds its guilds to `m_guilds` without clearing it, so the rows of the
        // server's list keep their records.
        return showAll(m_found, guilds);
    }
    if (m.kind != listKind() || guilds.empty()) return;  // answers for the rankings have other kinds
    // Strongest first. Guilds of equal power keep the server's order: 500, 700, 500 becomes 700,
    // then the two 500s as they came.
    std::stable_sort(guilds.begin(), guilds.end(),
                     [](const auto& a, const auto& b) { return a.battlePower > b.battlePower; });
    m_frame->get("CanvsRank.LabelLoading")->setVisible(false);
    m_guilds.clear();
    showAll(m_listed, guilds);
}

void GuildFinder::Server_RespRankConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& m) {
    for (const auto& guild : arrived(m, m.guilds, m.count)) m_seasons[guild.guildId] = guild.season;
}

void GuildFinder::showAll(D_ListBox* list, const std::vector<MSG_RESP_RANKCONSORTIA_TEMP>& guilds) {
    list->RemoveAll();
    for (const MSG_RESP_RANKCONSORTIA_TEMP& guild : guilds) {
        // The taps below capture this copy of the id. `guild` refers to the caller's vector, which
        // is gone by the time the player taps.
        const int32_t id = guild.guildId;
        m_guilds[id] = guild;
        auto* row = list->Append()->Find<D_Canvas>("ItemCanvs");
        // `showJoinButtons` reads this tag to find the row's guild when the buttons change later.
        row->setTag(id);
        showGuild(row, {.guild = GuildToJoin::of(guild), .name = guild.name, .banner = guild.banner});
        onTap(row->Find("JionCanvs"), m_frame, [=, this] { join(id); });
        onTap(row->Find("ViewCanvs"), m_frame, [=, this] { view(id); });
        onTap(row, m_frame, [=, this] { view(id); });
    }
}

void GuildFinder::join(int32_t guildId) {
    const auto guild = m_guilds.find(guildId);
    if (guild == m_guilds.end()) return;
    // Noted before the application goes out, so that `markFull` knows which guild is meant.
    m_appliedTo = guildId;
    Guild::join(GuildToJoin::of(guild->second));
}

void GuildFinder::markFull() {
    if (const auto guild = m_guilds.find(m_appliedTo); guild != m_guilds.end())
        guild->second.members = guild->second.maxMembers;
    refreshJoinButtons();
}

void GuildFinder::refreshJoinButtons() {
    for (D_ListBox* list : {m_listed, m_found}) showJoinButtons(list, m_guilds);
}

void GuildFinder::view(int32_t guildId) {
    // The player's own guild opens its own page, so it needs no record from the lists.
    if (guildId == Guild::record().guildId) return m_frame->openOwnGuild();
    const auto guild = m_guilds.find(guildId);
    const auto season = m_seasons.find(guildId);
    // Until the season results are here too, a tap does nothing.
    if (guild == m_guilds.end() || season == m_seasons.end()) return;
    ConsortiaViewFrame::Instance()->Show(guild->second, season->second, m_frame);
}
