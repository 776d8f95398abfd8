#include "Classes/UI/Ranks/RankFrame.h"

#include <optional>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/UI/Guild/GuildLists.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextAll = 34842, TextInClass = 34855, TextWealth = 36161, TextClubs = 36163 };

constexpr int NoTab = 0, NotRanked = 0, NoNobility = 0;

// The buttons at the top of the window. Two of them have two rankings each.
enum { PowerButton, RacesButton, ClubsButton };

struct Ranking {
    const char* canvas;                 // its page in the layout
    int button;                         // the button at the top that opens it
    std::optional<RankType> type = {};  // none for guilds, which have messages of their own
    int other = NoTab;                  // the ranking to which a switch on this page leads
    uint32_t switchText = 0;            // the text of that switch
};
// In the order of `E_RankFrameTab`.
constexpr Ranking rankings[] = {
    {.canvas = "RankCanvas", .button = PowerButton, .type = RankPower},
    {.canvas = "RacingCanvas",
     .button = RacesButton,
     .type = RankRacing,
     .other = RankFrame::RacingInClass,
     .switchText = TextInClass},
    {.canvas = "RacingNobilibyCanvas",
     .button = RacesButton,
     .type = RankRacingInClass,
     .other = RankFrame::Racing,
     .switchText = TextAll},
    {.canvas = "ConsortiaWealthCanvas",
     .button = ClubsButton,
     .other = RankFrame::GuildPower,
     .switchText = Texts::BattlePower},
    {.canvas = "ConsortiaPowerCanvas",
     .button = ClubsButton,
     .other = RankFrame::GuildWealth,
     .switchText = TextWealth},
};
static_assert(std::size(rankings) == RankFrame::LastTab);
const Ranking& rankingOf(int tab) { return rankings[tab - 1]; }

// `NoTab`: another screen shows this ranking.
int tabOf(RankType type) {
    const auto found = std::ranges::find(rankings, std::optional(type), &Ranking::type);
    return found == std::end(rankings) ? NoTab : int(found - rankings) + 1;
}
// Returns the tab for a `MSG_REQUEST_RANKCONSORTIA::Kind`. `NoTab`: the list isn't a ranking.
int tabOfGuilds(int kind) {
    if (kind == MSG_REQUEST_RANKCONSORTIA::ByWealth) return RankFrame::GuildWealth;
    return kind == MSG_REQUEST_RANKCONSORTIA::ByPower ? RankFrame::GuildPower : NoTab;
}

// How the rewards of races are shown, by `RacingRewardItem::Id`.
struct RewardLook {
    const char* picture;
    int resource;
};
constexpr RewardLook rewardLooks[] = {{"ui/res/giftbag/type_3.png", Resource::Ribbons},
                                      {"ui/res/giftbag/type_9.png", Resource::Receipts}};
static_assert(std::size(rewardLooks) == RacingRewardItem::Receipts + 1);
constexpr int Stars = 13;  // the resource id of stars

// Returns the reward for a place; null: none. Rewards among all racers are daily; those among the racers with
// the same title are given at the end of the season.
const RacingReward* rewardFor(int tab, int rank) {
    if (rank < 1) return nullptr;
    switch (tab) {
        case RankFrame::Racing: return arenaTables().GetRacingAward(rank);
        case RankFrame::RacingInClass: return arenaTables().GetRacingSeasonAward(rank);
        default: return nullptr;
    }
}

// Returns the title whose badge a row shows; null: none. In the ranking by battle power, it is that of the
// player in the row. In the ranking of racers with the same title, it is this title, whose number is
// `nobility`.
const T_NobilityInfo* titleFor(int tab, int nobility, int64_t power) {
    switch (tab) {
        case RankFrame::Power: return itemTables().GetNobilityInfoByBattlePower(int32_t(power));
        case RankFrame::RacingInClass: return itemTables().GetNobilityInfo(nobility - 1);
        default: return nullptr;
    }
}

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
    m_buttons.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_buttons.onChoose([this](int button) {
        if (button != m_buttons.selected()) _changeTab(m_last[size_t(button)]);
    });
    for (int tab = Power; tab <= LastTab; ++tab) {
        board(tab).list.attach(this, canvas(tab), EntranceRanks,
                               [this, tab](int page) { request(tab, page); });
        explain(get(canvas(tab) + ".SelfInfoCanvs.StarCanvas.ImgStar_1"), Stars);
        const int other = rankingOf(tab).other;
        show(canvas(tab) + ".SwitchCanvs", other != NoTab);
        if (other != NoTab) onClick(canvas(tab) + ".SwitchCanvs", [this, other] { _changeTab(other); });
    }
    board(Power).list.pager().keepArrowsEnabled();
}

