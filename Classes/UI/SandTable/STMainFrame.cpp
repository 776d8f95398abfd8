#include "Classes/UI/SandTable/STMainFrame.h"

#include <cmath>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STL_SrResBuildFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextHighest = 34148, TextGoThere = 34360, TextLook = 34430 };

PuzzlePlayer& puzzlePlayer() { return *GetPuzzlePlayer(); }
SandTableField* picked() { return static_cast<SandTableField*>(puzzlePlayer().GetPickedObject()); }

// For bars whose beginning is covered by an icon: `value` fills the rest.
void fillBar(D_Progress* bar, int value, int whole) {
    constexpr double underIcon = 0.23;
    bar->SetMaximum(whole);
    bar->SetContentValue(int(underIcon * whole + (1 - underIcon) * std::clamp(value, 0, whole)));
}

}  // namespace

struct STMainFrame::Button {
    E_ST_BtnFuncType kind;
    const char* control;
    uint32_t caption;
};
const STMainFrame::Button STMainFrame::buttons[] = {
    {BtnInfo, "InfoBtn", Texts::About},         {BtnMove, "MoveBtn", TextGoThere},
    {BtnCollect, "CollectBtn", Texts::Collect}, {BtnAttack, "AttackBtn", Texts::GoAndAttack},
    {BtnUpgrade, "UpgradeBtn", Texts::Upgrade}, {BtnFunction, "FunctionBtn", Texts::Enter},
};

// --- The controls

