#include "Classes/UI/Flame/FlameFrame.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextRecords = 34648,
    TextNoFlame = 44015,
    TextNotYet = 44022,
    TextChooseHero = 44024,
    TextOverview = 44026,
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
    TextNobodyFree = 44046,
    TextTriesLeft = 992700,
    TextNoThief = 992701,
    TextNobodyAway = 992702,
    TextNoRecords = 992703
};

// From left to right; the first is "CanvasTab_1".
constexpr struct {
    E_FlameFrameTab page;
    uint32_t text;
} tabs[] = {{FlameOverview, TextOverview},
            {FlameGrabList, TextFetch},
            {FlameDefendList, TextGuard},
            {FlameRecords, TextRecords}};

const std::string heroPage = "InfoCanvas.";
const std::string guildList = "GrabListCanvas.GrabListBox", thiefList = "DefendListCanvas.DefendListBox";

Flame& model() { return *playerFlame; }

// For the pages on which the player chooses a hero, returns the list of guilds or thieves, since these pages
// have its tab and lead back to it. For all other pages, returns the page itself.
E_FlameFrameTab listOf(E_FlameFrameTab page) {
    if (page == FlameGrab) return FlameGrabList;
    if (page == FlameDefend) return FlameDefendList;
    return page;
}

// How many rows this page has if the whole list has `total` rows.
int rowsOf(int total, int page) { return std::clamp(total - page * Pager::RowsAPage, 0, Pager::RowsAPage); }

// Shows how far a hero has come: his portrait moves along the bar. `kind` is null for unknown heroes.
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

// --- The window

void FlameFrame::Show(E_FlameFrameTab page, FormBase* caller) {
    m_caller = caller;
    FormBase::Show();
    show("BackImg", m_caller);
    for (Pager* pages : {&m_guildPages, &m_thiefPages, &m_recordPages}) pages->forget();
    listOnlyHigh(false);
    RequestFlameInfo();
    open(page);
}

void FlameFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    RequestFlameInfo();
    open(m_page);
}

void FlameFrame::Close(bool animated) {
    m_banner.stop();
    FormBase::Close(animated);
}

void FlameFrame::_doClose() {
    m_banner.stop();
    FormBase::_doClose();
}

void FlameFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { tapTab(tab); });
    m_banner.attach(get<D_Image>("BaseInfoCanvas.MarkImg"));
    m_guildPages.attach(this, get<D_Canvas>("GrabListCanvas.PageCanvs"),
                        [this](int page) { RequestFlameRank(uint16_t(page), m_onlyHigh); });
    m_thiefPages.attach(this, get<D_Canvas>("DefendListCanvas.PageCanvs"),
                        [](int page) { RequestFlameDefendList(uint16_t(page)); });
    m_recordPages.attach(this, get<D_Canvas>("RecordCanvas.PageCanvs"), [](int page) {
        model().recordPage = uint8_t(page);
        RequestFlameRecord(uint8_t(page));
    });
    onClick("GrabListCanvas.SwitchCanvs", [this] {
        listOnlyHigh(!m_onlyHigh);
        get<D_ListBox>(guildList)->RemoveAll();
        show("GrabListCanvas.LabelLoading");
        m_guildPages.forget();
        m_guildPages.ask(0);
    });
    onClick("DefendListCanvas.ReflashCanvs", [this] { m_thiefPages.ask(m_thiefPages.page()); });
    onClick("BaseInfoCanvas.CanvasOK", [] { RequestFlameReward(); });
    m_heroes.attach(this, {.list = heroPage + "HeroListBox"});
    m_heroes.offer([](const Hero& hero) { return model().isFree(hero); });
    m_heroes.onTap([this](uint32_t hero) { choose(hero); });
    onClick(heroPage + "CanvasBegin", [this] { begin(); });
    onClick("InfoImg", [this] { EventHelpFrame::Instance()->Show(this, EventHelpFlame); });
    onClick("BackImg", [this] { back(); });
}

void FlameFrame::_setText() {
    FormBase::_setText();
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.setText(i, tabs[i].text);
    const std::pair<const char*, uint32_t> texts[] = {
        {"BaseInfoCanvas.CanvasOK.Label", Texts::Take},
        {"BaseInfoCanvas.About_1", TextAboutFlame},
        {"BaseInfoCanvas.About_2", TextAboutFetching},
        {"BaseInfoCanvas.About_3", TextAboutGuarding},
        {"BaseInfoCanvas.Title_1", Texts::Reward},
        {"BaseInfoCanvas.Title_2", TextFetch},
        {"BaseInfoCanvas.Title_3", TextGuard},
        {"DefendListCanvas.LabelNobody.Label", TextNoThief},
        {"RecordCanvas.LabelNobody.Label", TextNoRecords},
        {"InfoCanvas.GrabCanvas.LabelNobody.Label", TextNobodyAway}};
    for (auto [label, text] : texts) setText(label, text);
}

