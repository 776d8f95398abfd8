// The buttons over the Sand Table for what can be done with the selected field.
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/SandTable/FieldPicture.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STL_SrResBuildFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using engine::bind;

namespace {

enum : uint32_t { TextGoThere = 34360, TextLook = 34430 };

PuzzlePlayer& table() { return *GetPuzzlePlayer(); }
SandTableField* picked() { return static_cast<SandTableField*>(table().GetPickedObject()); }

}  // namespace

struct STMainFrame::Button {
    E_ST_BtnFuncType kind;
    std::string control;
    uint32_t caption;
};
const STMainFrame::Button STMainFrame::buttons[] = {
    {BtnInfo, "ButtomCanvas.InfoBtn", Texts::About},
    {BtnMove, "ButtomCanvas.MoveBtn", TextGoThere},
    {BtnCollect, "ButtomCanvas.CollectBtn", Texts::Collect},
    {BtnAttack, "ButtomCanvas.AttackBtn", Texts::GoAndAttack},
    {BtnUpgrade, "ButtomCanvas.UpgradeBtn", Texts::Upgrade},
    {BtnFunction, "ButtomCanvas.FunctionBtn", Texts::Enter},  // `nameFunction` changes it
};

void STMainFrame::initButtons() {
    for (const Button& button : buttons) onClick(button.control, [this, kind = button.kind] { click(kind); });
}

void STMainFrame::nameButtons() {
    for (const Button& button : buttons) setText(button.control + ".NameLabel", button.caption);
}

std::vector<D_Control*> STMainFrame::controls(const std::vector<E_ST_BtnFuncType>& kinds) const {
    std::vector<D_Control*> all;
    for (E_ST_BtnFuncType kind : kinds)
        for (const Button& button : buttons)
            if (button.kind == kind) all.push_back(get(button.control));
    return all;
}

// --- Showing and hiding the buttons

void STMainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow()) return;
    const SandTableField* field = picked();
    if (!field || FrameManager::Instance()->IsShowPop()) return dropButtons();
    hideButtons();
    m_shown = buttonsFor(*field);
    const bool hasTitle = field->GivesInk() && field->level();
    show("ButtomCanvas.ButtomTitleLabel", hasTitle);
    if (hasTitle)
        setText("ButtomCanvas.ButtomTitleLabel",
                nameAndLevel(GetTextInfo(uint32_t(field->building()->NameId)), field->GetLvl()));
    layGround(hasTitle);
    ButtonRow::show(controls(m_shown), animated,
                    bind(this, [] { StepManager::Instance()->checkStep(true); }));
}

// Draws a background behind the buttons and the title, or behind one of them alone.
void STMainFrame::layGround(bool hasTitle) {
    // Heights in units of the layout.
    constexpr float underButtons = -4, underTitle = 116, overButtons = 126, overTitle = 164;
    const float from = m_shown.empty() ? underTitle : underButtons, to = hasTitle ? overTitle : overButtons;
    auto* ground = get("ButtomCanvas.Ground");
    const float width = ButtonRow::panelWidth(*get("ButtomCanvas.InfoBtn"), m_shown.size(),
                                              get<D_Label>("ButtomCanvas.ButtomTitleLabel"));
    ground->setContentSize({width, uiScaled(to - from)});
    ground->setPosition((float(get("ButtomCanvas")->Width()) - width) / 2, uiScaled(from));
    show("ButtomCanvas", hasTitle || !m_shown.empty());
}

void STMainFrame::hideButtons() {
    m_shown.clear();
    show("ButtomCanvas.ButtomTitleLabel", false);
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(button.control, false);
}

void STMainFrame::dropButtons() {
    const auto leaving = controls(std::exchange(m_shown, {}));
    if (leaving.empty()) return hideButtons();
    show("ButtomCanvas.ButtomTitleLabel", false);
    ButtonRow::drop(leaving, bind(this, [this] {
                        if (m_shown.empty()) hideButtons();
                    }));
}

void STMainFrame::ResetControl() {
    if (IsShow()) hideButtons();
}

// --- Which buttons a field has

