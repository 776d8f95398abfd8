#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Heroes/HeroCostCell.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Signs = StepsOfPeak - 1;  // each step has a sign, except for the last, which reaches the peak
constexpr int SignEffect = 232, PanelEffect = 231, GroundEffect = 233;
constexpr Color3 Rises{118, 235, 47}, Top{255, 100, 16};
enum : uint32_t {
    TextRing = 2025,
    TextTotals = 2026,
    TextPeak = 2027,
    TextNobody = 2028,
    TextTooLittleRead = 2030,
    TextTooLittle = 2031,
    TextStep = 2032,
    TextCosts = 2033,
    TextReadFirst = 2035,
    TextNoCosts = 2036,
    TextAtTop = 125522,
    TextPeaks = 117775
};
// The values that peaks add, in the order in which they are listed. GetHeroTopLevelAttr returns their sums by
// `HeroBonus`.
struct Attribute {
    uint32_t name;
    HeroBonus sum;
    int32_t TopLevelInfo::*gives;
    const char* total;  // the canvas with the sum
};
constexpr Attribute attributes[] = {
    {Texts::Damage, BonusAttack, &TopLevelInfo::Attack, "AttrAtkCanvs"},
    {Texts::HitPoints, BonusHP, &TopLevelInfo::HP, "AttrHpCanvs"},
    {Texts::Tenacity, BonusTenacity, &TopLevelInfo::Tenacity, "AttrTenacityCanvs"},
    {Texts::Force, BonusHitDamage, &TopLevelInfo::Hit_DMG, "AttrHitCanvs"},
    {Texts::LuckyBlows, BonusCritical, &TopLevelInfo::Crit, "AttrCritCanvs"},
    {Texts::Dodge, BonusDodge, &TopLevelInfo::Dodge, "AttrDodgeCanvs"},
    {Texts::Parry, BonusRoquet, &TopLevelInfo::Roquet, "AttrRoquetCanvs"}};

// `level` is the hero's peak level: how many steps he has made on all his peaks. A hero of level 0 counts as
// on a peak: his next step is the first one to the next peak.
bool isOnPeak(int level) { return level % StepsOfPeak == 0; }
bool reachesPeakNext(int level) { return isOnPeak(level + 1); }

const TopLevelInfo* rowOf(int level) { return heroBonusTables().GetTopLevelInfoByLvl(level); }
std::string nameOf(int level) { return rowOf(level) ? rowOf(level)->ShowLv : "0"; }

// Returns the steps to the peak that the hero climbs; if he is on a peak, the steps to the next one. If he is
// on the last peak, returns the steps that have led there.
std::vector<TopLevelInfo> stepsOfPeak(int level) {
    if (!rowOf(level + 1)) return heroBonusTables().GetVecTopLevelByLvl(level - 1);
    return heroBonusTables().GetVecTopLevelByLvl(isOnPeak(level) ? level + 1 : level);
}

}  // namespace

const Hero* HeroPeakLevelFrame::hero() const { return GetMainPlayer()->GetHeroById(m_hero); }
const TopLevelInfo* HeroPeakLevelFrame::next() const { return rowOf(int(hero()->GetTopLevel()) + 1); }
bool HeroPeakLevelFrame::hasReadEnough() const {
    return next() && int64_t(hero()->peakExp) >= next()->NeedExp;
}

// --- The window

void HeroPeakLevelFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvsStar", "AtrCanvs"});
    m_heroes.attach(this, {.list = "ListBoxCanvs.HeroListBox", .names = {.icon = "HeroImg"}});
    m_heroes.offer([](const Hero& hero) { return hero.IsCanPeakLevel(); });
    m_heroes.onTap([this](uint32_t hero) {
        m_hero = hero;
        Refresh();
    });
    onClick("HelpCanvas", [this] { NormalHelpFrame::Instance()->Show(this, HelpHeroPeak); });
    onClick("CanvsStar.InfoCanvs.UpdateExpImg",
            [this] { HeroPeakLevelBookFrame::Instance()->goShow(m_hero, this); });
    onClick("CanvsStar.RightInfoCanvs.UpgradeCanvs", [this] { upgrade(); });
}

void HeroPeakLevelFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(0, TextRing);
    m_tabs.setText(1, TextTotals);
    setText("CanvsStar.NullInfoCanvs.TipLabel", TextNobody);
    setText("CanvsStar.RightInfoCanvs.TitleLabel", TextCosts);
    setText("CanvsStar.InfoCanvs.ExpNullNumLabel", TextReadFirst);
    setText("CanvsStar.SelectNameLabel", TextPeaks);
    for (const Attribute& attribute : attributes)
        setText(std::string("AtrCanvs.") + attribute.total + ".Label", attribute.name);
}

void HeroPeakLevelFrame::ShowNoHero() {
    if (GetMainPlayer()->IsHeroCanPeakLevel()) ShowType(PeakRing, 0);
}