void FlameFrame::open(E_FlameFrameTab page) {
    m_page = page;
    for (int i = 0; i < m_tabs.count(); ++i)
        if (tabs[i].page == listOf(page)) m_tabs.select(i);
    const bool choosesHero = page == FlameGrab || page == FlameDefend;
    show("BaseInfoCanvas", page == FlameOverview);
    show("GrabListCanvas", page == FlameGrabList);
    show("DefendListCanvas", page == FlameDefendList);
    show("RecordCanvas", page == FlameRecords);
    show("InfoCanvas", choosesHero);
    show("BackImg", choosesHero || m_caller);
    switch (page) {
        case FlameOverview: break;
        case FlameGrabList: m_guildPages.ask(m_guildPages.page()); break;
        case FlameDefendList: m_thiefPages.ask(m_thiefPages.page()); break;
        case FlameRecords: m_recordPages.ask(m_recordPages.page()); break;
        case FlameGrab:
        case FlameDefend: openHeroes(); break;
    }
    Reflash();
}

void FlameFrame::tapTab(int tab) {
    const E_FlameFrameTab page = tabs[tab].page;
    if (page == FlameGrabList || page == FlameDefendList) {
        if (!model().isKnown()) return;
        if (model().opensIn() > 0) return say(TextNotYet);
        if (model().info().rank == -1) return say(TextNoFlame);
    }
    open(page);
}

void FlameFrame::back() {
    if (m_page != listOf(m_page)) return open(listOf(m_page));
    closeToCaller();
}

void FlameFrame::Reflash() {
    if (!IsShow()) return;
    if (m_page == FlameOverview) showOverview();
    showHeader();
    showTries();
}

// Shows the player's guild above the lists, if it has a rank among the flames.
void FlameFrame::showHeader() {
    const MSG_RESP_FLAME_INFO& info = model().info();
    const bool isList = m_page == FlameGrabList || m_page == FlameDefendList || m_page == FlameRecords;
    show("SelfInfoCanvs", isList && model().isKnown() && info.rank != -1);
    auto* own = get<D_Canvas>("SelfInfoCanvs");
    showBanner(own->Find<D_Image>("MarkImg"), Guild::record().banner);
    own->SetText("NameLabel", text(Guild::record().name));
    own->SetText("NumLabel", formatText("%d/%d", info.value, info.most));
    own->SetText("RankLabel", std::to_string(info.rank + 1));
}

void FlameFrame::Update(float seconds) {
    if (!IsShow()) return;
    const int passed = int(std::lround(seconds));
    if (m_page == FlameOverview) showOverview();
    if (m_page == FlameDefendList) moveThieves(passed);
    if (m_page == FlameGrab) moveTravellers(passed);
    showTries();
}

// --- The overview

void FlameFrame::showOverview() {
    const std::string place = "BaseInfoCanvas.";
    const MSG_RESP_FLAME_INFO& info = model().info();
    const bool known = model().isKnown(), waits = known && info.rewardWaits == 1;
    if (m_banner.banner() != Guild::record().banner) m_banner.show(Guild::record().banner);
    setText(place + "Name", text(Guild::record().name));
    setText(place + "LabelFlame", known ? formatText("%d/%d", info.value, info.most) : "–");
    setText(place + "LabelRank", known && info.rank >= 0 ? std::to_string(info.rank + 1) : "–");
    auto* fire = get<D_Progress>(place + "FlamePro");
    fire->SetMaximum(std::max<int>(info.most, 1));
    fire->SetContentValue(known ? info.value : 0);
    const int64_t left = model().secondsLeft();
    const std::string time =
        left > 0 ? formatText(GetTextInfo(TextEndsIn), remainingTime(left)) : GetTextInfo(Texts::NotOpenYet);
    setText(place + "LabelTime", known ? time : "");
    setText(place + "LabelTitle", waits || left <= 0 ? Texts::Reward : TextWorthNow);
    showRewards(get<D_Canvas>(place + "CanvasReward"), model().reward().goods(), this);
    enable(place + "CanvasOK", waits);
}

// --- Flames of other guilds

void FlameFrame::listOnlyHigh(bool onlyHigh) {
    m_onlyHigh = onlyHigh;
    // Names what the next tap lists.
    setText("GrabListCanvas.SwitchCanvs.Label", onlyHigh ? Texts::All : TextGenerous);
}

