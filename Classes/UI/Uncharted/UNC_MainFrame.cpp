#include "Classes/UI/Uncharted/UNC_MainFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Uncharted/UNC_AlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::bind;
using engine::formatText;

namespace {

enum : uint32_t { TextFloor = 1823, TextLastFloor = 1824, TextGoThere = 34360 };
constexpr int StaminaIcon = 33, ScoreIcon = 34;  // resources whose texts explain these icons
constexpr int RankEffect = 26, ButtonEffect = 1;
constexpr bool Animated = true, AtOnce = false;  // how the buttons for the chosen field change

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
UnchartedPlayer& explorer() { return *UnchartedPlayer::Instance(); }
const UnchartedSettings& rules() { return *StaticDB_Uncharted::Instance()->GetMightLim(); }
UnchartedField* picked() { return static_cast<UnchartedField*>(explorer().GetPickedObject()); }

}  // namespace

// The buttons for the chosen field.
struct UNC_MainFrame::Button {
    E_UNC_BtnFuncType kind;
    const char* control;
    uint32_t caption;
};
const UNC_MainFrame::Button UNC_MainFrame::buttons[] = {
    {BtnMove, "ButtomCanvas.MoveBtn", TextGoThere},
    {BtnAttack, "ButtomCanvas.AttackBtn", Texts::GoAndAttack},
    {BtnExit, "ButtomCanvas.ExitBtn", Texts::Enter},
};

// --- The controls

void UNC_MainFrame::_initUI() {
    BaseFrame::_initUI();
    hideBehindWindows(*layout()->GetRoot());
    for (const Button& button : buttons) onClick(button.control, [this, kind = button.kind] { click(kind); });
    get("SpPropsCanvs.BtnImg")->setTag(StaminaIcon);
    get("ExpCanvs.BtnImg")->setTag(ScoreIcon);
    for (const char* icon : {"SpPropsCanvs.BtnImg", "ExpCanvs.BtnImg"})
        onClick(icon, &UNC_MainFrame::_IconClick, Silent);

    // These buttons do nothing while the hero walks, or if no season runs.
    const auto whileFree = [this](const char* control, std::function<void()> act) {
        onClick(control, [act = std::move(act)] {
            if (lands().IsActive() && explorer().IsOperateable()) act();
        });
    };
    whileFree("SpPropsCanvs.ImageAdd", [] { lands().BuySp(); });
    whileFree("TeamCanvas", [this] { CHeroTeamMgr::Instance()->GotoTeamSetting(TeamUncharted, this); });
    whileFree("ResetCanvas", [] { UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::FloorReset); });
    whileFree("RankCanvas", [] { Screens::show("UNC_RankFrame"); });
    onClick("HomeBtn", [] {
        if (explorer().IsOperateable()) explorer().ReturnHome();
    });
    onClick("HelpCanvas", [] { InfoHelpFrame::Instance()->Show(nullptr, HelpUncharted); });
    m_teams.attach(get<D_Canvas>("TeamSetCanvas"), TeamUncharted);
    for (int team = 1; team <= LineupTabs::Count; ++team)
        onClick(formatText("TeamSetCanvas.CanvasNum%d", team), [this, team] {
            if (lands().IsActive()) m_teams.choose(team);
        });
}

void UNC_MainFrame::_setText() {
    BaseFrame::_setText();
    for (const Button& button : buttons) setText(std::string(button.control) + ".NameLabel", button.caption);
    setText("TeamCanvas.Label", Texts::Lineup);
    setText("FloorCanvas.LabelName", Texts::Moor);
}

void UNC_MainFrame::_initData() {
    BaseFrame::_initData();
    hideButtons(AtOnce);
    m_rankShine.play(RankEffect, get("RankCanvas"));
}

void UNC_MainFrame::Show() {
    BaseFrame::Show();
    RefreshHeroTeamNum();
    showInfo();
    Update();
}

void UNC_MainFrame::Close(bool animated) {
    if (IsShow()) hideButtons(AtOnce);
    m_rankShine.stop();
    BaseFrame::Close(animated);
}

void UNC_MainFrame::UpdateInfo() {
    if (!IsShow()) return;
    showInfo();
    if (!m_shown.empty()) RefreshTipBtn(AtOnce);
}