void HeroPeakLevelFrame::ShowType(E_HeroPeakLevelFrameTab tab, uint32_t hero) {
    m_hero = hero;
    openOrUpdate();
    if (layout()) m_tabs.select(tab - 1);
}

void HeroPeakLevelFrame::ShowFor(const ScreenTarget& target) {
    if (target.hero)
        ShowType(target.tab == PeakTotals ? PeakTotals : PeakRing, target.hero);
    else
        ShowNoHero();
}

void HeroPeakLevelFrame::_initData() {
    FormBase::_initData();
    m_lock.release();
    m_effects.stop();
    m_tabs.select(0);
    _initHeroListInfo();
    Refresh();
}

void HeroPeakLevelFrame::_doClose() {
    m_effects.stop();
    ResTipInfoPopFrame::Instance()->Close(false);
    FormBase::_doClose();
}

void HeroPeakLevelFrame::RefreshAll() {
    m_lock.release();
    if (!IsShow()) return;
    _initHeroListInfo();
    Refresh();
}

void HeroPeakLevelFrame::_initHeroListInfo() {
    m_heroes.open();
    const auto cells = m_heroes.cells();
    if (!m_heroes.cell(m_hero)) m_hero = cells.empty() ? 0 : uint32_t(cells.front()->getTag());
    m_heroes.reveal(m_hero);
    show("CanvsStar.NullInfoCanvs", cells.empty());
    for (const char* part : {"InfoCanvs", "RightInfoCanvs"})
        show(std::string("CanvsStar.") + part, !cells.empty());
}

void HeroPeakLevelFrame::Refresh() {
    if (!IsShow() || !hero() || !hero()->GetHeroInfo()) return;
    const int level = int(hero()->GetTopLevel());
    // On a peak, the button works even if the hero has read too little: `upgrade` then tells the player.
    const bool ready =
        next() && (hasReadEnough() || isOnPeak(level)) && stateOfCosts(next()->Cost) == CostsMet;
    enable("CanvsStar.RightInfoCanvs.UpgradeCanvs", ready && !m_lock.isTaken());
    setText("CanvsStar.RightInfoCanvs.UpgradeCanvs.Label",
            reachesPeakNext(level) && hasReadEnough() ? Texts::Upgrade : TextStep);
    show("CanvsStar.SelectNameLabel", next());
    _initTopLevelInfo();
    _SetAttrTitle();
    _refreshHeroCanvas();
    setText("AtrCanvs.SelectNameLabel", formatText(GetTextInfo(TextPeak), nameOf(level).c_str()));
}

// --- The current peak

void HeroPeakLevelFrame::_initTopLevelInfo() {
    const int level = int(hero()->GetTopLevel()), step = level % StepsOfPeak;
    const TopLevelInfo* row = next();
    const std::vector<TopLevelInfo> steps = stepsOfPeak(level);
    auto* info = get<D_Canvas>("CanvsStar.InfoCanvs");
    for (int i = 0; i < Signs && size_t(i) < steps.size(); ++i) {
        auto* sign = info->Find<D_Canvas>(formatText("TypeCanvas%d", i));
        const bool isReached = !row || steps[size_t(i)].ID <= level;
        sign->SetPicture("IconImage", "icon/topLevel/" + steps[size_t(i)].Icon);
        sign->Find<D_Image>("IconImage")->SetGray(!isReached);
        sign->Show("TypeSel", row && i == step && hasReadEnough());
    }
    showRing();

    const bool reads = row && row->NeedExp > 0;
    info->SetText("ExpNumLabel", reads ? std::to_string(hero()->peakExp) : "");
    info->Find<D_Label>("ExpNumLabel")->SetColor(hasReadEnough() ? White : Red);
    info->SetText("ExpNeedNumLabel", reads ? formatText("/%d", row->NeedExp) : "");
    info->Show("ExpImg", reads);
    info->Show("UpdateExpImg", reads);
    info->Show("ExpNullNumLabel", row && !reads);

    auto* right = get<D_Canvas>("CanvsStar.RightInfoCanvs");
    constexpr size_t costCells = 2;
    for (size_t i = 0; i < costCells; ++i)
        showHeroCost(right->Find<D_Canvas>(formatText("Canvs%d", int(i))),
                     row && i < row->Cost.size() ? &row->Cost[i] : nullptr, this);
    const bool costs = row && !row->Cost.empty();
    right->Show("TitleLabel", costs);
    for (const char* part : {"Pill", "NullLabel"}) right->Show(part, !costs);
    right->SetText("NullLabel", row ? TextNoCosts : TextAtTop);
}

