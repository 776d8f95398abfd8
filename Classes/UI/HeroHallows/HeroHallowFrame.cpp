#include "Classes/UI/HeroHallows/HeroHallowFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/HeroHallows/HallowResRecycleFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int RaisedEffects[] = {86, 87}, LightEffect = 88, ReadyEffect = 89, OpenedEffect = 90;
enum : uint32_t {
    TextCarriers = 34564,
    TextWakeOne = 991491,
    TextUnlock = 34563,
    TextFull = 34569,
    TextPreferredOnly = 34871,
    TextAllHeroes = 34872
};

std::string hole(int i) { return "HoleCanvs" + std::to_string(i + 1); }

}  // namespace

// --- The window

void HeroHallowFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "MainCanvs.HallowListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { ChangeTab(tab ? UpgradeTab : CarriersTab); });
    onClick("BackImg", [this] { ChangeTab(ListTab); });
    onClick("HelpCanvas", [] { Screens::show("HallowResRecycleFrame"); });
    onClick("SiteCanvs.InfoCanvas.PreImg", [this] { turn(-1); });
    onClick("SiteCanvs.InfoCanvas.NextImg", [this] { turn(1); });
    onClick("SiteCanvs.FilterCanvs.FilterBtn", [this] { filterClick(); });
    for (int i = 0; i < Holes; ++i)
        onClick("SiteCanvs.EquipCanvs." + hole(i), [this, i] { _unSiteBtnClick(size_t(i)); });
    onClick("UpgradeCanvs.ExploitImg", [] { ResTipInfoPopFrame::Instance()->Show(Resource::Thanks); });
    onClick("UpgradeCanvs.SubMitCanvas", [this] {
        if (m_raises.ask([this] { return HeroHallows::requestLevelUp(m_equipment); }))
            enable("UpgradeCanvs.SubMitCanvas", false);
    });
}

void HeroHallowFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Relics));
    m_tabs.setText(0, TextCarriers);
    m_tabs.setText(1, Texts::Upgrade);
    setText("UpgradeCanvs.SubMitCanvas.Label", Texts::Upgrade);
    setText("UpgradeCanvs.NewCanvs.NotOpen", Texts::MoreToCome);
    setText("SiteCanvs.ListBoxCanvs.Empty.Label", TextWakeOne);
}

void HeroHallowFrame::_initData() {
    FormBase::_initData();
    m_preferredOnly = false;
    get<D_Image>("SiteCanvs.FilterCanvs.FilterBtn.Img")->SetGray(true);
    if (HeroHallows::owned().empty()) HeroHallows::requestInfo();
    m_tab = ListTab;
    m_raises.release();
    _initHallowData();
    showTab();
}

void HeroHallowFrame::_doClose() {
    _requestHallowEquip();
    for (Effects* effects : {&m_glow, &m_unlock, &m_news}) effects->stop();
    FormBase::_doClose();
}

// Lists the player's relics, then those that he can unlock, then the others.
void HeroHallowFrame::_initHallowData() {
    m_entries.clear();
    std::vector<const T_Hallow*> known;
    for (uint8_t equipment : HeroHallows::owned())
        if (const T_Hallow* hallow = heroBonusTables().GetHallowInfoByEqpt(equipment)) {
            known.push_back(hallow);
            m_entries.push_back({.equipment = equipment, .owned = true});
        }
    for (bool ready : {true, false})
        for (int id = 1; id <= UINT8_MAX; ++id) {
            const T_Hallow* hallow = heroBonusTables().GetHallowInfoByID(uint8_t(id));
            if (!hallow || hallow->equipment.empty() || std::count(known.begin(), known.end(), hallow))
                continue;
            if (HeroHallows::isMet(*hallow) == ready)
                m_entries.push_back({.equipment = hallow->equipment.begin()->first, .ready = ready});
        }
}

void HeroHallowFrame::ChangeTab(E_HallowFrameTab tab) {
    _requestHallowEquip();
    m_tab = tab;
    showTab();
}

void HeroHallowFrame::showTab() {
    m_glow.stop();
    m_unlock.stop();
    show("MainCanvs", m_tab == ListTab);
    show("SiteCanvs", m_tab == CarriersTab);
    show("UpgradeCanvs", m_tab == UpgradeTab);
    show("TitleBkgCanvs", m_tab == ListTab);
    show("TitleLabel", m_tab == ListTab);
    show("BackImg", m_tab != ListTab);
    show("HelpCanvas", m_tab == ListTab);
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.show(i, m_tab != ListTab);
    if (m_tab != ListTab) m_tabs.select(m_tab == UpgradeTab);
    switch (m_tab) {
        case ListTab: return _showMainCanvas();
        case CarriersTab: takeCarriers(); return _showSiteCanvas();
        case UpgradeTab: return _showUpgradeCanvas();
    }
}

