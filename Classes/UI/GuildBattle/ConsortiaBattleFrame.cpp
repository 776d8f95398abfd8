#include "Classes/UI/GuildBattle/ConsortiaBattleFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleMemberFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextReports = 1512,
    TextBattle = 34583,
    TextEnds = 44038,
    TextBegins = 34585,
    TextGuildScore = 34586,
    TextOwnScore = 34587,
    TextReward = 34588,
    TextPlaces = 34590,
    TextNotRunning = 34601,
    TextNotQualified = 34602,
    TextGo = 992600,
    TextNothing = 992601,
    TextHint = 992605,
    TextPoints = 992606
};

constexpr int MostCounted = 199;   // higher numbers of attacks are shown as "199+"
constexpr float ReportsEvery = 5;  // seconds between requests for reports while their page is open

GuildBattle& model() { return *playerGuildBattle; }
// Returns the path of an opponent's card. `i`: the guild's place in `GuildBattle::info().opponents`.
std::string card(size_t i) { return formatText("CanvasMain.CanvasItem_%d", int(i) + 1); }

}  // namespace

// --- The window

void ConsortiaBattleFrame::Show(FormBase* caller) {
    m_caller = caller;
    Show();
}

void ConsortiaBattleFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    ask();
    showPage();
}

void ConsortiaBattleFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"},
                  {"CanvasMain", "CanvasRank", "ReportCanvs"});
    m_tabs.onChoose([this](int tab) { choose(tab); });
    m_banner.attach(get<D_Image>("CanvasMain.BottomCanvas.ImgFlag"));
    find(m_group, "CanvasRank.ConsortiaListBox");
    find(m_ranks, "CanvasRank.MemberListBox");
    find(m_reports, "ReportCanvs.BattleListBox");
    m_pager.attach(this, get<D_Canvas>("CanvasRank.PageCanvs"), [this](int page) { askRanks(page); });
    for (size_t i = 0; i < GuildOpponents; ++i) onClick(card(i), [this, i] { tapOpponent(i); });
    onClick("CanvasMain.BottomCanvas.ImgAdd", [this] {
        if (!model().mayBuyAttacks()) return;
        FunctionHelp::useAtOnce(ClubTicket, this);
        model().RecoverConsortiaBattleTime();
        showOwn();
    });
    onClick("InfoImg", [this] { EventHelpFrame::Instance()->Show(this, EventHelpGuildBattle); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void ConsortiaBattleFrame::_setText() {
    FormBase::_setText();
    const uint32_t tabs[] = {TextBattle, TextPlaces, TextReports};
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.setText(i, tabs[i]);
    const std::pair<const char*, uint32_t> titles[] = {
        {"CanvasMain.BottomCanvas.TeamTitle", TextGuildScore},
        {"CanvasMain.BottomCanvas.PersonTitle", TextOwnScore},
        {"CanvasMain.BottomCanvas.TeamRewardTitle", TextReward},
        {"CanvasMain.BottomCanvas.LabelTitle", Texts::AttacksLeft},
        {"CanvasMain.BottomCanvas.HintLabel", TextHint},
        {"ReportCanvs.DefSucTitle", Texts::TownHeld},
        {"ReportCanvs.DefFailTitle", Texts::TownLost}};
    for (auto [label, text] : titles) setText(label, text);
}

void ConsortiaBattleFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    m_opponent = 0;
    m_pager.forget();
    ask();
    m_tabs.select(Opponents);
    showPage();
}

void ConsortiaBattleFrame::_doClose() {
    m_banner.stop();
    m_chosenGlow.stop();
    FormBase::_doClose();
}

void ConsortiaBattleFrame::ask() {
    if (!model().IsConsortiaBattleInit()) model().MyRequestConsortiaBattleTime();
    if (!model().IsConsortiaBattleNotStart())
        model().MyRequestConsortiaBattleInfo();
    else if (!model().isLastSeasonKnown())
        model().MyRequestConsortiaBattleInfoInactive();
    askReports();
}

// During a season, members of guilds that don't take part may only open the first tab.
bool ConsortiaBattleFrame::mayLookAt(int tab) const {
    if (tab == Opponents) return true;
    if (model().IsConsortiaBattleStart()) {
        if (!model().IsHaveCBQualification()) say(TextNotQualified);
        return model().IsHaveCBQualification();
    }
    if (tab == Reports) return true;
    if (!model().IsConsortiaBattleNotStart()) return false;
    const bool qualified = model().IsLastSeasonHaveCBQualification();
    if (!qualified) say(model().IsLastSeasonNoRanking() ? TextNotRunning : TextNotQualified);
    return qualified;
}

void ConsortiaBattleFrame::choose(int tab) {
    if (!mayLookAt(tab)) return;
    m_tabs.select(tab);
    if (tab == Ranks) {
        m_guild = uint32_t(Guild::record().guildId);
        m_ranks->RemoveAll();
        m_pager.forget();
        if (model().IsConsortiaBattleStart()) model().MyRequestConsortiaBattleInfo();
        m_pager.requestOwnPage();
    }
    if (tab == Reports) askReports();
    showPage();
}

void ConsortiaBattleFrame::showPage() {
    switch (E_CiaBattleTab(m_tabs.selected())) {
        case Opponents:
            showOwn();
            showOpponents();
            break;
        case Ranks: showGroup(); break;
        case Reports: showReports(); break;
    }
    const int fresh = model().newReports();
    show("CanvasTab_3.NumCanvas", fresh);
    setText("CanvasTab_3.NumCanvas.NumLabel", std::to_string(fresh));
}

void ConsortiaBattleFrame::RespInfo() {
    if (IsShow()) showPage();
}

void ConsortiaBattleFrame::RespReport() {
    if (IsShow()) showPage();
}

void ConsortiaBattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_tabs.selected() == Opponents) showTime();
    if (m_tabs.selected() != Reports) return;
    m_untilReports -= seconds;
    if (m_untilReports < 0) askReports();
}

