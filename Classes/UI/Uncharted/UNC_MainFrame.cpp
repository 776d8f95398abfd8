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
// `StaminaIcon` and `ScoreIcon`: resources whose texts explain these icons. `RankShine`: effect on the button
// of the ranking. `Offered`: effect on the buttons for the chosen field.
constexpr int StaminaIcon = 33, ScoreIcon = 34, RankShine = 26, Offered = 1;

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
UnchartedPlayer& explorer() { return *UnchartedPlayer::Instance(); }
const UnchartedSettings& rules() { return *StaticDB_Uncharted::Instance()->GetMightLim(); }
UnchartedField* picked() { return static_cast<UnchartedField*>(explorer().GetPickedObject()); }

}  // namespace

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
    hideButtons(false);
    m_shine.play(RankShine, get("RankCanvas"));
}

void UNC_MainFrame::Show() {
    BaseFrame::Show();
    RefreshHeroTeamNum();
    showInfo();
    Update();
}

void UNC_MainFrame::Close(bool animated) {
    if (IsShow()) hideButtons(false);
    m_shine.stop();
    BaseFrame::Close(animated);
}

void UNC_MainFrame::UpdateInfo() {
    if (!IsShow()) return;
    showInfo();
    if (!m_shown.empty()) RefreshTipBtn(false);
}

void UNC_MainFrame::showInfo() {
    const int most = rules().AfLim;
    auto* bar = get<D_Progress>("SpPropsCanvs.Pro");
    bar->SetMaximum(most);
    bar->SetContentValue(std::min(explorer().GetSp(), most));
    setText("SpPropsCanvs.Label", formatText("%d/%d", explorer().GetSp(), most));
    show("SpPropsCanvs.ImageAdd", explorer().GetSp() < most && lands().hasSnack());

    const auto& info = lands().info();
    setText("ExpCanvs.Label", info.score < info.reference ? formatText("%u/%u", info.score, info.reference)
                                                          : std::to_string(info.score));
    setText("FloorCanvas.LabelFloor", lands().isLastFloor()
                                          ? GetTextInfo(TextLastFloor)
                                          : formatText(GetTextInfo(TextFloor), lands().floor()));
}

void UNC_MainFrame::Update() {
    if (!IsShow()) return;
    const float left = lands().scoreSeconds();
    show("ExpCanvs.TimeCanvas", left > 0);
    setText("ExpCanvs.TimeCanvas.Label", timeLeft(left));
    if (explorer().GetLoaderState() == UnchartedPlayer::Runs && !lands().IsActive() &&
        !FrameManager::Instance()->IsShowPop())
        UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::SeasonStatus);
}

void UNC_MainFrame::RefreshHeroTeamNum() {
    if (IsShow()) m_teams.refresh();
}

// --- What can be done with a field

void UNC_MainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow()) return;
    const UnchartedField* field = picked();
    if (!field || FrameManager::Instance()->IsShowPop()) return hideButtons(true);
    hideButtons(false);
    m_shown = choose(*field);
    ButtonRow::show(controls(), animated, bind(this, [this] {
                        StepManager::Instance()->checkStep(true);
                        offer();
                    }));
    if (!animated) offer();
}

void UNC_MainFrame::offer() {
    m_offers.stop();
    for (D_Control* button : controls()) m_offers.add(Offered, button);
}

std::vector<UNC_MainFrame::E_UNC_BtnFuncType> UNC_MainFrame::choose(const UnchartedField& field) {
    std::vector<int> way;
    const auto found = explorer().MeasureMovePath(field.cell(), way);
    const bool tooFar = found == UnchartedPlayer::WayTooFar;
    if (found == UnchartedPlayer::WayHere) {
        switch (field.kind()) {
            case UnchartedField::Monster:
            case UnchartedField::Boss: return {BtnAttack};
            case UnchartedField::Exit: return {BtnExit};
            case UnchartedField::Inactive:
            case UnchartedField::Plain:
            case UnchartedField::Special: return {};
        }
    }
    if (found != UnchartedPlayer::WayFree && !tooFar) return {};
    m_cost = int(way.size()) * rules().MovAf;
    auto* cost = get<D_Label>("ButtomCanvas.MoveBtn.NumLabel");
    cost->SetText(std::to_string(m_cost));
    cost->SetColor(tooFar ? Red : White);
    return {BtnMove};
}

std::vector<D_Control*> UNC_MainFrame::controls() const {
    std::vector<D_Control*> all;
    for (const Button& button : buttons)
        if (std::find(m_shown.begin(), m_shown.end(), button.kind) != m_shown.end())
            all.push_back(get(button.control));
    return all;
}

void UNC_MainFrame::hideButtons(bool animated) {
    const auto leaving = controls();
    m_shown.clear();
    m_offers.stop();
    if (animated && !leaving.empty())
        return ButtonRow::drop(leaving, bind(this, [this] {
                                   if (m_shown.empty()) hideButtons(false);
                               }));
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(button.control, false);
}

void UNC_MainFrame::ResetControl() {
    if (IsShow()) hideButtons(false);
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
    hideButtons(false);
}
