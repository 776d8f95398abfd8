/*
 * Shows the soul arm whose id is in `m_id`, on three tabs for values, upgrades and refining. The
 * functions that open the window set `m_id` and `m_tab`, then `showTab` switches the canvases and
 * `_initSoulArmsInfo` fills them. `arms` and `kind` look the id up at each call, so no pointer is
 * kept that an update could make stale. Buttons send requests or open other windows and change no
 * values themselves; new values appear when `Refresh` fills the canvases again.
 */
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsDevourFrame.h"
#include "Classes/UI/SoulArms/SoulArmsHallFrame.h"
#include "Classes/UI/SoulArms/SoulArmsPromotionFrame.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int UpgradeEffect = 143;
constexpr Color3 Orange{252, 112, 28};
enum : uint32_t {
    TextLevel = 34668,
    TextForFamilies = 117721,
    TextNeedsFinishedHeirloom = 117722,
    TextRaise = 117727,
    TextToFinish = 117729,
    TextFinished = 117730,
    TextRefining = 117737,
    TextRefine = 117741,
    TextRefineBetter = 117742,
    TextTooFew = 117755,
    TextNothingRefined = 117759,
    TextFinishIt = 117763,
    TextRefinedValues = 117765,
    TextLockWhatStays = 117766,
    TextNextStep = 117775,
    TextStonesNeeded = 117776,
    TextTop = 994316
};

// The canvas of the first two tabs.
const std::string InfoCanvas = "SoulArmsInfoCanvs.";

// Returns the values of a level; 0 for a level that doesn't exist.
SoulArmsLVInfo valuesOf(int level) {
    const SoulArmsLVInfo* row = soulArmsTables().GetSoulArmsLVInfo(uint8_t(level));
    // Returns a copy, so callers can ask for the level after the top one without a check for null.
    return row ? *row : SoulArmsLVInfo();
}

}  // namespace

void SoulArmsInfoFrame::_initUI() {
    FormBase::_initUI();
    // The canvases must stand in the order of `E_SoulArmsInfoFrameTab`, as the index of the chosen
    // tab is cast to that type below.
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_tabs.onChoose([this](int tab) { ChangeTab(E_SoulArmsInfoFrameTab(tab)); });
    onClick("BackImg", [this] {
        Close();
        SoulArmsHallFrame::Instance()->Show();
    });
    onClick(InfoCanvas + "PreImg", [this] { turn(-1); });
    onClick(InfoCanvas + "NextImg", [this] { turn(1); });
    m_skillText.attach(get<D_Canvas>(InfoCanvas + "RigthCanvs"),
                       {.label = "ContentLabel", .text = "ScrollLabContent"});
    // `kind()` is called at the tap, not now, so the button follows the soul arm to which `turn`
    // has moved. The other buttons that pass it on do the same.
    onClick(InfoCanvas + "RigthCanvs.SkillHelpImg",
            [this] { SoulArmsSkillFrame::Instance()->ShowType(SoulArmsSkillFrame::Catalogue, kind()); });
    onClick(InfoCanvas + "RigthCanvs.ChangeBtnCanvs",
            [this] { SoulArmsSkillFrame::Instance()->ShowType(SoulArmsSkillFrame::Draws, kind()); });
    onClick(InfoCanvas + "UpgradeCanvs.UpgradeBtnCanvs", [this] { upgradeClick(); });
    onClick(InfoCanvas + "UpgradeCanvs.AdvancedBtnCanvs",
            [this] { SoulArmsPromotionFrame::Instance()->Show(kind()); });
    onClick(InfoCanvas + "UpgradeCanvs.UpResCanvs.BtnUse",
            [this] { SoulArmsDevourFrame::Instance()->ShowDevour(this); });
    initRefining();
}

