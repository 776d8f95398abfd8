#include "Classes/UI/Flame/FlamePages.h"

#include <algorithm>
#include <ctime>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Flame/FlameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFetch = 44027,
    TextGuard = 44028,
    TextGo = 44031,
    TextStop = 44032,
    TextEndsIn = 44038,
    TextWorthNow = 44039,
    TextAboutFlame = 44041,
    TextAboutFetching = 44042,
    TextAboutGuarding = 44043,
    TextGenerous = 44044,
    TextNoThief = 992701,
    TextNoRecords = 992703
};

// How many rows this page has if the whole list has `total` rows.
int rowsOf(int total, int page) { return std::clamp(total - page * Pager::RowsAPage, 0, Pager::RowsAPage); }

// How high a guild's flame burns, in steps of about a quarter, since players mustn't see exactly how high
// those of other guilds are.
int roughHeight(const FlameRank& flame) {
    const int percent = flame.most ? flame.value * 100 / flame.most : 0;
    if (percent >= 100) return percent;
    if (percent >= 75) return 75;
    if (percent >= 50) return 50;
    return percent > 0 ? 25 : 0;
}

// Whether one of the player's heroes has a high enough level to be sent.
bool hasGrownHero() {
    return std::ranges::any_of(ownHeroes(),
                               [](const auto& own) { return own.second->GetLvl() >= Flame::LeastLevel; });
}

// `time`: in seconds since 1970; 0: never.
std::string clockTime(uint32_t time) {
    if (!time) return "--:--:--";
    const std::time_t seconds = time;
    std::tm local{};
    localtime_r(&seconds, &local);
    return formatText("%02d:%02d:%02d", local.tm_hour, local.tm_min, local.tm_sec);
}

}  // namespace

void showWay(D_Canvas* row, const T_HeroInfo* kind, int travelled, int total) {
    auto* bar = row->Find<D_Progress>("WayPro");
    bar->SetMaximum(std::max(total, 1));
    bar->SetContentValue(std::clamp(travelled, 0, total));
    auto* face = row->Find<D_Image>("HeroImg");
    face->setVisible(kind);
    if (!kind) return;
    face->SetImage(kind->Icon_s);
    const float part = float(std::clamp(travelled, 0, total)) / float(std::max(total, 1));
    const float room = float(bar->Width() - face->Width());
    const bool fromTheRight = IsArial();
    face->setPositionX(bar->getPosition().x + room * (fromTheRight ? 1 - part : part));
}

// --- The overview

void FlameOverviewPage::attach(FlameFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("BaseInfoCanvas");
    m_banner.attach(m_page->Find<D_Image>("MarkImg"));
    onTap(m_page->Find("CanvasOK"), frame, [] { RequestFlameReward(); });
}

void FlameOverviewPage::setText() {
    const std::pair<const char*, uint32_t> texts[] = {
        {"CanvasOK.Label", Texts::Take}, {"About_1", TextAboutFlame}, {"About_2", TextAboutFetching},
        {"About_3", TextAboutGuarding},  {"Title_1", Texts::Reward},  {"Title_2", TextFetch},
        {"Title_3", TextGuard}};
    for (auto [label, text] : texts) m_page->SetText(label, text);
}

// Starts the banner's glow, which has stopped when the window was closed.
void FlameOverviewPage::open() { m_banner.show(Guild::record().banner); }

void FlameOverviewPage::refresh() {
    Flame& flame = *playerFlame;
    const MSG_RESP_FLAME_INFO& info = flame.info();
    const bool known = flame.isKnown(), waits = known && info.rewardWaits == 1;
    if (m_banner.banner() != Guild::record().banner) m_banner.show(Guild::record().banner);
    m_page->SetText("Name", text(Guild::record().name));
    m_page->SetText("LabelFlame", known ? formatText("%d/%d", info.value, info.most) : "–");
    m_page->SetText("LabelRank", known && info.rank >= 0 ? std::to_string(info.rank + 1) : "–");
    auto* fire = m_page->Find<D_Progress>("FlamePro");
    fire->SetMaximum(std::max<int>(info.most, 1));
    fire->SetContentValue(known ? info.value : 0);
    const int64_t left = flame.secondsLeft();
    const std::string time =
        left > 0 ? formatText(GetTextInfo(TextEndsIn), remainingTime(left)) : GetTextInfo(Texts::NotOpenYet);
    m_page->SetText("LabelTime", known ? time : "");
    m_page->SetText("LabelTitle", waits || left <= 0 ? Texts::Reward : TextWorthNow);
    showRewards(m_page->Find<D_Canvas>("CanvasReward"), flame.reward().goods(), m_frame);
    m_page->Enable("CanvasOK", waits);
}

// --- Flames of other guilds

void FlameGuildsPage::attach(FlameFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("GrabListCanvas");
    m_list = m_page->Find<D_ListBox>("GrabListBox");
    m_pager.attach(frame, m_page->Find<D_Canvas>("PageCanvs"),
                   [this](int page) { RequestFlameRank(uint16_t(page), m_onlyHigh); });
    onTap(m_page->Find("SwitchCanvs"), frame, [this] {
        listOnlyHigh(!m_onlyHigh);
        m_list->RemoveAll();
        m_page->Show("LabelLoading");
        m_pager.forget();
        m_pager.ask(0);
    });
}