void STMainFrame::_initUI() {
    BaseFrame::_initUI();
    hideBehindWindows(*layout()->GetRoot());
    for (const Button& button : buttons)
        onClick(std::string("ButtomCanvas.") + button.control, [this, kind = button.kind] { click(kind); });

    constexpr int stamina = 23;  // has an explanation, as resources do
    const struct {
        const char* icon;
        int resource;
    } icons[] = {{"AttrCanvs.BlueCrystalCanvs.Image", Resource::BlueInk},
                 {"AttrCanvs.RedCrystalCanvs.Image", Resource::RedInk},
                 {"SpExpCanvs.BtnImg", stamina}};
    for (const auto& icon : icons) {
        get(icon.icon)->setTag(icon.resource);
        onClick(icon.icon, &STMainFrame::_IconClick, Silent);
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
        onClick(stamina, [] { puzzlePlayer().BuySp(); });
    onClick("ReflashCanvas", [this] { goBack(); });
    onClick("TeamCanvas", [this] {
        if (puzzlePlayer().IsOperateable()) CHeroTeamMgr::Instance()->GotoTeamSetting(TeamSandTable, this);
    });
    m_teams.attach(get<D_Canvas>("TeamSetCanvas"), TeamSandTable);
    for (int team = 1; team <= LineupTabs::Count; ++team)
        onClick(formatText("TeamSetCanvas.CanvasNum%d", team), [this, team] { m_teams.choose(team); });
    onClick("HomeBtn", [] {
        if (puzzlePlayer().IsOperateable()) puzzlePlayer().ReturnHome();
    });
    onClick("CanvasBoss", [this] {
        const auto& boss = puzzlePlayer().events().boss();
        boss.id || puzzlePlayer().events().bossSeconds() > 0 ? Screens::show("ST_BossFrame")
                                                             : show("CanvasBoss", false);
    });
    onClick("CanvasShop", [this] {
        puzzlePlayer().events().HasSandTableShopEvent() ? Screens::show("ST_EventShopFrame")
                                                        : show("CanvasShop", false);
    });
    m_gainFrom = get("SpExpCanvs.LabelAddExp");
}

void STMainFrame::_setText() {
    BaseFrame::_setText();
    for (const Button& button : buttons)
        setText(std::string("ButtomCanvas.") + button.control + ".NameLabel", button.caption);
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
    hideButtons(false);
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
    if (IsShow()) hideButtons(false);
    BaseFrame::Close(animated);
}

void STMainFrame::UpdateSTInfo() {
    if (!IsShow()) return;
    showProgress();
    if (!m_shown.empty()) RefreshTipBtn(false);
}

void STMainFrame::showProgress() {
    StaticDB_ST* tables = StaticDB_ST::Instance();
    const int level = puzzlePlayer().level, before = tables->GetSTLExpByLvl(uint8_t(level));
    setText("SpExpCanvs.Label", std::to_string(level));
    auto* expBar = get<D_Progress>("SpExpCanvs.Pro");
    if (tables->GetSTLvlInfo(uint8_t(level + 1))) {
        const int whole = tables->GetSTLExpByLvl(uint8_t(level + 1)) - before;
        setText("SpExpCanvs.MaxTip", formatText("%d/%d", puzzlePlayer().exp - before, whole));
        fillBar(expBar, puzzlePlayer().exp - before, whole);
    } else {
        setText("SpExpCanvs.MaxTip", TextHighest);
        fillBar(expBar, 1, 1);
    }
    if (const int gain = puzzlePlayer().exp - m_exp; m_exp >= 0 && gain > 0) {
        constexpr float seconds = 0.6f, pulse = 0.2f, swell = 1.3f;
        auto* label = get<D_Label>("SpExpCanvs.LabelAddExp");
        label->stopActions();
        label->setVisible(true);
        label->setPosition(m_gainFrom);
        label->SetText(formatText("+%d", gain));
        label->run(MoveBy::create(seconds, {0, uiScaled(20)}));
        label->FadeOut(1);
        D_Control* icon = get("SpExpCanvs.BtnImg");
        icon->stopActions();
        icon->run(Sequence::create(ScaleTo::create(pulse, swell), ScaleTo::create(pulse, 1)));
    }
    m_exp = puzzlePlayer().exp;

    if (const T_STL_LevelExp* row = tables->GetSTLvlInfo(uint8_t(level))) {
        setText("SpPropsCanvs.Label", formatText("%d/%d", int(puzzlePlayer().stamina), int(row->MaxSP)));
        show("SpPropsCanvs.ImageAdd", puzzlePlayer().stamina < row->MaxSP);
        fillBar(get<D_Progress>("SpPropsCanvs.Pro"), puzzlePlayer().stamina, row->MaxSP);
    }
    UpdatePlayerInfoData(BlueEssenceChanged, false);
    UpdatePlayerInfoData(RedEssenceChanged, false);
}

void STMainFrame::UpdatePlayerInfoData(int type, bool animated) {
    if (!IsShow() || (type != BlueEssenceChanged && type != RedEssenceChanged)) return;
    const bool blue = type == BlueEssenceChanged;
    CountingLabel& number = blue ? m_blue : m_red;
    const int value = int(blue ? GetMainPlayer()->GetBlueEssence() : GetMainPlayer()->GetRedEssence());
    if (!animated) return number.set(value);
    if (number.isRunning()) return number.runTo(value);
    constexpr float pulse = 0.2f, swell = 1.3f;
    D_Control* icon = get(blue ? "AttrCanvs.BlueCrystalCanvs.Image" : "AttrCanvs.RedCrystalCanvs.Image");
    icon->stopActions();
    icon->run(
        RepeatForever::create(Sequence::create(ScaleTo::create(pulse, swell), ScaleTo::create(pulse, 1))));
    number.runTo(value, [icon] {
        icon->stopActions();
        icon->setScale(1);
    });
}

void STMainFrame::Update() {
    if (!IsShow()) return;
    SandTableEvents& events = puzzlePlayer().events();
    const T_STL_LevelExp* row = StaticDB_ST::Instance()->GetSTLvlInfo(puzzlePlayer().level);
    const bool grows = puzzlePlayer().GetSpRecovery() > 0 && row && puzzlePlayer().stamina < row->MaxSP;
    show("SpPropsCanvs.LabelTime", grows);
    if (grows)
        setText("SpPropsCanvs.LabelTime",
                FormateTimeTrim(int64_t(std::ceil(puzzlePlayer().GetSpRecovery())), 2));

    const auto guest = [this](const std::string& entry, bool isThere, float seconds,
                              STAlertFrame::E_STAlertFrameTab notice) {
        show(entry, isThere);
        if (isThere)
            setText(entry + ".LabelNum", FormateTime(int64_t(std::ceil(seconds)), FormateSeconds));
        else
            STAlertFrame::Instance()->closeNotice(notice);
    };
    guest("CanvasBoss", events.bossSeconds() > 0 && events.boss().id && events.boss().hp > 0,
          events.bossSeconds(), STAlertFrame::BossNotice);
    guest("CanvasShop", events.HasSandTableShopEvent(), events.shopSeconds(), STAlertFrame::ShopNotice);
}

void STMainFrame::RefreshBoss() {
    const auto& boss = puzzlePlayer().events().boss();
    if (IsShow()) show("CanvasBoss", boss.id && puzzlePlayer().events().bossSeconds() > 0 && boss.hp > 0);
}

// --- Returning to the start, and line-ups

void STMainFrame::goBack() {
    constexpr int needed = 5;
    if (puzzlePlayer().stamina < needed) return say("SP<5");
    if (puzzlePlayer().GetHeroCellID() == 0 || !puzzlePlayer().IsOperateable()) return;
    hideButtons(true);
    puzzlePlayer().ClearMovePath();
    RequestBackToStartPoint();
}

void STMainFrame::RefreshHeroTeamNum() {
    if (IsShow()) m_teams.refresh();
}

// --- What can be done with a field

void STMainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow()) return;
    const SandTableField* field = picked();
    if (!field || FrameManager::Instance()->IsShowPop()) return hideButtons(true);
    hideButtons(false);
    m_shown = choose(*field);
    const bool named = field->GivesInk() && field->level();
    show("ButtomCanvas.ButtomTitleLabel", named);
    if (named)
        setText("ButtomCanvas.ButtomTitleLabel",
                nameAndLevel(GetTextInfo(uint32_t(field->building()->NameId)), field->GetLvl()));
    layGround(named);
    ButtonRow::show(controls(m_shown), animated,
                    bind(this, [] { StepManager::Instance()->checkStep(true); }));
}