void SoulArmsInfoFrame::_setText() {
    FormBase::_setText();
    // In the order of the tabs; the loop needs a text here for each tab in `m_tabs`.
    constexpr uint32_t tabs[] = {Texts::Values, TextRaise, TextRefining};
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.setText(tab, tabs[tab]);
    const std::pair<const char*, uint32_t> texts[] = {
        {"RigthCanvs.TipNullLabel", TextNeedsFinishedHeirloom},
        {"RigthCanvs.ChangeBtnCanvs.Label", Texts::Change},
        {"RigthCanvs.AttCanvs.HpLabelName", Texts::HitPoints},
        {"RigthCanvs.AttCanvs.AttackLabelName", Texts::Damage},
        {"RigthCanvs.AttCanvs.TenacityLabelName", Texts::Tenacity},
        {"RigthCanvs.AttCanvs.HitDMGLabelName", Texts::Force},
        {"RigthCanvs.AttCanvs.DodgeName", Texts::Dodge},
        {"RigthCanvs.AttCanvs.RoquetName", Texts::Parry},
        {"RigthCanvs.AttCanvs.CritName", Texts::LuckyBlows},
        {"LeftButtomCanvs.HeroTipLabel", TextForFamilies},
        {"UpgradeCanvs.TitleLabel", TextNextStep},
        {"UpgradeCanvs.UpResCanvs.TitleLabel1", TextStonesNeeded},
        {"UpgradeCanvs.UpLabelCanvs.LvlLabelName", TextLevel},
        {"UpgradeCanvs.UpLabelCanvs.AttackLabelName", Texts::Damage},
        {"UpgradeCanvs.UpLabelCanvs.HpLabelName", Texts::HitPoints},
        {"UpgradeCanvs.UpgradeBtnCanvs.Label", TextRaise},
        {"UpgradeCanvs.AdvancedBtnCanvs.Label", TextFinishIt}};
    for (auto [label, text] : texts) setText(InfoCanvas + label, text);
    setText("RefiningCanvs.NullCanvs.TipNullLabel", TextNothingRefined);
    setText("RefiningCanvs.InfoCanvs.AttriLabel", TextRefinedValues);
    setText("RefiningCanvs.InfoCanvs.AttriLabel1", TextLockWhatStays);
    setText("RefiningCanvs.InfoCanvs.RefreshBtnCanvs.Label", TextRefine);
    setText("RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs.Label", TextRefineBetter);
}

const SoulArmsInfoNode* SoulArmsInfoFrame::arms() const { return ownSoulArms(m_id); }
const SoulArmsBaseInfo* SoulArmsInfoFrame::kind() const { return soulArmsKind(m_id); }

// Sets the id and the tab before anything is drawn, because `showTab` reads both. An open window
// switches over in place; a closed one is shown, and `_initData` draws it. Without a kind, the
// window stays as it is.
void SoulArmsInfoFrame::ShowSoulArmsUpdateInfo(const SoulArmsBaseInfo* kind, E_SoulArmsInfoFrameTab tab) {
    if (!kind) return;
    m_id = kind->ID;
    m_tab = tab;
    if (IsShow())
        showTab();
    else
        FormBase::Show();
}

// Does nothing if there is no hero, if he wears no soul arm, or if the building is missing. The
// order of the checks matters, as each one protects the next from a null pointer.
void SoulArmsInfoFrame::showOf(const Hero* hero, E_SoulArmsInfoFrameTab tab) {
    if (hero && hero->GetSoulArms() && Player_SoulArms::Instance()->IsSoulArmsHallBuilding())
        ShowSoulArmsUpdateInfo(soulArmsKind(hero->GetSoulArms()->id), tab);
}

void SoulArmsInfoFrame::_initData() {
    FormBase::_initData();
    // The locks must be there before `showTab`, which may draw the refining tab with them.
    loadLocks();
    const std::vector<const SoulArmsBaseInfo*> owned = Player_SoulArms::Instance()->owned();
    // `m_id` is 0 until a soul arm has been chosen. Then the first owned one is shown; if the
    // player owns none, `_initSoulArmsInfo` finds no kind and leaves the canvases unfilled.
    if (!kind() && !owned.empty()) m_id = owned.front()->ID;
    showTab();
}