// --- Opponents

void ConsortiaBattleFrame::showTime() {
    const std::string label = "CanvasMain.BottomCanvas.BattleTime";
    if (!model().IsConsortiaBattleInit() || model().IsCBClientCoolTime()) return setText(label, "…");
    setText(label, formatText(GetTextInfo(model().IsConsortiaBattleStart() ? TextEnds : TextBegins),
                              remainingTime(model().secondsLeft())));
}

void ConsortiaBattleFrame::showOwn() {
    const std::string panel = "CanvasMain.BottomCanvas.";
    const bool valid = model().IsConsortiaBattleValid();
    const MSG_RESP_CONSORTIA_BATTLE_INFO& info = model().info();
    const auto number = [&](const char* label, uint32_t value) {
        setText(panel + label, valid ? std::to_string(value) : "–");
    };
    m_banner.show(Guild::record().banner);
    number("TeamTxt", info.guildScore);
    number("PersonTxt", info.ownScore);
    number("RewardTxt", info.guildReward);
    const int bonus = valid ? model().bonus() : 0;
    show(panel + "ExRewardTxt", bonus);
    setText(panel + "ExRewardTxt", formatText("+%d%%", bonus));
    for (const char* part : {"LabelTitle", "LabelTimes", "HintLabel"}) show(panel + part, valid);
    setText(panel + "LabelTimes", formatText("%d/%d", model().attacksLeft(), GuildBattle::attacksMax()));
    get<D_Label>(panel + "LabelTimes")->SetColor(model().attacksLeft() ? Green : Red);
    show(panel + "ImgAdd", model().mayBuyAttacks());
    showTime();
}

void ConsortiaBattleFrame::showOpponents() {
    const bool valid = model().IsConsortiaBattleValid();
    if (!valid) m_opponent = 0;
    if (!m_opponent) m_chosenGlow.stop();
    for (size_t i = 0; i < GuildOpponents; ++i) {
        const ConsortiaBattleOpponentConsortia& guild = model().info().opponents[i];
        const bool there = valid && guild.guildId;
        const bool chosen = there && guild.guildId == m_opponent;
        auto* item = get<D_Canvas>(card(i));
        for (const char* part : {"ImgFlag", "LabelName", "LabelPower", "ImgPower"}) item->Show(part, there);
        item->Show("LabelScore", there && !chosen);
        item->Show("Unknown", !there);
        item->Show("Chosen", chosen);
        item->Show("LabelGo", chosen);
        item->SetText("LabelGo", TextGo);
        if (!there) continue;
        showBanner(item->Find<D_Image>("ImgFlag"), guild.banner);
        item->SetText("LabelName", text(guild.name));
        item->SetText("LabelPower", std::to_string(guild.battlePower));
        item->SetText("LabelScore", formatText(GetTextInfo(TextPoints), int(guild.score)));
    }
}

// Chooses an opponent; a tap on the chosen one shows its members.
void ConsortiaBattleFrame::tapOpponent(size_t i) {
    constexpr int light = 92, burst = 93;  // effects behind the flag and over it
    if (!model().IsConsortiaBattleStart()) return say(TextNotRunning);
    if (!model().IsHaveCBQualification()) return say(TextNotQualified);
    const uint32_t guildId = model().info().opponents[i].guildId;
    if (!guildId) return;
    if (guildId != m_opponent) {
        m_opponent = guildId;
        m_chosenGlow.play(light, get(card(i) + ".ImgFlag"));
        m_chosenGlow.add(burst, get(card(i) + ".ImgFlag"));
        return showOpponents();
    }
    // Before an attack, the player can pay to revive dead heroes.
    const bool canFight = GetMainPlayer()->CheckBattle() || GetMainPlayer()->GetHeroDeathNum();
    if (!canFight) return say(Texts::NoFighters);
    if (const uint32_t why = model().refusal()) return say(why);
    ConsortiaBattleMemberFrame::Instance()->Show(guildId);
    RequestConsortiaBattleMember(guildId);
}

// --- Ranking of the group