void HeroHallowFrame::Refresh() {
    if (!IsShow()) return;
    _initHallowData();
    // An answer for the previous relic must not undo what the player has chosen since.
    const std::vector<uint32_t> chosen = m_carriers;
    const bool edited = m_tab == CarriersTab && m_carriers != m_opened;
    showTab();
    if (!edited) return;
    m_carriers = chosen;
    _showSiteCanvas();
}

// --- The list of relics

void HeroHallowFrame::_showMainCanvas() {
    buildInPlace(m_list, int(m_entries.size()));
    for (int i = 0; i < m_list->Count(); ++i) _refreshHallowLstItem(i);
}

void HeroHallowFrame::_refreshHallowLstItem(int index) {
    const Entry& entry = m_entries[size_t(index)];
    const T_Hallow& hallow = *heroBonusTables().GetHallowInfoByEqpt(entry.equipment);
    auto* row = m_list->Data(index)->Find<D_Canvas>("ItemCanvs");
    row->setTag(hallow.Id);
    _initHallowEqptCanvas(row, heroBonusTables().GetHallowEqptInfo(entry.equipment),
                          entry.owned ? Unlocked : Locked);
    row->Show("OpenLabel", !entry.owned);
    row->SetText("OpenLabel", uint32_t(hallow.openDesc));
    row->Show("HitImage", entry.owned);
    row->Show("UnlockCanvas", !entry.owned);
    row->Show("UnlockCanvas.UnlockLight", entry.ready);
    row->SetText("UnlockCanvas.Label", entry.ready ? TextUnlock : Texts::GoThere);
    row->Find("UnlockCanvas.Bkg")
        ->SetBackground(ImgFile, entry.ready ? "ui/base/button.png" : "ui/base/button_quiet.png");
    const std::vector<uint32_t> carriers = HeroHallows::carriers(entry.equipment);
    for (int i = 0; i < Holes; ++i) {
        auto* cell = row->Find<D_Canvas>(hole(i));
        cell->setVisible(entry.owned && i < hallow.MaxEquippedNumber);
        _initHeroCanvas(
            cell, size_t(i) < carriers.size() ? player().GetHeroById(carriers[size_t(i)]) : nullptr, true);
    }
    if (entry.owned) _adjustHoldCanvas(row, hallow.MaxEquippedNumber);
    if (entry.ready) m_unlock.add(ReadyEffect, row->Find("UnlockCanvas"));
    for (const char* button : {"HitImage", "UnlockCanvas"}) row->Find(button)->RemoveAllEvent();
    onTap(row->Find("HitImage"), this, [this, equipment = entry.equipment] {
        m_equipment = equipment;
        ChangeTab(CarriersTab);
    });
    onTap(row->Find("UnlockCanvas"), this, [ready = entry.ready, hallow = &hallow] {
        if (ready)
            HeroHallows::requestUnlock(hallow->Id);
        else
            HeroHallows::go(*hallow);
    });
}

void HeroHallowFrame::_initHallowEqptCanvas(D_Canvas* canvas, const HallowEquipment* level, Look look) {
    const bool gray = look == Locked;
    for (const char* part : {"LightBG", "ItemImg", "NameLabel", "SkillLabel"}) canvas->Show(part, level);
    const char* ground = gray               ? "ui/res/hero/hallow_bg_gray.png"
                         : look == OnHeroes ? "ui/res/hero/hallow_bg2.png"
                                            : "ui/res/hero/hallow_bg.png";
    canvas->SetPicture("ImgBkg_L", ground);
    canvas->SetPicture("ImgBkg_R", ground);
    if (!level) return;
    auto* picture = canvas->Find<D_Image>("ItemImg");
    picture->stopActions();
    picture->SetImage(level->hallow->Icon);
    picture->SetGray(gray);
    if (!gray) {
        PlayBreathingAnim(picture);
        m_glow.add(LightEffect, canvas->Find("LightBG"));
    }
    const std::string name = GetTextInfo(uint32_t(level->hallow->NameId));
    canvas->SetText("NameLabel", nameAndLevel(name, level->step));
    canvas->SetText("SkillLabel", uint32_t(level->Desc));
}