// Fills the page even if another one is open by now, since the player can return to it.
void FlameFrame::AppendRankInfo(const MSG_RESP_FLAME_RANK& m) {
    if (!layout()) return;
    m_guildPages.answered(m.page, Pager::pagesFor(m.total));
    show("GrabListCanvas.LabelLoading", false);
    auto* list = get<D_ListBox>(guildList);
    const bool canSend = hasGrownHero();
    list->Build(rowsOf(m.total, m.page));
    for (int i = 0; i < list->Count(); ++i) {
        const FlameRank& flame = m.ranks[i];
        const bool own = flame.guildId == uint32_t(Guild::record().guildId);
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->SetText("RankLabel", std::to_string(flame.rank + 1));
        row->SetText("NameLabel", own ? text(Guild::record().name) : "?????");
        row->Show("Own", own);
        row->SetText("LabelNum", std::to_string(flame.thieves));
        row->SetText("LabelFlame", formatText("%d%%", roughHeight(flame)));
        row->Show("GrabCanvs", !own);
        row->SetText("GrabCanvs.Label", TextGo);
        row->Find<D_Canvas>("GrabCanvs")->SetGray(!canSend);  // the next page says why
        onTap(row->Find("GrabCanvs"), this, [this, id = flame.guildId] { openGuild(id); });
    }
}

void FlameFrame::openGuild(uint32_t guildId) {
    m_travellers = {};
    m_guild = guildId;
    open(FlameGrab);
}

void FlameFrame::RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m) {
    if (!layout()) return;
    m_travellers = m;
    showTravellers();
    ReflashFlameFreeHero();
}

void FlameFrame::showTravellers() {
    std::vector<std::pair<const Hero*, FlameTraveller>> away;
    for (const FlameTraveller& traveller :
         Message::entries(m_travellers.travellers, m_travellers.travellerCount))
        if (const Hero* hero = ownHero(traveller.hero)) away.emplace_back(hero, traveller);
    auto* list = get<D_ListBox>(heroPage + "GrabCanvas.GrabHeroListBox");
    if (list->Count() != int(away.size())) list->Build(int(away.size()));
    show(heroPage + "GrabCanvas.LabelNobody", away.empty());
    for (int i = 0; i < list->Count(); ++i) {
        const auto& [hero, traveller] = away[size_t(i)];
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showWay(row, hero->GetHeroInfo(), traveller.travelled, traveller.total);
        row->SetText("TimeLabel", FormateTimeTrim(std::max(traveller.total - traveller.travelled, 0)));
    }
}

// Lets the player's heroes go on. If one of them gets home, the list is requested again.
void FlameFrame::moveTravellers(int seconds) {
    bool hasArrived = false;
    const int count = std::min<int>(m_travellers.travellerCount, std::size(m_travellers.travellers));
    for (int i = 0; i < count; ++i) {
        FlameTraveller& hero = m_travellers.travellers[i];
        if (hero.travelled >= hero.total) continue;
        hero.travelled = std::min(hero.travelled + seconds, hero.total);
        hasArrived |= hero.travelled == hero.total;
    }
    showTravellers();
    if (hasArrived) ReflashSelGrabHero();
}

void FlameFrame::ReflashSelGrabHero() {
    if (IsShow() && m_page == FlameGrab) RequestFlameGrabHero(m_guild);
}

// --- Thieves

void FlameFrame::AppendDefendInfo(const MSG_RESP_FLAME_DEFEND_LIST& m) {
    if (!layout()) return;
    if (m.result) return m_thiefPages.cancelRequest();
    // Removes the rows of another page, so that `showThieves` builds the list anew, from its top.
    if (m.page != m_thieves.page) get<D_ListBox>(thiefList)->RemoveAll();
    m_thieves = m;
    m_thiefPages.answered(m.page, Pager::pagesFor(m.total));
    showThieves();
}

void FlameFrame::showThieves() {
    constexpr int redFrom = 119;  // when so many seconds are left, the time turns red
    auto* list = get<D_ListBox>(thiefList);
    const int count = rowsOf(m_thieves.total, m_thieves.page);
    show("DefendListCanvas.LabelNobody", !count);
    if (list->Count() != count) list->Build(count);
    for (int i = 0; i < list->Count(); ++i) {
        const FlameThief& thief = m_thieves.thieves[i];
        const T_HeroInfo* kind = heroTables().GetHeroInfo(thief.kind);
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showBanner(row->Find<D_Image>("MarkImg"), thief.banner);
        row->SetText("NameLabel", text(thief.guild));
        row->SetText("DefendCanvs.Label", TextStop);
        row->SetText("TimeLabel", FormateTimeTrim(thief.left));
        row->Find<D_Label>("TimeLabel")->SetColor(thief.left > redFrom ? White : Red);
        const int total = secondsToFlame(kind ? kind->Move_Speed : 0);
        showWay(row, kind, total - thief.left, total);
        const int64_t shown = thief.userId ^ int64_t(thief.number) << 32;  // differs for each thief
        onTapFor(shown, row->Find("DefendCanvs"), this, [this, thief] { openThief(thief); });
    }
}

