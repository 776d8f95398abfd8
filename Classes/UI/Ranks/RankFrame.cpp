#include "Classes/UI/Ranks/RankFrame.h"

#include <optional>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/GuildScreens.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextAll = 34842, TextInClass = 34855, TextWealth = 36161, TextClubs = 36163 };

// The rankings, in the order of E_RankFrameTab.
struct Ranking {
    const char* canvas;            // its page in the layout
    int button;                    // the tab that opens it
    int other;                     // the ranking to which the page's switch leads; 0: it has no switch
    uint32_t switchText;           // what the switch says
    std::optional<RankType> type;  // none for guilds, which have messages of their own
};
constexpr Ranking rankings[] = {
    {"RankCanvas", 0, 0, 0, RankPower},
    {"RacingCanvas", 1, RankFrame::RacingInClass, TextInClass, RankRacing},
    {"RacingNobilibyCanvas", 1, RankFrame::Racing, TextAll, RankRacingInClass},
    {"ConsortiaWealthCanvas", 2, RankFrame::GuildPower, Texts::BattlePower, {}},
    {"ConsortiaPowerCanvas", 2, RankFrame::GuildWealth, TextWealth, {}},
};
static_assert(std::size(rankings) == RankFrame::LastTab);
const Ranking& rankingOf(int tab) { return rankings[tab - 1]; }

// The rewards of races: `RacingRewardItem::id` is the index.
struct Award {
    const char* picture;
    int resource;
};
constexpr Award awards[] = {{"ui/res/giftbag/type_3.png", Resource::Ribbons},
                            {"ui/res/giftbag/type_9.png", Resource::Receipts}};
constexpr int Stars = 13;  // the resource id of stars

}  // namespace

std::string RankFrame::canvas(int tab) { return rankingOf(tab).canvas; }

void RankFrame::Show(E_RankFrameTab tab) {
    m_tab = tab;
    Show();
}
void RankFrame::ShowFor(const ScreenTarget& target) {
    Show(target.tab >= Power && target.tab <= LastTab ? E_RankFrameTab(target.tab) : Power);
}

void RankFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_tabs.onChoose([this](int tab) {
        if (tab != m_tabs.selected()) _changeTab(m_last[size_t(tab)]);
    });
    for (int tab = Power; tab <= LastTab; ++tab) {
        board(tab).list.attach(this, canvas(tab), EntranceRanks,
                               [this, tab](int page) { request(tab, page); });
        explain(get(canvas(tab) + ".SelfInfoCanvs.StarCanvas.ImgStar_1"), Stars);
        const int other = rankingOf(tab).other;
        show(canvas(tab) + ".SwitchCanvs", other != 0);
        if (other) onClick(canvas(tab) + ".SwitchCanvs", [this, other] { _changeTab(other); });
    }
    board(Power).list.pager().keepArrowsEnabled();
}

void RankFrame::_setText() {
    FormBase::_setText();
    SetTitle("");
    m_tabs.setText(0, Texts::BattlePower);
    m_tabs.setText(1, Texts::Races);
    m_tabs.setText(2, TextClubs);
    for (const Ranking& ranking : rankings)
        if (ranking.other) setText(std::string(ranking.canvas) + ".SwitchCanvs.Label", ranking.switchText);
}

void RankFrame::_initData() {
    FormBase::_initData();
    for (Board& board : m_boards) board.asked = false;
    m_guilds.clear(), m_seasons.clear();
    m_last = {Power, Racing, GuildWealth};
    _changeTab(m_tab);
}

void RankFrame::_changeTab(int tab) {
    m_tab = tab;
    const int button = rankingOf(tab).button;
    m_last[size_t(button)] = tab;
    m_tabs.select(button);
    for (int i = Power; i <= LastTab; ++i) show(canvas(i), i == tab);
    if (board(tab).asked) return;
    showOwn(tab, 0, 0);
    if (isRacing(tab) && !GetMainPlayer()->CheckRacingTime(false))
        return setText(canvas(tab) + ".SelfInfoCanvs.TipLabel", Texts::NotJustYet);
    board(tab).asked = true;
    board(tab).list.open();
}