// Places the cells of a relic's heroes; fewer than six are centred in the two rows.
void HeroHallowFrame::_adjustHoldCanvas(D_Canvas* row, int holes) const {
    std::array<Point, Holes> at;
    const D_Canvas* pattern = m_list->GetTemplate();
    for (int i = 0; i < Holes; ++i)
        if (const D_Control* cell = pattern ? pattern->GetControl("ItemCanvs." + hole(i)) : nullptr)
            at[size_t(i)] = cell->getPosition();
    const auto between = [&](size_t a, size_t b) { return (at[a] + at[b]) * 0.5f; };
    std::vector<Point> places;
    switch (holes) {
        case 1: places = {at[4]}; break;
        case 2: places = {between(3, 4), between(4, 5)}; break;
        case 3: places = {at[3], at[4], at[5]}; break;
        case 4: places = {at[1], at[3], at[4], at[5]}; break;
        case 5: places = {between(0, 1), between(1, 2), at[3], at[4], at[5]}; break;
        case 6: places = {at.begin(), at.end()}; break;
        default: break;
    }
    for (size_t i = 0; i < places.size(); ++i) row->Find(hole(int(i)))->setPosition(places[i]);
}

void HeroHallowFrame::_initHeroCanvas(D_Canvas* hole, const Hero* hero, bool usable) {
    hole->Show("HoleImg", !hero);
    hole->Find<D_Image>("HoleImg")->setOpacity(usable ? 255 : 120);
    hole->Show("HeroCanvs", hero);
    if (hero) showHeroHead(hole->Find<D_Canvas>("HeroCanvs"), *hero, {.icon = "HeroImg"});
}