void UNC_MainFrame::showInfo() {
    const int stamina = explorer().GetSp(), most = rules().AfLim;
    auto* bar = get<D_Progress>("SpPropsCanvs.Pro");
    bar->SetMaximum(most);
    bar->SetContentValue(std::min(stamina, most));
    setText("SpPropsCanvs.Label", formatText("%d/%d", stamina, most));
    show("SpPropsCanvs.ImageAdd", stamina < most && lands().hasSnack());

    const auto& info = lands().info();
    const bool isBelowReference = info.score < info.reference;
    setText("ExpCanvs.Label",
            isBelowReference ? formatText("%u/%u", info.score, info.reference) : std::to_string(info.score));
    setText("FloorCanvas.LabelFloor", lands().isLastFloor()
                                          ? GetTextInfo(TextLastFloor)
                                          : formatText(GetTextInfo(TextFloor), lands().floor()));
}

void UNC_MainFrame::Update() {
    if (!IsShow()) return;
    const float scoreSeconds = lands().scoreSeconds();
    show("ExpCanvs.TimeCanvas", scoreSeconds > 0);
    setText("ExpCanvs.TimeCanvas.Label", timeLeft(scoreSeconds));
    const bool isLoaded = explorer().GetLoaderState() == UnchartedPlayer::Runs;
    if (isLoaded && !lands().IsActive() && !FrameManager::Instance()->IsShowPop())
        UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::SeasonStatus);
}

void UNC_MainFrame::RefreshHeroTeamNum() {
    if (IsShow()) m_teams.refresh();
}

// --- What can be done with a field

void UNC_MainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow()) return;
    const UnchartedField* field = picked();
    if (!field || FrameManager::Instance()->IsShowPop()) return hideButtons(Animated);
    hideButtons(AtOnce);
    chooseButtons(*field);
    ButtonRow::show(controls(), animated, bind(this, [this] {
                        StepManager::Instance()->checkStep(true);
                        highlightButtons();
                    }));
    if (!animated) highlightButtons();  // else called above, after the animation
}

void UNC_MainFrame::highlightButtons() {
    m_buttonShine.stop();
    for (D_Control* button : controls()) m_buttonShine.add(ButtonEffect, button);
}

// Sets `m_shown` to what the hero can do with the field. If he isn't there, also shows what the path costs.
void UNC_MainFrame::chooseButtons(const UnchartedField& field) {
    std::vector<int> path;
    const auto found = explorer().MeasureMovePath(field.cell(), path);
    const bool isTooFar = found == UnchartedPlayer::WayTooFar;
    if (found == UnchartedPlayer::WayFree || isTooFar) {
        m_shown = {BtnMove};
        m_cost = int(path.size()) * rules().MovAf;
        auto* cost = get<D_Label>("ButtomCanvas.MoveBtn.NumLabel");
        cost->SetText(std::to_string(m_cost));
        cost->SetColor(enoughColor(!isTooFar));
    }
    if (found != UnchartedPlayer::WayHere) return;
    switch (field.kind()) {
        case UnchartedField::Monster:
        case UnchartedField::Boss: m_shown = {BtnAttack}; break;
        case UnchartedField::Exit: m_shown = {BtnExit}; break;
        case UnchartedField::Inactive:
        case UnchartedField::Plain:
        case UnchartedField::Special: break;
    }
}

std::vector<D_Control*> UNC_MainFrame::controls() const {
    std::vector<D_Control*> all;
    for (const Button& button : buttons)
        if (std::ranges::count(m_shown, button.kind)) all.push_back(get(button.control));
    return all;
}

void UNC_MainFrame::hideButtons(bool animated) {
    const auto leaving = controls();
    m_shown.clear();
    m_buttonShine.stop();
    if (animated && !leaving.empty())
        return ButtonRow::drop(leaving, bind(this, [this] {
                                   // Another field may have been chosen meanwhile.
                                   if (m_shown.empty()) hideButtons(AtOnce);
                               }));
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(button.control, false);
}

void UNC_MainFrame::ResetControl() {
    if (IsShow()) hideButtons(AtOnce);
}

void UNC_MainFrame::click(E_UNC_BtnFuncType button) {
    const UnchartedField* field = picked();
    if (!field) return;
    switch (button) {
        case BtnMove:
            if (explorer().GetSp() < m_cost)
                lands().BuySp();
            else if (explorer().IsOperateable())
                explorer().MoveTo(field->cell());
            break;
        case BtnAttack:
        case BtnExit: field->open(); break;
    }
    hideButtons(AtOnce);
}
