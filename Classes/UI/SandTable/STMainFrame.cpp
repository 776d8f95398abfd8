#include "Classes/UI/SandTable/STMainFrame.h"

#include <cmath>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextHighest = 34148;

PuzzlePlayer& table() { return *GetPuzzlePlayer(); }

// For bars whose beginning is covered by an icon and `BarStart`: `value` fills the rest.
void fillBar(D_Progress* bar, int value, int whole) {
    constexpr double underIcon = 0.23;
    bar->SetMaximum(whole);
    bar->SetContentValue(int(underIcon * whole + (1 - underIcon) * std::clamp(value, 0, whole)));
}

Sequence* swellOnce() {
    constexpr float seconds = 0.2f, size = 1.3f;
    return Sequence::create(ScaleTo::create(seconds, size), ScaleTo::create(seconds, 1));
}

bool hasBoss() {
    const auto& boss = table().events().boss();
    return boss.id && boss.hp > 0 && table().events().bossSeconds() > 0;
}

}  // namespace

// --- The controls

void STMainFrame::_initUI() {
    BaseFrame::_initUI();
    hideBehindWindows(*layout()->GetRoot());
    initButtons();
    initValues();
    onClick("ReflashCanvas", [this] { goBack(); });
    onClick("TeamCanvas", [this] {
        if (table().IsOperateable()) CHeroTeamMgr::Instance()->GotoTeamSetting(TeamSandTable, this);
    });
    m_teams.attach(get<D_Canvas>("TeamSetCanvas"), TeamSandTable);
    for (int team = 1; team <= LineupTabs::Count; ++team)
        onClick(formatText("TeamSetCanvas.CanvasNum%d", team), [this, team] { m_teams.choose(team); });
    onClick("HomeBtn", [] {
        if (table().IsOperateable()) table().ReturnHome();
    });
    // The boss or the pedlar may have left, if this screen wasn't updated since then. `hasBoss` isn't used here,
    // since the boss's window also opens if he has just been beaten.
    onClick("CanvasBoss", [this] {
        if (table().events().boss().id || table().events().bossSeconds() > 0)
            Screens::show("ST_BossFrame");
        else
            show("CanvasBoss", false);
    });
    onClick("CanvasShop", [this] {
        if (table().events().HasSandTableShopEvent())
            Screens::show("ST_EventShopFrame");
        else
            show("CanvasShop", false);
    });
}

// Level, stamina and ink.
void STMainFrame::initValues() {
    constexpr int experience = 23;  // id of the text that a tap shows, as for resources
    const struct {
        const char* icon;
        int explains;
    } icons[] = {{"AttrCanvs.BlueCrystalCanvs.Image", Resource::BlueInk},
                 {"AttrCanvs.RedCrystalCanvs.Image", Resource::RedInk},
                 {"SpExpCanvs.BtnImg", experience}};
    for (const auto& [icon, explains] : icons) {
        get(icon)->setTag(explains);
        onClick(icon, &STMainFrame::_IconClick, Silent);
    }
    const auto ink = [this](CountingLabel& number, const std::string& canvas) {
        auto* bar = get<D_Progress>(canvas + ".Pro");
        auto* label = get<D_Label>(canvas + ".Label");
        number.attach(label, [bar, label](int value) {
            bar->SetMaximum(SandTableRules::MostInk);
            bar->SetContentValue(value);
            label->SetText(amountText(value));
        });
    };
    ink(m_blue, "AttrCanvs.BlueCrystalCanvs");
    ink(m_red, "AttrCanvs.RedCrystalCanvs");
    for (const char* stamina : {"SpPropsCanvs.BtnImg", "SpPropsCanvs.ImageAdd"})
        onClick(stamina, [] { table().BuySp(); });
    m_gainFrom = get("SpExpCanvs.LabelAddExp");
}

void STMainFrame::_setText() {
    BaseFrame::_setText();
    nameButtons();
    setText("TeamCanvas.Label", Texts::Lineup);
    for (const char* ink : {"Blue", "Red"})
        setText(formatText("AttrCanvs.%sCrystalCanvs.MaxLabel", ink),
                mostText(amountText(SandTableRules::MostInk)));
}

void STMainFrame::_initData() {
    BaseFrame::_initData();
    m_exp = -1;
    for (const char* part :
         {"SpPropsCanvs.LabelTime", "SpExpCanvs.LabelAddExp", "ReflashCanvas", "CanvasBoss", "CanvasShop"})
        show(part, false);
    hideButtons();
    RefreshBoss();
    RefreshHeroTeamNum();
}

void STMainFrame::Show() {
    BaseFrame::Show();
    showProgress();
    Update();
    StepManager::Instance()->checkStep(true);
}

void STMainFrame::Close(bool animated) {
    if (IsShow()) hideButtons();
    BaseFrame::Close(animated);
}

// --- Level, stamina and ink

void STMainFrame::UpdateSTInfo() {
    if (!IsShow()) return;
    showProgress();
    if (!m_shown.empty()) RefreshTipBtn(AtOnce);
}