void FlameGuildsPage::reset() {
    FlameListPage::reset();
    listOnlyHigh(false);
}

void FlameGuildsPage::listOnlyHigh(bool onlyHigh) {
    m_onlyHigh = onlyHigh;
    // Names what the next tap lists.
    m_page->SetText("SwitchCanvs.Label", onlyHigh ? Texts::All : TextGenerous);
}

void FlameGuildsPage::AppendRankInfo(const MSG_RESP_FLAME_RANK& m) {
    if (!m_page) return;
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    m_page->Show("LabelLoading", false);
    const bool canSend = hasGrownHero();
    m_list->Build(rowsOf(m.total, m.page));
    for (int i = 0; i < m_list->Count(); ++i) {
        const FlameRank& flame = m.ranks[i];
        const bool own = flame.guildId == uint32_t(Guild::record().guildId);
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->SetText("RankLabel", std::to_string(flame.rank + 1));
        row->SetText("NameLabel", own ? text(Guild::record().name) : "?????");
        row->Show("Own", own);
        row->SetText("LabelNum", std::to_string(flame.thieves));
        row->SetText("LabelFlame", formatText("%d%%", roughHeight(flame)));
        row->Show("GrabCanvs", !own);
        row->SetText("GrabCanvs.Label", TextGo);
        row->Find<D_Canvas>("GrabCanvs")->SetGray(!canSend);  // the next page says why
        onTap(row->Find("GrabCanvs"), m_frame,
              [this, id = flame.guildId] { m_frame->heroes.openToSteal(id); });
    }
}

// --- Thieves

void FlameThievesPage::attach(FlameFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("DefendListCanvas");
    m_list = m_page->Find<D_ListBox>("DefendListBox");
    m_pager.attach(frame, m_page->Find<D_Canvas>("PageCanvs"),
                   [](int page) { RequestFlameDefendList(uint16_t(page)); });
    onTap(m_page->Find("ReflashCanvs"), frame, [this] { m_pager.ask(m_pager.page()); });
}

void FlameThievesPage::setText() { m_page->SetText("LabelNobody.Label", TextNoThief); }

void FlameThievesPage::AppendDefendInfo(const MSG_RESP_FLAME_DEFEND_LIST& m) {
    if (!m_page) return;
    if (m.result) return m_pager.cancelRequest();
    // Removes the rows of another page, so that `showThieves` builds the list anew, from its top.
    if (m.page != m_thieves.page) m_list->RemoveAll();
    m_thieves = m;
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    showThieves();
}

void FlameThievesPage::showThieves() {
    constexpr int redFrom = 119;  // when so many seconds are left, the time turns red
    const int count = rowsOf(m_thieves.total, m_thieves.page);
    m_page->Show("LabelNobody", !count);
    if (m_list->Count() != count) m_list->Build(count);
    for (int i = 0; i < m_list->Count(); ++i) {
        const FlameThief& thief = m_thieves.thieves[i];
        const T_HeroInfo* kind = heroTables().GetHeroInfo(thief.kind);
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showBanner(row->Find<D_Image>("MarkImg"), thief.banner);
        row->SetText("NameLabel", text(thief.guild));
        row->SetText("DefendCanvs.Label", TextStop);
        row->SetText("TimeLabel", FormateTimeTrim(thief.left));
        row->Find<D_Label>("TimeLabel")->SetColor(thief.left > redFrom ? White : Red);
        const int total = secondsToFlame(kind ? kind->Move_Speed : 0);
        showWay(row, kind, total - thief.left, total);
        const int64_t shown = thief.userId ^ int64_t(thief.number) << 32;  // differs for each thief
        onTapFor(shown, row->Find("DefendCanvs"), m_frame,
                 [this, thief] { m_frame->heroes.openToStop(thief); });
    }
}

// Lets the thieves go on. If one of them gets home, the list is requested again.
void FlameThievesPage::update(int seconds) {
    bool hasArrived = false;
    for (int i = 0; i < rowsOf(m_thieves.total, m_thieves.page); ++i) {
        FlameThief& thief = m_thieves.thieves[i];
        if (thief.left <= 0) continue;
        thief.left = std::max(thief.left - seconds, 0);
        hasArrived |= thief.left == 0;
    }
    showThieves();
    if (hasArrived) m_pager.ask(m_pager.page());
}

// --- The members who have helped the flame most

void FlameRecordsPage::attach(FlameFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("RecordCanvas");
    m_list = m_page->Find<D_ListBox>("RecodeListBox");
    m_pager.attach(frame, m_page->Find<D_Canvas>("PageCanvs"),
                   [](int page) { RequestFlameRecord(uint8_t(page)); });
}

void FlameRecordsPage::setText() { m_page->SetText("LabelNobody.Label", TextNoRecords); }

void FlameRecordsPage::AppendFlameRecordInfo(const MSG_RESP_FLAME_RECORD& m) {
    if (!m_page) return;
    if (m.result) return m_pager.cancelRequest();
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    m_list->Build(rowsOf(m.total, m.page));
    m_page->Show("LabelNobody", !m_list->Count());
    for (int i = 0; i < m_list->Count(); ++i) {
        const FlameRecord& record = m.records[i];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showRank(row, {.rank = m_pager.rank(i), .name = text(record.player), .points = record.points});
        row->SetText("PowerLabel", std::to_string(record.battlePower));
        row->SetText("GradTimeLabel", clockTime(record.time));
    }
}