void RankFrame::request(int tab, int page) {
    if (isRacing(tab) && !GetMainPlayer()->CheckRacingTime(true)) return board(tab).list.cancelRequest();
    if (const auto type = rankingOf(tab).type) return RequestPlayerRank(page, *type);
    RequestRankConsortia(std::max(page, 0), tab == GuildWealth ? MSG_REQUEST_RANKCONSORTIA::ByWealth
                                                               : MSG_REQUEST_RANKCONSORTIA::ByPower);
}

// --- Players

void RankFrame::showOwn(int tab, int rank, int nobility) {
    auto* own = get<D_Canvas>(canvas(tab) + ".SelfInfoCanvs");
    const Player* player = GetMainPlayer();
    const bool isClub = !rankingOf(tab).type;
    const MSG_RESP_CONSORTIAMYSELF& club = Guild::record();
    own->setVisible(!isClub || Guild::isMember());
    if (isClub) {
        rank = tab == GuildWealth ? club.rankingPlace : club.rank;
    }
    own->SetText("NameLabel", isClub ? text(club.name) : player->GetName());
    own->SetText("RankLabel", rank >= 1 ? std::to_string(rank) : "");
    const int64_t points = tab == Power         ? int64_t(player->GetBattlePower())
                           : tab == GuildWealth ? int64_t(club.wealth)
                                                : int64_t(club.battlePower);
    own->SetText("PointsLabel", isRacing(tab) ? "" : amountText(points));
    own->SetText("TipLabel", rank >= 1 ? 0 : isRacing(tab) ? Texts::NobodyYet : Texts::ClimbHigher);
    own->Show("TipLabel", rank < 1);
    own->Show("StarCanvas", tab == Power);
    own->SetText("StarCanvas.LabelNum", std::to_string(playerDungeons->GetDungensStarSum()));
    showBadge(own, tab, rank >= 1 ? nobility : 0, points);
    if (isClub) {
        own->Show("MarkImg");
        showBanner(own->Find<D_Image>("MarkImg"), club.banner);
    }
    showAward(own, tab, rank);
    board(tab).list.makeRoomForOwn(own);
}

// Shows the badge of a rank in two rankings. By battle power, each player has the badge of his own rank;
// among the racers of one rank, each has the badge of that rank.
void RankFrame::showBadge(D_Canvas* row, int tab, int nobility, int64_t power) {
    const T_NobilityInfo* rank = tab == RacingInClass ? itemTables().GetNobilityInfo(nobility - 1)
                                 : tab == Power ? itemTables().GetNobilityInfoByBattlePower(int32_t(power))
                                                : nullptr;
    row->Show("MarkImg", rank);
    if (rank) row->SetPicture("MarkImg", rank->Icon);
}

void RankFrame::explain(D_Control* icon, int resource) {
    icon->setTag(resource);
    icon->RemoveAllEvent();
    onClick(icon, &RankFrame::_IconClick, Silent);
}

// Shows the rewards of a place: at the end of the season for places within a rank, daily for places among
// all.
void RankFrame::showAward(D_Canvas* row, int tab, int rank) {
    const RacingReward* award = rank < 1               ? nullptr
                                : tab == RacingInClass ? arenaTables().GetRacingSeasonAward(rank)
                                : tab == Racing        ? arenaTables().GetRacingAward(rank)
                                                       : nullptr;
    for (size_t i = 0; i < 2; ++i) {
        const std::string cell = formatText("Reward_%d", int(i + 1));
        const bool has = award && i < award->items.size();
        row->Show(cell, has);
        if (!has) continue;
        const RacingRewardItem& item = award->items[i];
        row->SetText(cell + ".Num", std::to_string(item.count));
        if (size_t(item.id) >= std::size(awards)) continue;
        row->SetPicture(cell + ".Icon", awards[item.id].picture);
        explain(row->Find(cell + ".Icon"), awards[item.id].resource);
    }
}

void RankFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    const auto ranking = std::ranges::find(rankings, std::optional(page.type), &Ranking::type);
    if (!layout() || ranking == std::end(rankings)) return;
    const int tab = int(ranking - rankings) + 1;
    std::vector<RankedPlayer> players;
    for (const auto& entry : Message::entries(page.entries, page.count))
        players.push_back({.userId = entry.user,
                           .name = text(entry.name),
                           .points = tab == Power ? entry.first : 0,
                           .guild = text(entry.guild),
                           .banner = entry.guildMark});
    board(tab).list.show(page.page, page.total, players, [&](D_Canvas* row, int i) {
        const auto& entry = page.entries[i];
        const bool isOwn = entry.user == GetMainPlayer()->GetUserId();
        row->Show("PointsLabel", tab == Power);
        showBadge(row, tab, page.ownNobility, entry.first);
        row->Show("StarCanvas", tab == Power);
        row->SetText("StarCanvas.LabelNum", std::to_string(entry.second));
        explain(row->Find("StarCanvas.ImgStar_1"), Stars);
        row->Show("AtkCanvs", tab == Power && !isOwn);
        row->Enable("AtkCanvs", !entry.isSafe);
        row->SetText("AtkCanvs.Label", Texts::Attack);
        onTap(row->Find("AtkCanvs"), this, [this, user = entry.user] { attack(user); });
        showAward(row, tab, page.rank(i));
    });
    showOwn(tab, page.ownRank, page.ownNobility);
}

void RankFrame::attack(int64_t user) {
    ReviveHeroFrame::Instance()->CheckRevive(this, [this, user](bool revive) {
        if (!revive && !GetMainPlayer()->CheckBattle()) return say(Texts::NoFighters);
        if (GetMainPlayer()->GetProtectEndTime() > 0)
            AlertFrame::Instance()->Show(AlertEndsProtection, {user, EntranceRanks, revive}, this);
        else
            PayAlertFrame::Instance()->DoPay(PayMoney, 0, PayAttack, {user, EntranceRanks, revive});
    });
}

// --- Guilds

void RankFrame::AppendItemConsortia(const MSG_RESP_RANKCONSORTIA& m) {
    const bool byWealth = m.kind == MSG_REQUEST_RANKCONSORTIA::ByWealth;
    if (!layout() || (!byWealth && m.kind != MSG_REQUEST_RANKCONSORTIA::ByPower)) return;
    const auto guilds = whole(m, m.guilds, std::min(m.count, 10));
    std::vector<RankedPlayer> rows;
    for (const auto& guild : guilds) {
        m_guilds[guild.guildId] = guild;
        rows.push_back({.userId = -1,
                        .name = text(guild.name),
                        .points = byWealth ? guild.wealth : guild.battlePower,
                        .isOwnGuild = guild.guildId == Guild::record().guildId});
    }
    const int tab = byWealth ? GuildWealth : GuildPower;
    board(tab).list.show(m.page, m.total, rows, [&](D_Canvas* row, int i) {
        const auto& guild = guilds[size_t(i)];
        showBanner(row->Find<D_Image>("MarkImg"), guild.banner);
        row->Show("StarCanvas", false);
        row->Show("AtkCanvs", false);
        showAward(row, tab, 0);
        row->Enable("ViewCanvs");
        row->SetText("ViewCanvs.Label", Texts::Visit);
        onTap(row->Find("ViewCanvs"), this, [this, id = guild.guildId] { view(id); });
    });
    showOwn(tab, 0, 0);
}

void RankFrame::AppendItemConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& m) {
    if (!layout() || m.kind > MSG_REQUEST_RANKCONSORTIA::ByWealth) return;
    for (const auto& guild : whole(m, m.guilds, m.count)) m_seasons[guild.guildId] = guild.season;
}

void RankFrame::view(int32_t guild) {
    if (guild == Guild::record().guildId) {
        Close();
        return Screens::show("MyConsortiaFrame");
    }
    const auto known = m_guilds.find(guild);
    const auto season = m_seasons.find(guild);
    if (known != m_guilds.end() && season != m_seasons.end())
        ConsortiaViewFrame::Instance()->Show(known->second, season->second, this);
}

void InstallRanks() {
    Screens::add("RankFrame", [] { return RankFrame::Instance(); });
    for (const Ranking& ranking : rankings)
        if (ranking.type)
            Rankings::on(*ranking.type,
                         [](const MSG_RESP_RANKINFO& page) { RankFrame::Instance()->AppendItem(page); });
    GuildLists::guilds.listen([](auto& m) { RankFrame::Instance()->AppendItemConsortia(m); });
    GuildLists::seasons.listen([](auto& m) { RankFrame::Instance()->AppendItemConsortiaEx(m); });
}