void HeroHallowFrame::RespHallowUnlock(uint8_t hallow) {
    if (!IsShow() || m_tab != ListTab) return;
    Refresh();
    for (int i = 0; i < m_list->Count(); ++i)
        if (auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvs"); row->getTag() == hallow)
            m_news.play(OpenedEffect, row);
}

// --- The heroes who carry a relic. A choice counts once the server has accepted it.

int HeroHallowFrame::place() const {
    for (size_t i = 0; i < m_entries.size(); ++i)
        if (m_entries[i].equipment == m_equipment) return int(i);
    return -1;
}

int HeroHallowFrame::room() const {
    const T_Hallow* hallow = heroBonusTables().GetHallowInfoByEqpt(m_equipment);
    return hallow ? std::min<int>(hallow->MaxEquippedNumber, Holes) : 0;
}

void HeroHallowFrame::takeCarriers() { m_carriers = m_opened = HeroHallows::carriers(m_equipment); }

void HeroHallowFrame::_requestHallowEquip() {
    if (m_tab != CarriersTab || !m_equipment) return;
    std::vector<uint32_t> now = m_carriers, before = m_opened;
    std::sort(now.begin(), now.end());
    std::sort(before.begin(), before.end());
    m_opened = m_carriers;
    if (now != before) HeroHallows::requestEquip(m_equipment, m_carriers);
}

void HeroHallowFrame::turn(int step) {
    const int next = place() + step;
    if (place() < 0 || next < 0 || size_t(next) >= m_entries.size() || !m_entries[size_t(next)].owned) return;
    _requestHallowEquip();
    m_equipment = m_entries[size_t(next)].equipment;
    showTab();
}

void HeroHallowFrame::_showSiteCanvas() {
    m_glow.stop();
    const int at = place();
    show("SiteCanvs.InfoCanvas.PreImg", at > 0);
    show("SiteCanvs.InfoCanvas.NextImg",
         at >= 0 && size_t(at) + 1 < m_entries.size() && m_entries[size_t(at) + 1].owned);
    _initHallowEqptCanvas(get<D_Canvas>("SiteCanvs.InfoCanvas"),
                          heroBonusTables().GetHallowEqptInfo(m_equipment), OnHeroes);
    for (int i = 0; i < Holes; ++i) {
        auto* cell = get<D_Canvas>("SiteCanvs.EquipCanvs." + hole(i));
        const bool taken = size_t(i) < m_carriers.size();
        cell->SetTouchEnable(taken);
        _initHeroCanvas(cell, taken ? player().GetHeroById(m_carriers[size_t(i)]) : nullptr, i < room());
    }
    showCandidates();
}

std::vector<const Hero*> HeroHallowFrame::preferred() const {
    std::vector<const Hero*> heroes;
    for (const Hero* hero : player().GetPreferenceHeroes())
        if (hero->GetHeroInfo()->Quality >= QualityPurple && hero->GetHeroInfo()->Awake > 0)
            heroes.push_back(hero);
    return heroes;
}

void HeroHallowFrame::showCandidates() {
    const auto carries = [this](const Hero* hero) {
        return std::count(m_carriers.begin(), m_carriers.end(), uint32_t(hero->GetID())) ||
               (hero->hallow && hero->hallow != m_equipment);
    };
    std::vector<const Hero*> heroes;
    if (m_preferredOnly) {
        heroes = preferred();
    } else {
        for (auto [id, hero] : player().GetHeroList())
            if (hero->GetHeroInfo() && hero->GetHeroInfo()->Awake > 0 && !carries(hero))
                heroes.push_back(hero);
        std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    }
    auto* list = get<D_ListBox>("SiteCanvs.ListBoxCanvs.HeroListBox");
    buildInPlace(list, int(heroes.size()));
    show("SiteCanvs.ListBoxCanvs.Empty", heroes.empty());
    for (int i = 0; i < list->Count(); ++i) {
        const Hero* hero = heroes[size_t(i)];
        auto* cell = list->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(hero->GetID());
        showHeroHead(cell, *hero, {.icon = "HeroImg"});
        cell->RemoveAllEvent();
        onTap(cell, this, [this, id = uint32_t(hero->GetID())] { _siteBtnClick(id); });
        cell->SetTouchEnable(!carries(hero));
        cell->Find<D_Image>("HeroImg")->SetGray(carries(hero));
    }
}

void HeroHallowFrame::_siteBtnClick(uint32_t hero) {
    if (int(m_carriers.size()) >= room()) return say(TextFull);
    m_carriers.push_back(hero);
    _showSiteCanvas();
}

void HeroHallowFrame::_unSiteBtnClick(size_t hole) {
    if (hole >= m_carriers.size()) return;
    m_carriers.erase(m_carriers.begin() + long(hole));
    _showSiteCanvas();
}

void HeroHallowFrame::filterClick() {
    if (!m_preferredOnly && preferred().empty())
        return AlertFrame::Instance()->Show(AlertNoPreference, {}, this);
    m_preferredOnly = !m_preferredOnly;
    get<D_Image>("SiteCanvs.FilterCanvs.FilterBtn.Img")->SetGray(!m_preferredOnly);
    say(m_preferredOnly ? TextPreferredOnly : TextAllHeroes);
    showCandidates();
}

// --- Upgrading a relic

void HeroHallowFrame::_showUpgradeCanvas() {
    const HallowEquipment* now = heroBonusTables().GetHallowEqptInfo(m_equipment);
    if (!now) return;
    const HallowEquipment* next = heroBonusTables().GetHallowEqptInfo(now->NextId);
    auto* after = get<D_Canvas>("UpgradeCanvs.NewCanvs");
    _initHallowEqptCanvas(get<D_Canvas>("UpgradeCanvs.CurrentCanvs"), now, Unlocked);
    _initHallowEqptCanvas(after, next ? next : now, NextLevel);
    after->Show("NotOpen", !next);
    after->Show("SkillLabel", next);
    if (!next)
        after->SetText("NameLabel", nameAndLevel(GetTextInfo(uint32_t(now->hallow->NameId)), now->step + 1));
    const bool enough = next && player().GetMeritWealth() >= now->Merit;
    setText("UpgradeCanvs.ExploitLabel", std::to_string(next ? now->Merit : 0));
    get<D_Label>("UpgradeCanvs.ExploitLabel")->SetColor(enoughColor(enough || !next));
    enable("UpgradeCanvs.SubMitCanvas", enough && !m_raises.isTaken());
}

void HeroHallowFrame::RespHallowLevelUp(uint8_t equipment) {
    if (!IsShow()) return;
    m_equipment = equipment;
    m_raises.release();
    get("UpgradeCanvs")->markAsNew();  // taps for this level must not buy the next
    Refresh();
    m_news.stop();
    for (int effect : RaisedEffects) m_news.add(effect, get("UpgradeCanvs.CurrentCanvs.EffectCanvas"));
}

void InstallHeroHallowScreens() {
    Screens::add("HeroHallowFrame", [] { return HeroHallowFrame::Instance(); });
    Alerts::ok(AlertRecycleRelics, [](const AlertArgs&) {
        HeroHallows::requestRecycling();
        return true;
    });
    HeroHallows::changed.listen([] { HeroHallowFrame::Instance()->Refresh(); });
    HeroHallows::raised.listen(
        [](uint8_t equipment) { HeroHallowFrame::Instance()->RespHallowLevelUp(equipment); });
    HeroHallows::raiseRefused.listen([] { HeroHallowFrame::Instance()->RefusedLevelUp(); });
    HeroHallows::unlocked.listen(
        [](uint8_t hallow) { HeroHallowFrame::Instance()->RespHallowUnlock(hallow); });
    Screens::add("HallowResRecycleFrame", [] { return HallowResRecycleFrame::Instance(); });
}