std::vector<STMainFrame::E_ST_BtnFuncType> STMainFrame::buttonsFor(const SandTableField& field) {
    if (!field.IsCompleted()) return {};
    std::vector<int> way;
    const auto found = table().MeasureMovePath(field.cell(), way);
    const bool isHere = found == PuzzlePlayer::WayHere, isTooFar = found == PuzzlePlayer::WayTooFar;
    if (!isHere && !isTooFar && found != PuzzlePlayer::WayFree) return {};
    showSteps(int(way.size()), isTooFar);
    if (field.GivesInk()) return buttonsForInk(field, isHere);
    if (!isHere) return {BtnMove};
    if (field.IsActive()) {
        if (field.GetType() == SandTableField::Origin) return {};
        if (field.GetType() == SandTableField::Monster) return {BtnAttack};
    } else if (field.mark() == SandTableField::NoMark) {
        return {};
    }
    nameFunction(field);
    return {BtnFunction};
}

std::vector<STMainFrame::E_ST_BtnFuncType> STMainFrame::buttonsForInk(const SandTableField& field,
                                                                      bool isHere) {
    std::vector<E_ST_BtnFuncType> all;
    const bool isShared = field.GetType() == SandTableField::Shared, isOwn = !isShared || field.IsOwer();
    const bool hasLevel = field.level() != nullptr;
    if (isShared || hasLevel) all.push_back(BtnInfo);
    if (!isHere) all.push_back(BtnMove);
    if (isHere && !isOwn && field.owner() > 0) all.push_back(BtnAttack);
    if (const T_STL_BuildLvlInfo* next = isOwn && hasLevel ? field.nextLevel() : nullptr) {
        showUpgradePrice(get<D_Label>("ButtomCanvas.UpgradeBtn.UpgradeCanvas.NumLabel"), *next);
        all.push_back(BtnUpgrade);
    }
    // A field that the player has lost may still have ink for him.
    if (isOwn ? hasLevel : field.IsFullEnough()) all.push_back(BtnCollect);
    return all;
}

void STMainFrame::showSteps(int steps, bool isTooFar) {
    m_steps = steps;
    auto* label = get<D_Label>("ButtomCanvas.MoveBtn.NumLabel");
    label->SetText(std::to_string(steps));
    label->SetColor(enoughColor(!isTooFar));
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

// --- What the buttons do

void STMainFrame::click(E_ST_BtnFuncType button) {
    SandTableField* field = picked();
    if (!field) return;
    switch (button) {
        case BtnInfo: return showInfo(*field);
        case BtnMove:
            if (table().stamina < m_steps)
                table().BuySp();
            else if (table().IsOperateable())
                table().MoveTo(field->cell());
            return dropButtons();
        case BtnCollect: table().GainResource(field, PuzzlePlayer::HoweverLittle); return;
        case BtnAttack: attack(*field); return dropButtons();
        case BtnUpgrade: return STAlertFrame::Instance()->ShowUpgradeInfo(field->cell());
        case BtnFunction: return useFunction(*field);
    }
}

void STMainFrame::showInfo(const SandTableField& field) {
    if (field.GetType() != SandTableField::Shared)
        return STAlertFrame::Instance()->ShowFieldInfo(field.cell());
    RequestSandTableOwnerInfo(field.cell());
    STL_SrResBuildFrame::Instance()->ShowFor({.id = field.cell()});
}

// Opens the window of guards, or attacks the owner of a shared field at once.
void STMainFrame::attack(const SandTableField& field) {
    if (field.GetType() != SandTableField::Shared) {
        const bool waitsForBattle = GetMainPlayer()->GetBattleRequest();
        if (!waitsForBattle) Screens::show("SandTableMonsterFrame", {.id = field.cell()});
        return;
    }
    if (!SandTableBattles::hasLineup()) return;
    if (const auto* record = table().GetSandTablePvpFieldById(field.cell()))
        SandTableBattles::AttackSandTablePlayer(record->id);
}

void STMainFrame::useFunction(const SandTableField& field) {
    if (field.IsActive() && field.GetType() == SandTableField::Event)
        return Screens::show("STL_EventInfoFrame", {.id = field.cell()});
    switch (field.mark()) {
        case SandTableField::NoMark: return;  // a house, which is only a picture
        case SandTableField::Surprise: return RequestAdvancedEventTrigger(TriggerHere, field.cell());
        case SandTableField::Chest: return Screens::show("ST_StreasureChestFrame");
    }
}