// Draws a background behind the buttons and the field's name, or behind one of them alone.
void STMainFrame::layGround(bool named) {
    constexpr float bottom = -4, underName = 116, overButtons = 126, overName = 164;
    const float from = m_shown.empty() ? underName : bottom, to = named ? overName : overButtons;
    auto* ground = get("ButtomCanvas.Ground");
    const float width = ButtonRow::panelWidth(*get("ButtomCanvas.InfoBtn"), m_shown.size(),
                                              get<D_Label>("ButtomCanvas.ButtomTitleLabel"));
    ground->setContentSize({width, uiScaled(to - from)});
    ground->setPosition((float(get("ButtomCanvas")->Width()) - width) / 2, uiScaled(from));
    show("ButtomCanvas", named || !m_shown.empty());
}

std::vector<STMainFrame::E_ST_BtnFuncType> STMainFrame::choose(const SandTableField& field) {
    if (!field.IsCompleted()) return {};
    std::vector<int> way;
    const auto found = puzzlePlayer().MeasureMovePath(field.cell(), way);
    const bool here = found == PuzzlePlayer::WayHere, tooFar = found == PuzzlePlayer::WayTooFar;
    if (!here && !tooFar && found != PuzzlePlayer::WayFree) return {};
    showSteps(int(way.size()), tooFar);
    if (field.GivesInk()) return chooseForInk(field, here);
    if (!here) return {BtnMove};
    if (field.IsActive() && field.GetType() == SandTableField::Monster) return {BtnAttack};
    const bool isEmpty =
        field.IsActive() ? field.GetType() == SandTableField::Origin : field.mark() == SandTableField::NoMark;
    if (isEmpty) return {};
    nameFunction(field);
    return {BtnFunction};
}

std::vector<STMainFrame::E_ST_BtnFuncType> STMainFrame::chooseForInk(const SandTableField& field, bool here) {
    std::vector<E_ST_BtnFuncType> all;
    const bool shared = field.GetType() == SandTableField::Shared, own = !shared || field.IsOwer();
    if (shared || field.level()) all.push_back(BtnInfo);
    if (!here) all.push_back(BtnMove);
    if (here && !own && field.owner() > 0) all.push_back(BtnAttack);
    if (const T_STL_BuildLvlInfo* next = own && field.level() ? field.nextLevel() : nullptr) {
        auto* price = get<D_Label>("ButtomCanvas.UpgradeBtn.UpgradeCanvas.NumLabel");
        price->SetText(amountText(next->cost));
        price->SetColor(GetMainPlayer()->GetRedEssence() < uint32_t(next->cost) ? Red : White);
        all.push_back(BtnUpgrade);
    }
    if (own ? field.level() != nullptr : field.IsFullEnough()) all.push_back(BtnCollect);
    return all;
}