void ConsortiaBattleFrame::showGroup() {
    const std::vector<GuildBattle::Standing> group = model().group();
    if (m_group->Count() != int(group.size())) m_group->Build(int(group.size()));
    for (int i = 0; i < m_group->Count(); ++i) {
        const auto& [guild, place] = group[size_t(i)];
        auto* row = m_group->Data(i)->Find<D_Canvas>("ItemCanvas");
        showBanner(row->Find<D_Image>("ImgFlag"), guild.banner);
        row->SetText("LabelRank", std::to_string(place + 1));
        row->SetText("LabelName", text(guild.name));
        row->SetText("LabelPower", std::to_string(guild.battlePower));
        row->SetText("LabelScore", std::to_string(guild.score));
        row->Show("Chosen", guild.guildId == m_guild);
        onTapFor(guild.guildId, row, this, [this, id = guild.guildId] { chooseGuild(id); });
    }
}

void ConsortiaBattleFrame::chooseGuild(uint32_t guildId) {
    if (m_pager.isPending() || guildId == m_guild) return;
    m_guild = guildId;
    m_pager.forget();
    m_pager.ask(0);
    showGroup();
}

// Requests a page of the ranking; page -1 is the one with the player. Between two seasons, the ranking can't
// change, so a page that was received once is shown again.
void ConsortiaBattleFrame::askRanks(int page) {
    const uint8_t wanted = page < 0 ? OwnRankPage : uint8_t(page);
    if (model().IsConsortiaBattleStart()) return RequestConsortiaBattleRank(m_guild, wanted);
    const auto* known =
        page < 0 ? model().GetSelfLastSeasonRankInfo() : model().GetLastSeasonRankInfo(m_guild, wanted);
    if (known)
        showRanks(*known);
    else
        RequestConsortiaBattleRankInactive(m_guild, wanted);
}

void ConsortiaBattleFrame::RespRank(const MSG_RESP_CONSORTIA_BATTLE_RANK& m) {
    if (!layout()) return;
    if (m.result) return m_pager.cancelRequest();
    if (m.guildId == m_guild) showRanks(m);
}

void ConsortiaBattleFrame::showRanks(const MSG_RESP_CONSORTIA_BATTLE_RANK& page) {
    m_pager.answered(page.page, Pager::pagesFor(page.total));
    const auto ranks = GuildBattle::ranksOn(page);
    m_ranks->Build(int(ranks.size()));
    for (int i = 0; i < m_ranks->Count(); ++i) {
        const GuildBattleRank& rank = ranks[size_t(i)];
        auto* row = m_ranks->Data(i)->Find<D_Canvas>("ItemCanvs");
        showRank(row, {.rank = m_pager.rank(i),
                       .name = text(rank.name),
                       .points = rank.score,
                       .isOwn = rank.userId == GetMainPlayer()->GetUserId()});
        row->SetText("LabelPower", std::to_string(rank.battlePower));
    }
}

// --- Reports

void ConsortiaBattleFrame::askReports() {
    m_untilReports = ReportsEvery;
    model().MyRequestConsortiaBattleReport();
}

// Shows an attack on a town of the player's guild.
static void showReport(D_Canvas* row, const ConsortiaBattleReport& report) {
    const bool won = report.points;  // a report with points: the defender has held his town
    const int stars = starsOf(report.destroyed);
    constexpr int largestUnit = 1;  // "2h", not "2h10m"
    row->SetPicture("Edge", won ? "ui/res/report/email_bk_win.png" : "ui/res/report/email_bk_lose.png");
    row->SetText("LabelResult", won ? Texts::Beaten : Texts::TownLost);
    row->Find<D_Label>("LabelResult")->SetColor(won ? Green : Red);
    for (int star = 1; star <= 3; ++star)
        row->SetPicture(formatText("ImgStar_%d", star),
                        star <= stars ? "ui/res/battle/star.png" : "ui/res/battle/star_off.png");
    row->SetText("LabelDamage", formatText("%d%%", percentOf(report.destroyed)));
    row->SetText("LabelTime",
                 formatText(GetTextInfo(Texts::Ago), FormateTimeTrim(report.secondsAgo, largestUnit)));
    row->SetText("NameLabel", text(report.player));
    row->SetText("TitleLabel", text(report.guild));
    showBanner(row->Find<D_Image>("ImageFlag"), report.banner);
    row->Show("ScoreCanvas", won);
    row->SetText("ScoreCanvas.LabelNum", formatText("+%d", int(report.points)));
}

void ConsortiaBattleFrame::showReports() {
    const auto count = [](int towns) {
        return towns > MostCounted ? formatText("%d+", MostCounted) : std::to_string(towns);
    };
    setText("ReportCanvs.DefSucLabel", count(model().townsHeld()));
    setText("ReportCanvs.DefFailLabel", count(model().townsLost()));
    const std::vector<ConsortiaBattleReport>& reports = model().WatchConsortiaBattleReport();
    show("ReportCanvs.LabelNothing", reports.empty());
    setText("ReportCanvs.LabelNothing.Label", TextNothing);
    buildInPlace(m_reports, int(reports.size()));
    for (int i = 0; i < m_reports->Count(); ++i)
        showReport(m_reports->Data(i)->Find<D_Canvas>("ItemCanvas"), reports[size_t(i)]);
}