void STMainFrame::showProgress() {
    StaticDB_ST* tables = StaticDB_ST::Instance();
    const uint8_t level = table().level, next = uint8_t(level + 1);
    const int begins = tables->GetSTLExpByLvl(level);
    setText("SpExpCanvs.Label", std::to_string(level));
    auto* expBar = get<D_Progress>("SpExpCanvs.Pro");
    if (tables->GetSTLvlInfo(next)) {
        const int gained = table().exp - begins, needed = tables->GetSTLExpByLvl(next) - begins;
        setText("SpExpCanvs.MaxTip", formatText("%d/%d", gained, needed));
        fillBar(expBar, gained, needed);
    } else {
        setText("SpExpCanvs.MaxTip", TextHighest);
        fillBar(expBar, 1, 1);
    }
    if (m_exp >= 0 && table().exp > m_exp) showGain(table().exp - m_exp);
    m_exp = table().exp;

    if (const T_STL_LevelExp* row = tables->GetSTLvlInfo(level)) {
        const int stamina = table().stamina, most = row->MaxSP;
        setText("SpPropsCanvs.Label", formatText("%d/%d", stamina, most));
        show("SpPropsCanvs.ImageAdd", stamina < most);
        fillBar(get<D_Progress>("SpPropsCanvs.Pro"), stamina, most);
    }
    UpdatePlayerInfoData(BlueEssenceChanged, AtOnce);
    UpdatePlayerInfoData(RedEssenceChanged, AtOnce);
}

void STMainFrame::showGain(int experience) {
    constexpr float rises = 0.6f, fades = 1;  // seconds
    constexpr float way = 20;                 // how far the number rises, in units of the layout
    auto* label = get<D_Label>("SpExpCanvs.LabelAddExp");
    label->stopActions();
    label->setVisible(true);
    label->setPosition(m_gainFrom);
    label->SetText(formatText("+%d", experience));
    label->run(MoveBy::create(rises, {0, uiScaled(way)}));
    label->FadeOut(fades);
    D_Control* icon = get("SpExpCanvs.BtnImg");
    icon->stopActions();
    icon->run(swellOnce());
}

void STMainFrame::UpdatePlayerInfoData(int type, bool animated) {
    if (!IsShow() || (type != BlueEssenceChanged && type != RedEssenceChanged)) return;
    const bool blue = type == BlueEssenceChanged;
    CountingLabel& number = blue ? m_blue : m_red;
    const int value = int(blue ? GetMainPlayer()->GetBlueEssence() : GetMainPlayer()->GetRedEssence());
    if (!animated) return number.set(value);
    if (number.isRunning()) return number.runTo(value);
    D_Control* icon = get(blue ? "AttrCanvs.BlueCrystalCanvs.Image" : "AttrCanvs.RedCrystalCanvs.Image");
    icon->stopActions();
    icon->run(RepeatForever::create(swellOnce()));
    number.runTo(value, [icon] {
        icon->stopActions();
        icon->setScale(1);
    });
}

// --- What lasts for a limited time

void STMainFrame::Update() {
    if (!IsShow()) return;
    const SandTableEvents& events = table().events();
    const T_STL_LevelExp* row = StaticDB_ST::Instance()->GetSTLvlInfo(table().level);
    const float untilGrowth = table().GetSpRecovery();
    const bool grows = untilGrowth > 0 && row && table().stamina < row->MaxSP;
    show("SpPropsCanvs.LabelTime", grows);
    constexpr int units = 2;  // minutes and seconds, for example
    if (grows) setText("SpPropsCanvs.LabelTime", FormateTimeTrim(int64_t(std::ceil(untilGrowth)), units));

    const auto guest = [this](const std::string& entry, bool isThere, float seconds,
                              STAlertFrame::E_STAlertFrameTab notice) {
        show(entry, isThere);
        if (isThere)
            setText(entry + ".LabelNum", FormateTime(int64_t(std::ceil(seconds)), FormateSeconds));
        else
            STAlertFrame::Instance()->closeNotice(notice);
    };
    guest("CanvasBoss", hasBoss(), events.bossSeconds(), STAlertFrame::BossNotice);
    guest("CanvasShop", events.HasSandTableShopEvent(), events.shopSeconds(), STAlertFrame::ShopNotice);
}

void STMainFrame::RefreshBoss() {
    if (IsShow()) show("CanvasBoss", hasBoss());
}

// --- Returning to the start, and line-ups

// At present, nothing shows the button that calls this function.
void STMainFrame::goBack() {
    constexpr int needed = 5;
    if (table().stamina < needed) return say(formatText("SP<%d", needed));
    if (table().GetHeroCellID() == 0 || !table().IsOperateable()) return;
    dropButtons();
    table().ClearMovePath();
    RequestBackToStartPoint();
}

void STMainFrame::RefreshHeroTeamNum() {
    if (IsShow()) m_teams.refresh();
}