// Lets the thieves go on. If one of them gets home, the list is requested again.
void FlameFrame::moveThieves(int seconds) {
    bool hasArrived = false;
    for (int i = 0; i < rowsOf(m_thieves.total, m_thieves.page); ++i) {
        FlameThief& thief = m_thieves.thieves[i];
        if (thief.left <= 0) continue;
        thief.left = std::max(thief.left - seconds, 0);
        hasArrived |= thief.left == 0;
    }
    showThieves();
    if (hasArrived) m_thiefPages.ask(m_thiefPages.page());
}

void FlameFrame::openThief(const FlameThief& thief) {
    m_thief = thief;
    open(FlameDefend);
}

void FlameFrame::showThief() {
    const std::string place = heroPage + "DefendCanvas.HeroCanvsRight.";
    const T_HeroInfo* kind = heroTables().GetHeroInfo(m_thief.kind);
    if (kind) setPicture(place + "HeroImg", kind->Icon_s);
    setText(place + "LvlLabel", levelTextApart(m_thief.level));
    setText(place + "UserNameLabel", text(m_thief.player));
    setText(place + "ConsortiaNameLabel", text(m_thief.guild));
}

// --- Choosing a hero

void FlameFrame::openHeroes() {
    model().forgetFree();
    show(heroPage + "GrabCanvas", m_page == FlameGrab);
    show(heroPage + "DefendCanvas", m_page == FlameDefend);
    setText(heroPage + "CanvasBegin.Label", m_page == FlameGrab ? TextGo : Texts::Attack);
    choose(0);
    ReflashFlameFreeHero();
    if (m_page == FlameGrab) RequestFlameGrabHero(m_guild);
    if (m_page == FlameDefend) {
        showThief();
        RequestFlameDefendHero();
    }
}

void FlameFrame::ReflashFlameFreeHero() {
    if (!IsShow() || (m_page != FlameGrab && m_page != FlameDefend)) return;
    m_heroes.open();
    const bool nobody = m_heroes.cells().empty();
    setText(heroPage + "LabelTip", nobody ? TextNobodyFree : TextChooseHero);
    choose(m_heroes.cell(m_chosen) ? m_chosen : 0);
}

void FlameFrame::choose(uint32_t id) {
    m_chosen = id;
    for (D_Canvas* cell : m_heroes.cells()) cell->Show("selectedImg", id && uint32_t(cell->getTag()) == id);
    enable(heroPage + "CanvasBegin", id);
    const Hero* hero = id ? ownHero(id) : nullptr;
    const std::string place = heroPage + "DefendCanvas.HeroCanvsLeft.";
    show(place + "HeroImg", hero);
    setText(place + "LvlLabel", hero ? levelTextApart(hero->GetLvl()) : "");
    setText(place + "UserNameLabel", hero ? ownName() : "");
    if (hero && hero->GetHeroInfo()) setPicture(place + "HeroImg", hero->GetHeroInfo()->Icon_s);
}

void FlameFrame::begin() {
    if (!m_chosen) return;
    if (m_page == FlameGrab) model().DoRequestFlameGrab(m_chosen, m_guild);
    if (m_page == FlameDefend) model().DoFlameDefend(m_chosen, m_thief);
}

void FlameFrame::showTries() {
    if (m_page != FlameGrab && m_page != FlameDefend) return;
    const Flame::Tries& tries = m_page == FlameGrab ? model().grabs() : model().defences();
    setText(heroPage + "NumLabel", formatText(GetTextInfo(TextTriesLeft), tries.left));
    const bool hasAll = tries.left >= Flame::MostTries;
    setText(heroPage + "TimeLabel",
            hasAll ? GetTextInfo(Texts::Rested) : FormateTimeTrim(tries.restoredIn()));
}

// --- The members who have helped the flame most

void FlameFrame::AppendFlameRecordInfo(const MSG_RESP_FLAME_RECORD& m) {
    if (!layout()) return;
    if (m.result) return m_recordPages.cancelRequest();
    m_recordPages.answered(m.page, Pager::pagesFor(m.total));
    auto* list = get<D_ListBox>("RecordCanvas.RecodeListBox");
    list->Build(rowsOf(m.total, m.page));
    show("RecordCanvas.LabelNobody", !list->Count());
    for (int i = 0; i < list->Count(); ++i) {
        const FlameRecord& record = m.records[i];
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showRank(row, {.rank = m_recordPages.rank(i), .name = text(record.player), .points = record.points});
        row->SetText("PowerLabel", std::to_string(record.battlePower));
        row->SetText("GradTimeLabel", clockTime(record.time));
    }
}
