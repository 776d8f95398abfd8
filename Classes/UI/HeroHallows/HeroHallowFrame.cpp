#include "Classes/UI/HeroHallows/HeroHallowFrame.h"

#include <algorithm>
#include <array>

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

constexpr int LightEffect = 88, ReadyEffect = 89, UnlockedEffect = 90, UpgradedEffects[] = {86, 87};
enum : uint32_t {
    TextCarriers = 34564,
    TextWakeOne = 991491,
    TextUnlock = 34563,
    TextFull = 34569,
    TextPreferredOnly = 34871,
    TextAllHeroes = 34872
};

std::string holeName(int hole) { return "HoleCanvs" + std::to_string(hole + 1); }

std::vector<uint32_t> sorted(std::vector<uint32_t> heroes) {
    std::ranges::sort(heroes);
    return heroes;
}

// Returns the hero in a relic's cell; null if it is empty.
const Hero* heroAt(int hole, const std::vector<uint32_t>& carriers) {
    return size_t(hole) < carriers.size() ? player().GetHeroById(carriers[size_t(hole)]) : nullptr;
}

}  // namespace

// --- The window

void HeroHallowFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "MainCanvs.HallowListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { ChangeTab(E_HallowFrameTab(CarriersTab + tab)); });
    onClick("BackImg", [this] { ChangeTab(ListTab); });
    // `HallowResRecycleFrame` explains relics, too.
    onClick("HelpCanvas", [] { Screens::show("HallowResRecycleFrame"); });
    onClick("SiteCanvs.InfoCanvas.PreImg", [this] { showOther(-1); });
    onClick("SiteCanvs.InfoCanvas.NextImg", [this] { showOther(1); });
    onClick("SiteCanvs.FilterCanvs.FilterBtn", [this] { filterClick(); });
    for (int i = 0; i < Holes; ++i)
        onClick("SiteCanvs.EquipCanvs." + holeName(i), [this, i] { _unSiteBtnClick(size_t(i)); });
    onClick("UpgradeCanvs.ExploitImg", [] { ResTipInfoPopFrame::Instance()->Show(Resource::Thanks); });
    onClick("UpgradeCanvs.SubMitCanvas",
            [this] { m_upgrade.ask([this] { return HeroHallows::requestLevelUp(m_equipment); }); });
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
    m_upgrade.release();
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
    std::vector<const T_Hallow*> owned;
    for (uint8_t equipment : HeroHallows::owned())
        if (const T_Hallow* hallow = heroBonusTables().GetHallowInfoByEqpt(equipment)) {
            owned.push_back(hallow);
            m_entries.push_back({.equipment = equipment, .owned = true});
        }
    for (bool ready : {true, false})
        for (int id = 1; id <= UINT8_MAX; ++id) {
            const T_Hallow* hallow = heroBonusTables().GetHallowInfoByID(uint8_t(id));
            if (!hallow || hallow->equipment.empty() || std::ranges::count(owned, hallow)) continue;
            const uint8_t firstLevel = hallow->equipment.begin()->first;
            if (HeroHallows::isMet(*hallow) == ready)
                m_entries.push_back({.equipment = firstLevel, .ready = ready});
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
    if (m_tab != ListTab) m_tabs.select(m_tab - CarriersTab);
    switch (m_tab) {
        case ListTab: return _showMainCanvas();
        case CarriersTab: loadCarriers(); return _showSiteCanvas();
        case UpgradeTab: return _showUpgradeCanvas();
    }
}

void HeroHallowFrame::Refresh() {
    if (!IsShow()) return;
    _initHallowData();
    // An answer for the previous relic must not undo what the player has chosen since.
    const std::vector<uint32_t> chosen = m_carriers;
    const bool edited = m_tab == CarriersTab && m_carriers != m_sentCarriers;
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
        auto* cell = row->Find<D_Canvas>(holeName(i));
        cell->setVisible(entry.owned && i < hallow.MaxEquippedNumber);
        _initHeroCanvas(cell, heroAt(i, carriers));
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
    const char* ground = "ui/res/hero/hallow_bg.png";
    if (look == Locked) ground = "ui/res/hero/hallow_bg_gray.png";
    if (look == OnHeroes) ground = "ui/res/hero/hallow_bg2.png";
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
    // The cells' positions in the layout: 0 to 2 are the upper row, 3 to 5 the lower one.
    std::array<Point, Holes> at;
    const D_Canvas* pattern = m_list->GetTemplate();
    for (int i = 0; i < Holes; ++i)
        if (const D_Control* cell = pattern ? pattern->GetControl("ItemCanvs." + holeName(i)) : nullptr)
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
    for (size_t i = 0; i < places.size(); ++i) row->Find(holeName(int(i)))->setPosition(places[i]);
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
            m_news.play(UnlockedEffect, row);
}

// --- The heroes who carry a relic. A choice counts once the server has accepted it.

int HeroHallowFrame::shownIndex() const {
    const auto shown = std::ranges::find(m_entries, m_equipment, &Entry::equipment);
    return shown == m_entries.end() ? -1 : int(shown - m_entries.begin());
}

bool HeroHallowFrame::isOwned(int index) const {
    return index >= 0 && index < int(m_entries.size()) && m_entries[size_t(index)].owned;
}