void SoulArmsInfoFrame::_doClose() {
    m_upgraded.stop();
    clearRefining();
    // Counterpart of `loadLocks` in `_initData`: the locks are loaded when the window opens and
    // saved when it closes.
    saveLocks();
    FormBase::_doClose();
    GameFrame::Instance()->CheckPlayAchievementTask();
}

// Fills the canvases again but, unlike `showTab`, doesn't stop the upgrade effect or reset the
// refining, so an update that arrives meanwhile doesn't cut them short.
void SoulArmsInfoFrame::Refresh() {
    if (IsShow()) _initSoulArmsInfo();
}

void SoulArmsInfoFrame::ChangeTab(E_SoulArmsInfoFrameTab tab) {
    // A tap on the open tab must not run `showTab`, which would stop effects and reset the
    // refining.
    if (tab == m_tab) return;
    m_tab = tab;
    showTab();
}

void SoulArmsInfoFrame::showTab() {
    m_upgraded.stop();
    clearRefining();
    m_tabs.select(m_tab);
    // The first two tabs share this canvas with the picture and the arrows; they differ in the
    // part shown beside it.
    show("SoulArmsInfoCanvs", m_tab != SoulArmsTabRefine);
    show(InfoCanvas + "RigthCanvs", m_tab == SoulArmsTabInfo);
    show(InfoCanvas + "UpgradeCanvs", m_tab == SoulArmsTabUpgrade);
    show("RefiningCanvs", m_tab == SoulArmsTabRefine);
    _initSoulArmsInfo();
}

// --- Values and skill

void SoulArmsInfoFrame::_initSoulArmsInfo() {
    if (!kind()) return;
    const std::vector<const SoulArmsBaseInfo*> owned = Player_SoulArms::Instance()->owned();
    // `turn` doesn't wrap around, so the arrow is hidden at each end of the list. If the player
    // owns just this soul arm, both are hidden.
    show(InfoCanvas + "PreImg", !owned.empty() && owned.front() != kind());
    show(InfoCanvas + "NextImg", !owned.empty() && owned.back() != kind());
    const SoulArmsInfoNode* arms = this->arms();
    auto* left = get<D_Canvas>(InfoCanvas + "LeftCanvs");
    showSoulArms(left, *kind());
    left->SetText("TitleLabel", uint32_t(kind()->NameId));
    left->SetText("LvlLabel", formatText("%d/%d", arms ? int(arms->level) : 0, int(kind()->AdvanceLV)));

    // Starts at zero, so a soul arm that the player doesn't own shows 0 for each bonus. Its level
    // is shown as 0 too.
    uint32_t sums[HeroBonusCount] = {};
    if (arms) Player_SoulArms::Instance()->GetSoulArmsAttrAdd(*arms, sums);
    auto* right = get<D_Canvas>(InfoCanvas + "RigthCanvs");
    for (int bonus = 0; bonus < HeroBonusCount; ++bonus)
        right->SetText(formatText("AttCanvs.Label%d", bonus), std::to_string(sums[bonus]));
    const SoulArmsSkillInfo* skill = arms ? soulArmsSkill(arms->skill) : nullptr;
    m_skillText.SetText(showSoulArmsSkill(right, skill));
    // The top level isn't enough: the skill can be changed after the soul arm has been finished,
    // which sets `advanced`.
    const bool finished = arms && arms->advanced;
    right->Show("TipNullLabel", !finished);
    right->Show("ChangeBtnCanvs", finished);

    _initSoulArmsUpgradeInfo();
    // Unlike the upgrade page, which is filled whichever tab is open, the refining page is filled
    // just while it is shown.
    if (m_tab == SoulArmsTabRefine) _updateRefineCanvas();
    ShowHeroGray(get<D_Canvas>(InfoCanvas + "LeftButtomCanvs.HeroCanvs"), *kind());
}