void RankFrame::_setText() {
    FormBase::_setText();
    SetTitle("");
    m_buttons.setText(PowerButton, Texts::BattlePower);
    m_buttons.setText(RacesButton, Texts::Races);
    m_buttons.setText(ClubsButton, TextClubs);
    for (const Ranking& ranking : rankings)
        if (ranking.other != NoTab)
            setText(std::string(ranking.canvas) + ".SwitchCanvs.Label", ranking.switchText);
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
    m_buttons.select(button);
    for (int i = Power; i <= LastTab; ++i) show(canvas(i), i == tab);
    if (board(tab).asked) return;
    if (rankingOf(tab).type)
        showOwn(tab, NotRanked, NoNobility);
    else
        showOwnGuild(tab);
    if (isRacing(tab) && !GetMainPlayer()->CheckRacingTime(WithoutTelling))
        return setText(canvas(tab) + ".SelfInfoCanvs.TipLabel", Texts::NotJustYet);
    board(tab).asked = true;
    board(tab).list.open();
}

void RankFrame::request(int tab, int page) {
    if (isRacing(tab) && !GetMainPlayer()->CheckRacingTime(TellingWhen))
        return board(tab).list.cancelRequest();
    if (const auto type = rankingOf(tab).type) return RequestPlayerRank(page, *type);
    RequestRankConsortia(std::max(page, 0), tab == GuildWealth ? MSG_REQUEST_RANKCONSORTIA::ByWealth
                                                               : MSG_REQUEST_RANKCONSORTIA::ByPower);
}

// --- Players

void RankFrame::showOwn(int tab, int rank, int nobility) {
    const Player* player = GetMainPlayer();
    const auto power = int64_t(player->GetBattlePower());
    D_Canvas* own = fillOwn(tab, rank, player->GetName(), isRacing(tab) ? "" : amountText(power));
    own->setVisible(true);
    own->SetText("StarCanvas.LabelNum", std::to_string(playerDungeons->GetDungensStarSum()));
    showBadge(own, tab, rank >= 1 ? nobility : NoNobility, power);
    board(tab).list.makeRoomForOwn(own);
}

D_Canvas* RankFrame::fillOwn(int tab, int rank, const std::string& name, const std::string& points) {
    auto* own = get<D_Canvas>(canvas(tab) + ".SelfInfoCanvs");
    const bool isRanked = rank >= 1;
    own->SetText("NameLabel", name);
    own->SetText("RankLabel", isRanked ? std::to_string(rank) : "");
    own->SetText("PointsLabel", points);
    own->SetText("TipLabel", isRacing(tab) ? Texts::NobodyYet : Texts::ClimbHigher);
    own->Show("TipLabel", !isRanked);
    own->Show("StarCanvas", tab == Power);
    showAward(own, tab, rank);
    return own;
}

void RankFrame::showBadge(D_Canvas* row, int tab, int nobility, int64_t power) {
    const T_NobilityInfo* title = titleFor(tab, nobility, power);
    row->Show("MarkImg", title);
    if (title) row->SetPicture("MarkImg", title->Icon);
}

void RankFrame::explain(D_Control* icon, int resource) {
    icon->setTag(resource);
    icon->RemoveAllEvent();  // rows are filled again and again
    onClick(icon, &RankFrame::_IconClick, Silent);
}

void RankFrame::showAward(D_Canvas* row, int tab, int rank) {
    constexpr size_t cells = 2;
    const RacingReward* reward = rewardFor(tab, rank);
    for (size_t i = 0; i < cells; ++i) {
        const std::string cell = formatText("Reward_%d", int(i + 1));
        const bool has = reward && i < reward->items.size();
        row->Show(cell, has);
        if (!has) continue;
        const RacingRewardItem& item = reward->items[i];
        row->SetText(cell + ".Num", std::to_string(item.count));
        if (size_t(item.id) >= std::size(rewardLooks)) continue;
        row->SetPicture(cell + ".Icon", rewardLooks[item.id].picture);
        explain(row->Find(cell + ".Icon"), rewardLooks[item.id].resource);
    }
}

void RankFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    const int tab = tabOf(page.type);
    if (!layout() || tab == NoTab) return;
    const bool byPower = tab == Power;
    std::vector<RankedPlayer> players;
    for (const auto& entry : Message::entries(page.entries, page.count))
        players.push_back({.userId = entry.user,
                           .name = text(entry.name),
                           .points = byPower ? entry.battlePower() : 0,
                           .guild = text(entry.guild),
                           .banner = entry.guildMark});
    board(tab).list.show(page.page, page.total, players, [&](D_Canvas* row, int i) {
        const auto& entry = page.entries[i];
        const bool isOwn = entry.user == GetMainPlayer()->GetUserId();
        row->Show("PointsLabel", byPower);
        showBadge(row, tab, page.ownNobility, entry.battlePower());
        row->Show("StarCanvas", byPower);
        row->SetText("StarCanvas.LabelNum", std::to_string(entry.roadStars()));
        explain(row->Find("StarCanvas.ImgStar_1"), Stars);
        row->Show("AtkCanvs", byPower && !isOwn);
        row->SetText("AtkCanvs.Label", Texts::Attack);
        onTap(row->Find("AtkCanvs"), this, [this, user = entry.user] { attack(user); });
        row->Enable("AtkCanvs", !entry.isSafe);  // after `onTap`, which enables it
        showAward(row, tab, page.rank(i));
    });
    showOwn(tab, page.ownRank, page.ownNobility);
}

void RankFrame::attack(int64_t user) {
    ReviveHeroFrame::Instance()->CheckRevive(this, [this, user](bool revive) {
        if (!revive && !GetMainPlayer()->CheckBattle()) return say(Texts::NoFighters);
        constexpr int price = 0;
        if (GetMainPlayer()->GetProtectEndTime() > 0)
            AlertFrame::Instance()->Show(AlertEndsProtection, {user, EntranceRanks, revive}, this);
        else
            PayAlertFrame::Instance()->DoPay(PayMoney, price, PayAttack, {user, EntranceRanks, revive});
    });
}

// --- Guilds

void RankFrame::showOwnGuild(int tab) {
    const MSG_RESP_CONSORTIAMYSELF& club = Guild::record();
    const bool byWealth = tab == GuildWealth;
    D_Canvas* own = fillOwn(tab, byWealth ? club.rankingPlace : club.rank, text(club.name),
                            amountText(byWealth ? club.wealth : club.battlePower));
    own->setVisible(Guild::isMember());
    own->Show("MarkImg");
    showBanner(own->Find<D_Image>("MarkImg"), club.banner);
    board(tab).list.makeRoomForOwn(own);
}

void RankFrame::AppendItemConsortia(const MSG_RESP_RANKCONSORTIA& m) {
    const int tab = tabOfGuilds(m.kind);
    if (!layout() || tab == NoTab) return;
    const auto guilds = arrived(m, m.guilds, std::min(m.count, Pager::RowsAPage));
    std::vector<RankedPlayer> rows;
    for (const auto& guild : guilds) {
        m_guilds[guild.guildId] = guild;
        rows.push_back({.userId = RankedPlayer::Guild,
                        .name = text(guild.name),
                        .points = tab == GuildWealth ? guild.wealth : guild.battlePower,
                        .isOwnGuild = guild.guildId == Guild::record().guildId});
    }
    board(tab).list.show(m.page, m.total, rows, [&](D_Canvas* row, int i) {
        const auto& guild = guilds[size_t(i)];
        showBanner(row->Find<D_Image>("MarkImg"), guild.banner);
        row->Show("StarCanvas", false);
        row->Show("AtkCanvs", false);
        showAward(row, tab, NotRanked);
        row->Enable("ViewCanvs");
        onTap(row->Find("ViewCanvs"), this, [this, id = guild.guildId] { view(id); });
    });
    showOwnGuild(tab);
}

void RankFrame::AppendItemConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& m) {
    if (!layout() || tabOfGuilds(m.kind) == NoTab) return;
    for (const auto& guild : arrived(m, m.guilds, m.count)) m_seasons[guild.guildId] = guild.season;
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