int HeroHallowFrame::mostCarriers() const {
    const T_Hallow* hallow = heroBonusTables().GetHallowInfoByEqpt(m_equipment);
    return hallow ? std::min<int>(hallow->MaxEquippedNumber, Holes) : 0;
}

void HeroHallowFrame::loadCarriers() {
    m_carriers = HeroHallows::carriers(m_equipment);
    m_sentCarriers = m_carriers;
}

void HeroHallowFrame::_requestHallowEquip() {
    if (m_tab != CarriersTab || !m_equipment) return;
    const bool changed = sorted(m_carriers) != sorted(m_sentCarriers);
    m_sentCarriers = m_carriers;
    if (changed) HeroHallows::requestEquip(m_equipment, m_carriers);
}

void HeroHallowFrame::showOther(int step) {
    const int shown = shownIndex(), next = shown + step;
    if (shown < 0 || !isOwned(next)) return;
    _requestHallowEquip();
    m_equipment = m_entries[size_t(next)].equipment;
    showTab();
}

void HeroHallowFrame::_showSiteCanvas() {
    m_glow.stop();
    const int shown = shownIndex();
    show("SiteCanvs.InfoCanvas.PreImg", shown > 0);  // the player's relics are first in the list
    show("SiteCanvs.InfoCanvas.NextImg", shown >= 0 && isOwned(shown + 1));
    _initHallowEqptCanvas(get<D_Canvas>("SiteCanvs.InfoCanvas"),
                          heroBonusTables().GetHallowEqptInfo(m_equipment), OnHeroes);
    for (int i = 0; i < Holes; ++i) {
        auto* cell = get<D_Canvas>("SiteCanvs.EquipCanvs." + holeName(i));
        const bool taken = size_t(i) < m_carriers.size(), usable = i < mostCarriers();
        cell->SetTouchEnable(taken);
        _initHeroCanvas(cell, heroAt(i, m_carriers), usable);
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
    const auto carriesOne = [this](const Hero* hero) {
        const bool carriesAnother = hero->hallow && hero->hallow != m_equipment;
        return carriesAnother || std::ranges::count(m_carriers, uint32_t(hero->GetID()));
    };
    std::vector<const Hero*> heroes;
    if (m_preferredOnly) {
        heroes = preferred();
    } else {
        for (auto [id, hero] : player().GetHeroList())
            if (hero->GetHeroInfo() && hero->GetHeroInfo()->Awake > 0 && !carriesOne(hero))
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
        cell->SetTouchEnable(!carriesOne(hero));
        cell->Find<D_Image>("HeroImg")->SetGray(carriesOne(hero));
    }
}

void HeroHallowFrame::_siteBtnClick(uint32_t hero) {
    if (int(m_carriers.size()) >= mostCarriers()) return say(TextFull);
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
    auto* nextCanvas = get<D_Canvas>("UpgradeCanvs.NewCanvs");
    _initHallowEqptCanvas(get<D_Canvas>("UpgradeCanvs.CurrentCanvs"), now, Unlocked);
    _initHallowEqptCanvas(nextCanvas, next ? next : now, Unlocked);
    nextCanvas->Show("NotOpen", !next);
    nextCanvas->Show("SkillLabel", next);
    if (!next)
        nextCanvas->SetText("NameLabel",
                            nameAndLevel(GetTextInfo(uint32_t(now->hallow->NameId)), now->step + 1));
    const int32_t price = next ? now->Merit : 0;
    const bool hasEnough = !next || player().GetMeritWealth() >= price;
    setText("UpgradeCanvs.ExploitLabel", std::to_string(price));
    get<D_Label>("UpgradeCanvs.ExploitLabel")->SetColor(enoughColor(hasEnough));
    enable("UpgradeCanvs.SubMitCanvas", next && hasEnough && !m_upgrade.isTaken());
}

void HeroHallowFrame::upgradeLockChanged() {
    if (m_upgrade.isTaken())
        enable("UpgradeCanvs.SubMitCanvas", false);
    else
        Refresh();
}

void HeroHallowFrame::RespHallowLevelUp(uint8_t equipment) {
    if (!IsShow()) return;
    m_equipment = equipment;
    m_upgrade.release();
    get("UpgradeCanvs")->markAsNew();  // taps for this level must not buy the next
    Refresh();
    m_news.stop();
    for (int effect : UpgradedEffects) m_news.add(effect, get("UpgradeCanvs.CurrentCanvs.EffectCanvas"));
}

// --- Both windows of relics

void InstallHeroHallowScreens() {
    Screens::add("HeroHallowFrame", [] { return HeroHallowFrame::Instance(); });
    Screens::add("HallowResRecycleFrame", [] { return HallowResRecycleFrame::Instance(); });
    Alerts::ok(AlertRecycleRelics, [](const AlertArgs&) {
        HeroHallows::requestRecycling();
        return true;
    });
    HeroHallows::changed.listen([] { HeroHallowFrame::Instance()->Refresh(); });
    HeroHallows::upgraded.listen(
        [](uint8_t equipment) { HeroHallowFrame::Instance()->RespHallowLevelUp(equipment); });
    HeroHallows::upgradeRefused.listen([] { HeroHallowFrame::Instance()->RefusedLevelUp(); });
    HeroHallows::unlocked.listen(
        [](uint8_t hallow) { HeroHallowFrame::Instance()->RespHallowUnlock(hallow); });
}