// Fills the ring by the hero's steps, and by the experience that he has read for the next step. A light marks
// the end of the filled part.
void HeroPeakLevelFrame::showRing() {
    const int step = int(hero()->GetTopLevel()) % StepsOfPeak;
    const TopLevelInfo* row = next();
    const int64_t need = row ? row->NeedExp : 0, read = std::min<int64_t>(hero()->peakExp, need);
    // In percent of the ring. Between two signs, the ring shows how much the hero has read.
    constexpr int start = 3, eachSign = 20, betweenSigns = 14;
    int filled = start;
    if (!row) filled += 100;  // all peaks are reached: the ring is full
    if (need > 0 && step) filled += (step - 1) * eachSign + int(read * betweenSigns / need);
    auto* ring = get<D_TimerImage>("CanvsStar.InfoCanvs.RingImg");
    ring->setPercentage(float(std::min(filled, 100)));
    D_Control* light = get("CanvsStar.InfoCanvs.lightImg");
    light->setVisible(read > 0 && read != need);
    const Point middle =
        ring->getPosition() + Point{ring->getContentSize().width, ring->getContentSize().height} * 0.5f;
    constexpr float degreesOfPercent = 3.6f, pi = 3.14159f;
    const float radius = ring->getContentSize().width * 0.46f;  // just inside the ring's edge
    const float angle = float(filled) * degreesOfPercent * pi / 180;
    light->setPosition(middle.x + radius * std::sin(angle) - light->getContentSize().width / 2,
                       middle.y + radius * std::cos(angle) - light->getContentSize().height / 2);
}

void HeroPeakLevelFrame::_SetAttrTitle() {
    const int level = int(hero()->GetTopLevel());
    const TopLevelInfo* row = next();
    uint32_t sums[HeroBonusCount];
    heroBonusTables().GetHeroTopLevelAttr(sums, uint16_t(level));
    for (const Attribute& attribute : attributes)
        setText(std::string("AtrCanvs.") + attribute.total + ".CurNum", std::to_string(sums[attribute.sum]));

    // The first row shows the level. The two below it show the first attributes that the next step raises, or
    // if all peaks are reached, the first that the peaks have raised. A row without a name is hidden.
    constexpr int rows = 3;
    auto* right = get<D_Canvas>("CanvsStar.RightInfoCanvs");
    const auto show = [&](int i, const std::string& name, const std::string& now, const std::string& next) {
        const std::string then = row ? next : "MAX";
        right->Show(formatText("Row%d", i), !name.empty());
        right->SetText(formatText("Label%d", i), name);
        right->SetText(formatText("AttrackNum%d", i), now);
        const std::string after = formatText("AttrackNumTo%d", i);
        right->SetText(after, name.empty() ? "" : then);
        right->Find<D_Label>(after)->SetColor(row ? Rises : Top);
        right->Show(formatText("Arrow%d", i), !name.empty());
    };
    show(0, GetTextInfo(Texts::Level), nameOf(level), nameOf(level + 1));
    int shown = 1;
    for (const Attribute& attribute : attributes) {
        const uint32_t sum = sums[attribute.sum];
        const int32_t gain = row ? row->*attribute.gives : 0;
        const bool matters = row ? gain > 0 : sum > 0;
        if (shown == rows || !matters) continue;
        show(shown++, GetTextInfo(attribute.name), std::to_string(sum), std::to_string(int64_t(sum) + gain));
    }
    while (shown < rows) show(shown++, "", "", "");
}

void HeroPeakLevelFrame::_refreshHeroCanvas() {
    const T_HeroInfo& kind = *hero()->GetHeroInfo();
    auto* canvas = get<D_Canvas>("AtrCanvs.HeroCanvas");
    canvas->setTag(int(m_hero));
    canvas->SetPicture("HeroImg", kind.Icon_a);
    PlayBreathingAnim(canvas->Find("HeroImg"));
    canvas->SetText("TitleCanvs.NameLabel", uint32_t(kind.NameID));
    canvas->SetText("LvlCanvs.LvlLabel", formatText("%d/%d", int(hero()->GetLvl()), kind.MaxLvl));
    ShowHeroStars(canvas->Find<D_Canvas>("StarCanvs"), hero());
    setPicture("CanvsStar.InfoCanvs.HeroImg", kind.Icon_s);
    setText("CanvsStar.InfoCanvs.HeroNameLabel", uint32_t(kind.NameID));
    for (D_Canvas* cell : m_heroes.cells()) cell->Show("ChoiceImg", uint32_t(cell->getTag()) == m_hero);
}

// --- Buying the next step

void HeroPeakLevelFrame::upgrade() {
    if (!hero() || !next()) return;
    if (!hasReadEnough()) return say(TextTooLittleRead);
    if (stateOfCosts(next()->Cost) != CostsMet) return say(TextTooLittle);
    if (!m_lock.ask([this] { return RequestHeroTopLvUpgrade(m_hero); })) return;
    if (!reachesPeakNext(int(hero()->GetTopLevel()))) return;
    m_effects.stop();
    for (int i = 0; i < Signs; ++i)
        m_effects.add(SignEffect, get(formatText("CanvsStar.InfoCanvs.TypeCanvas%d", i)));
    m_effects.add(PanelEffect, get("CanvsStar.InfoCanvs"));
    m_effects.add(GroundEffect, get("CanvsStar.BkgImg"));
}