void SoulArmsInfoFrame::turn(int step) {
    const std::vector<const SoulArmsBaseInfo*> owned = Player_SoulArms::Instance()->owned();
    const auto shown = std::ranges::find(owned, kind());
    // Signed, so that a step back from the first place gives -1 and is refused. With three owned
    // and the second shown, `next` is 1 + 1 = 2; another step gives 3 and is refused as well. A
    // soul arm that isn't in the list can't be turned from.
    const ptrdiff_t next = shown - owned.begin() + step;
    if (shown == owned.end() || next < 0 || next >= std::ssize(owned)) return;
    m_id = owned[size_t(next)]->ID;
    clearRefining();
    rememberValues();  // so that a late answer about the last soul arm plays no effects
    _initSoulArmsInfo();
}

// --- Upgrades

void SoulArmsInfoFrame::_initSoulArmsUpgradeInfo() {
    auto* page = get<D_Canvas>(InfoCanvas + "UpgradeCanvs");
    const int level = arms() ? arms()->level : 0;
    // This gives three states. Below the top level, the page shows the price and the button to
    // raise. At the top it offers to finish the soul arm, with a hint. Once finished, just the
    // text that says so remains.
    const bool top = level >= SoulArmsTopLevel, finished = arms() && arms()->advanced;
    page->Show("UpgradeBtnCanvs", !top);
    page->Show("AdvancedBtnCanvs", top && !finished);
    page->Show("UpResCanvs", !top);
    page->Show("TipUpgradeLabel", top);
    page->SetText("TipUpgradeLabel", finished ? TextFinished : TextToFinish);
    // The row of a level holds the values at that level and the price of the step to the next one,
    // so the price is read from `now`. At the top, `next` may be empty; its numbers are then
    // replaced by `TextTop`.
    const SoulArmsLVInfo now = valuesOf(level), next = valuesOf(level + 1);
    struct Value {
        const char *label, *nextLabel;
        int now, next;
    };
    const Value values[] = {
        {.label = "LvlLabel", .nextLabel = "LvlUpLabel", .now = level, .next = level + 1},
        {.label = "AttackLabel", .nextLabel = "AttackUpLabel", .now = now.Attack, .next = next.Attack},
        {.label = "HpLabel", .nextLabel = "HpUpLabel", .now = now.Hp, .next = next.Hp}};
    for (const Value& value : values) {
        page->SetText(std::string("UpLabelCanvs.") + value.label, std::to_string(value.now));
        auto* better = page->Find<D_Label>(std::string("UpLabelCanvs.") + value.nextLabel);
        better->SetText(top ? GetTextInfo(TextTop) : std::to_string(value.next));
        better->SetColor(top ? Orange : Green);
    }
    const auto points = int64_t(GetMainPlayer()->soulArms.points);
    auto* need = page->Find<D_Label>("UpResCanvs.NeedLabel");
    // The price comes first: a cost of 50 with 30 points in hand reads "50/30", in red. Exactly 50
    // points are enough.
    need->SetText(formatText("%d/%d", now.Cost, int(points)));
    need->SetColor(points < now.Cost ? Red : White);
}

void SoulArmsInfoFrame::upgradeClick() {
    if (!arms()) return;
    // The same comparison as for the colour of the price, but with the points held at the moment
    // of the tap.
    if (int64_t(GetMainPlayer()->soulArms.points) < valuesOf(arms()->level).Cost) return say(TextTooFew);
    RequestUpgradeSoulArms(m_id);
}

void SoulArmsInfoFrame::ShowUpgradeEffect() {
    // The answer can arrive after the player has closed the window; then there is nothing to play
    // the effect on.
    if (!IsShow()) return;
    get(InfoCanvas + "UpgradeCanvs")->markAsNew();  // a double tap doesn't pay for the next level
    m_upgraded.play(UpgradeEffect, get(InfoCanvas + "LeftCanvs.IconFrame"));
}