void STMainFrame::showSteps(int steps, bool tooFar) {
    m_steps = steps;
    auto* label = get<D_Label>("ButtomCanvas.MoveBtn.NumLabel");
    label->SetText(std::to_string(steps));
    label->SetColor(tooFar ? Red : White);
}

void STMainFrame::nameFunction(const SandTableField& field) {
    const auto set = [this](const char* picture, uint32_t caption) {
        setPicture("ButtomCanvas.FunctionBtn.BtnImage", picture);
        setText("ButtomCanvas.FunctionBtn.NameLabel", caption);
    };
    if (field.IsFunc()) return set("ui/res/main/arena.png", Texts::Enter);
    if (!field.IsActive() && field.mark() == SandTableField::Surprise)
        return set("ui/res/smain/unknown.png", TextLook);
    set("ui/res/bag/box.png", Texts::Open);
}

std::vector<D_Control*> STMainFrame::controls(const std::vector<E_ST_BtnFuncType>& kinds) const {
    std::vector<D_Control*> all;
    for (E_ST_BtnFuncType kind : kinds)
        for (const Button& button : buttons)
            if (button.kind == kind) all.push_back(get(std::string("ButtomCanvas.") + button.control));
    return all;
}

void STMainFrame::hideButtons(bool animated) {
    const auto leaving = controls(std::exchange(m_shown, {}));
    show("ButtomCanvas.ButtomTitleLabel", false);
    if (animated && !leaving.empty())
        return ButtonRow::drop(leaving, bind(this, [this] {
                                   if (m_shown.empty()) hideButtons(false);
                               }));
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(std::string("ButtomCanvas.") + button.control, false);
}

void STMainFrame::ResetControl() {
    if (IsShow()) hideButtons(false);
}

void STMainFrame::click(E_ST_BtnFuncType button) {
    SandTableField* field = picked();
    if (!field) return;
    const bool shared = field->GetType() == SandTableField::Shared;
    switch (button) {
        case BtnInfo:
            if (!shared) return STAlertFrame::Instance()->ShowFieldInfo(field->cell());
            RequestSandTableOwnerInfo(field->cell());
            return STL_SrResBuildFrame::Instance()->ShowFor({.id = field->cell()});
        case BtnMove:
            if (puzzlePlayer().stamina < m_steps)
                puzzlePlayer().BuySp();
            else if (puzzlePlayer().IsOperateable())
                puzzlePlayer().MoveTo(field->cell());
            return hideButtons(true);
        case BtnCollect: puzzlePlayer().GainResource(field, false); return;
        case BtnAttack:
            if (!shared) {
                if (!GetMainPlayer()->GetBattleRequest())
                    Screens::show("SandTableMonsterFrame", {.id = field->cell()});
            } else if (SandTableBattles::hasLineup()) {
                if (const auto* record = puzzlePlayer().GetSandTablePvpFieldById(field->cell()))
                    SandTableBattles::AttackSandTablePlayer(record->id);
            }
            return hideButtons(true);
        case BtnUpgrade: return STAlertFrame::Instance()->ShowUpgradeInfo(field->cell());
        case BtnFunction: return useFunction(*field);
        case NoBtn: return;
    }
}

void STMainFrame::useFunction(const SandTableField& field) {
    if (field.IsActive() && field.GetType() == SandTableField::Event)
        return Screens::show("STL_EventInfoFrame", {.id = field.cell()});
    switch (field.mark()) {
        case SandTableField::NoMark: return;
        case SandTableField::Surprise: return RequestAdvancedEventTrigger(TriggerHere, field.cell());
        case SandTableField::Chest: return Screens::show("ST_StreasureChestFrame");
    }
}
