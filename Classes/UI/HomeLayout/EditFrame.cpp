/*
 * Shows the state of the layout editor and turns the player's clicks into calls to `EditPlayer`,
 * the scene or other windows. `Refresh` follows the plan and the box, `RefreshTipBtn` the building
 * that is picked on the map; both update the hint, which depends on all of these. The frame itself
 * remembers little: whether the box is folded and which buttons are shown. The rest is asked from
 * `GetEditPlayer()` anew each time.
 */
#include "Classes/UI/HomeLayout/EditFrame.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/EditScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/CloudData/CloudDataFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextBoxAll = 34247,
    TextBoxUp = 34248,
    TextYourPlans = 34255,
    TextHowToPlan = 34257,
    TextPlan = 34279,
    TextPlanCopy = 34671,
    TextPickFromBox = 991522,
    TextTapGrass = 991523,
    TextTapForBox = 991524
};

// The buttons for the chosen building.
struct Tip {
    // Becomes the tag of the button, from which `_tipClick` reads what to do.
    E_EditBtnFuncType kind;
    const char* control;
    uint32_t text;
};
// Clicks, texts and hiding run through this table. A new button needs a row here, a case in
// `_tipClick` and a place in `tipButtonsFor`.
constexpr Tip tips[] = {{EditPutBack, "ClearBtn", TextBoxUp},
                        {EditSelectRow, "SelectRowBtn", Texts::WholeRow},
                        {EditRotateRow, "RotateRowBtn", Texts::Turn},
                        {EditDelete, "DeleteBtn", Texts::Clear}};

// In units of layouts: the height of the open box, and of the folded one; and how far above the window's
// lower edge the buttons for a building are while the box is open.
constexpr float BoxHeight = 150, FoldedHeight = 40, TipsAbove = 160;

EditScene* scene() { return SceneManager::GetInstance()->FindScene<EditScene>(SceneKind::LayoutEdit); }

// The building that is selected on the map, or null.
Building* pickedBuilding() { return GetEditPlayer()->pickedBuilding(); }

// Lets the player pay for the removal of an obstacle.
void payRemoval(const Building& building) {
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl());
    // Without a price there is nothing to ask, so no window opens.
    if (price.amount <= 0) return;
    const T_BuildLvlInfo* level = building.GetBuildLvlInfo();
    const int seconds = level ? int(level->Upgrade_Time) : 0;
    PayAlertFrame::Instance()->DoPay(E_PayInfoType(price.kind), price.amount, PayRemove,
                                     {building.GetID(), seconds});
}

}  // namespace

void EditFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    // The box reports the key of the tapped group, or 0 if that group was chosen already, which
    // ends the choice.
    m_box.attach(this, get<D_ListBox>("CanvasSoldier.ListBoxSoldier"),
                 [](int key) { GetEditPlayer()->choose(key); });
    onClick("CanvasClear", &EditFrame::_clearClick);
    onClick("CanvasRemove", &EditFrame::_removeClick);
    onClick("CanvasCloudData", &EditFrame::_cloudClick);
    onClick("CanvasExit", &EditFrame::_exitClick);
    // Slots count from 0, but their controls from 1: slot 0 belongs to CanvasNum1.
    for (int slot = 0; slot < EditPlayer::Layouts; ++slot)
        onClick(formatText("CanvasHomeLayout.CanvasNum%d", slot + 1), [this, slot] { switchTo(slot); });
    for (const Tip& tip : tips) {
        D_Control* button = get(std::string("ButtomCanvas.") + tip.control);
        button->setTag(tip.kind);
        onClick(button, &EditFrame::_tipClick);
    }
}

void EditFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText("CanvasCloudData.LabelText", TextPlanCopy);
    // Both labels get the same text because `Refresh` shows one for the active button and the
    // other for the gray one.
    for (const char* label : {"CanvasClear.LabelText", "CanvasClear.LabelText2"}) setText(label, TextBoxAll);
    for (const char* label : {"CanvasRemove.CanvasOn.LabelText", "CanvasRemove.CanvasOff.LabelText"})
        setText(label, TextBoxUp);
    setText("CanvasExit.LabelText", Texts::Leave);
    setText("LabelTitle", TextYourPlans);
    for (int slot = 1; slot <= EditPlayer::Layouts; ++slot) {
        const std::string button = formatText("CanvasHomeLayout.CanvasNum%d.", slot);
        setText(button + "LabelText2", TextPlan);
        setText(button + "LabelText", std::to_string(slot));
    }
    for (const Tip& tip : tips) setText(std::string("ButtomCanvas.") + tip.control + ".NameLabel", tip.text);
}

void EditFrame::_initData() {
    PlayerInfoFrame::_initData();
    constexpr bool animated = true;
    // Fills the counters at once, without letting them run up to their values.
    for (int type : {MoneyChanged, MaxMoneyChanged, CrystalChanged, MaxCrystalChanged, CreditChanged})
        UpdatePlayerInfoData(type, !animated);
    // Sets a known starting state, with `m_folded` matching the positions. `Refresh` then unfolds
    // the box and scrolls the map if there are stored buildings; if there are none, it leaves both
    // as they are.
    foldBox(true);
    Refresh();
    RefreshTipBtn(!animated);
    CloudDataManager::Instance()->askLastBackup();
}

// Folds the box to a line while it is empty, so that it doesn't cover the town's front row.
void EditFrame::foldBox(bool folded) {
    m_folded = folded;
    // Folding lowers the box by 150 - 40 = 110 units, so 40 remain visible. The building's buttons
    // go down by the same 110, from 160 to 50 above the edge. The positions are set outright and
    // not added up, so folding twice does no harm.
    const float hidden = folded ? uiScaled(BoxHeight - FoldedHeight) : 0;
    get("CanvasSoldier")->setPositionY(-hidden);
    get("ButtomCanvas")->setPositionY(uiScaled(TipsAbove) - hidden);
}

// Scrolls the map up when the box unfolds, and back when it folds.
void EditFrame::scrollMap(bool up) {
    constexpr float seconds = 0.25f;
    ModifyableMap* map = scene() ? scene()->map() : nullptr;
    if (!map) return;
    const engine::Rect view = map->GetViewRect();
    // Turns a distance on the screen into one on the map. If the scaled height is 110, the camera
    // moves 55 at a zoom of 2, and 220 at a zoom of 0.5.
    const float way = uiScaled(BoxHeight - FoldedHeight) / map->GetZoomScale();
    // The camera is given the new centre of the view. Lowering the centre makes the map appear
    // higher, hence the minus for `up`.
    map->CameraMoveTo(int(view.origin.x + view.size.width / 2),
                      int(view.origin.y + view.size.height / 2 + (up ? -way : way)), seconds);
}

// --- Updates

void EditFrame::Refresh() {
    const EditPlayer& editor = *GetEditPlayer();
    const auto setGround = [this](const std::string& path, const char* name) {
        get<D_Image>(path)->SetImage(formatText("ui/res/edit/%s.png", name));
    };
    const bool removes = editor.IsRemoving();
    setGround("CanvasRemove.ImgBkg", removes ? "button_bkg_blue" : "button_bkg_gray");
    show("CanvasRemove.CanvasOn", removes);
    show("CanvasRemove.CanvasOff", !removes);

    // Clearing is possible while the first count is below the second. Once they are equal, the
    // button turns gray and takes no touches.
    const bool canClear = editor.GetCanMoveBuildingCount() < editor.GetMovableCount();
    setGround("CanvasClear.ImgBkg", canClear ? "button_bkg_blue" : "button_bkg_gray");
    get("CanvasClear")->SetTouchEnable(canClear);
    show("CanvasClear.LabelText", canClear);
    show("CanvasClear.LabelText2", !canClear);

    for (int slot = 0; slot < EditPlayer::Layouts; ++slot)
        setGround(formatText("CanvasHomeLayout.CanvasNum%d.ImgBkg", slot + 1),
                  slot == editor.GetHomeLayoutIndex() ? "red_home_bkg" : "blue_home_bkg");
    m_box.show(editor.store());
    showHint();
    const bool isEmpty = editor.store().groups().empty();
    // The map may scroll only when the box changes between empty and filled. Without this return,
    // each update of the plan would move the map by another step.
    if (isEmpty == m_folded) return;
    scrollMap(!isEmpty);
    foldBox(isEmpty);
}

// Tells the player what to do next: inside the folded box, or above the open one.
void EditFrame::showHint() {
    const EditPlayer& editor = *GetEditPlayer();
    const bool isEmpty = editor.store().groups().empty();
    // The first case that fits wins. While removing is on, its hint is shown even if the box is
    // empty or a group is chosen; an empty box in turn comes before a chosen group.
    uint32_t hint = TextPickFromBox;
    if (editor.IsRemoving())
        hint = TextTapForBox;
    else if (isEmpty)
        hint = TextHowToPlan;
    else if (editor.chosen())
        hint = TextTapGrass;
    // The two labels share one text but are never visible together: this one belongs to the empty
    // box, the other to the filled one.
    show("CanvasSoldier.LableTip", isEmpty);
    // Hidden while a building is chosen, since the building's buttons are at the same position.
    show("Hint", !isEmpty && !pickedBuilding());
    for (const char* label : {"CanvasSoldier.LableTip", "Hint.Label"}) setText(label, hint);
}

// --- The chosen building

void EditFrame::RefreshTipBtn(bool animated) {
    // Has to come before the early returns below, since the hint must reappear when no building is
    // picked any more.
    showHint();
    const Building* building = pickedBuilding();
    auto* title = get<D_Label>("ButtomCanvas.ButtomTitleLabel");
    // `m_tips` is emptied before the old buttons drop. When the drop has ended, `hide` checks it:
    // if it is filled again, a new building uses the bar, which must then stay visible.
    const std::vector<D_Control*> leaving = std::exchange(m_tips, {});
    title->setVisible(building);
    if (!building) {
        // Meanwhile the player may have chosen another building, which has new buttons.
        const auto hide = [this] {
            if (m_tips.empty()) show("ButtomCanvas", false);
        };
        // Without animation, or if only a name was shown, there is nothing to drop, and the bar
        // disappears at once.
        if (animated && !leaving.empty()) return ButtonRow::drop(leaving, engine::bind(this, hide));
        return hide();
    }
    // Clears away the buttons of the building before; the ones that fit this building are handed
    // to `ButtonRow::show` at the end.
    for (const Tip& tip : tips) show(std::string("ButtomCanvas.") + tip.control, false);
    const std::string name = GetTextInfo(uint32_t(building->GetBuildInfo()->NameId));
    // Obstacles, and buildings that are busy, show their name alone.
    const bool showsLevel = building->IsIdle() && !building->isA(HouseType::Wild);
    title->SetText(showsLevel ? formatText(GetTextInfo(Texts::NameAndLevel), name, int(building->GetLvl()))
                              : name);
    show("ButtomCanvas");
    // For a building that isn't idle the list stays empty, which also selects the narrow ground
    // behind the name.
    if (building->IsIdle()) m_tips = tipButtonsFor(*building);
    // An obstacle that is being removed has no buttons, only its name.
    show("ButtomCanvas.Ground", !m_tips.empty());
    show("ButtomCanvas.TitleGround", m_tips.empty());
    constexpr size_t noButtons = 0;
    // Measures the ground for the title with a count of no buttons, then centres it: in a bar 600
    // wide, a ground of 200 starts at (600 - 200) / 2 = 200.
    const float width = ButtonRow::panelWidth(*get("ButtomCanvas.ClearBtn"), noButtons, title);
    auto* ground = get("ButtomCanvas.TitleGround");
    ground->setContentSize({width, ground->getContentSize().height});
    ground->setPositionX((float(get("ButtomCanvas")->Width()) - width) / 2);
    ButtonRow::show(m_tips, animated);
}

// An obstacle gets just the button for its removal, with the price. Other buildings can go back to
// the box, and a hedge wall has a second button for its row. The caller passes idle buildings
// only.
std::vector<D_Control*> EditFrame::tipButtonsFor(const Building& building) {
    auto* bar = get<D_Canvas>("ButtomCanvas");
    if (building.isA(HouseType::Wild)) {
        const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl());
        auto* number = bar->Find<D_Label>("DeleteBtn.NumLabel");
        number->SetText(amountText(price.amount));
        // A remainder of exactly 0 still counts as enough.
        number->SetColor(enoughColor(price.remainder >= 0));
        bar->Find<D_Image>("DeleteBtn.Img")->SetImage(coinsOrDew(price.kind));
        return {bar->Find("DeleteBtn")};
    }
    std::vector<D_Control*> buttons{bar->Find("ClearBtn")};
    // The two buttons for rows replace each other: first the player selects the row, and once it
    // is picked he can turn it.
    if (building.isA(HouseKind::HedgeWall))
        buttons.push_back(bar->Find(GetEditPlayer()->IsPickedRow() ? "RotateRowBtn" : "SelectRowBtn"));
    return buttons;
}

void EditFrame::_tipClick(D_Control* button) {
    Building* building = pickedBuilding();
    // Buttons that are dropping out are still on the screen after the choice has ended, so a tap
    // may find no picked building.
    if (!building || !scene()) return;
    switch (E_EditBtnFuncType(button->getTag())) {
        case EditPutBack: return GetEditPlayer()->RemoveBuilding(building);
        case EditSelectRow: return scene()->SelectAllWall();
        case EditRotateRow:
            // The layout counts as changed only if the row was really turned; otherwise the flag
            // stays as it was.
            if (scene()->RotateSelected()) GetEditPlayer()->SetBuildingModifyFlag(true);
            return;
        case EditDelete: return payRemoval(*building);
    }
}

// --- The other buttons

void EditFrame::_clearClick(D_Control*) {
    // Without unsaved changes the map is cleared at once. Otherwise an alert opens instead, and
    // nothing is cleared here.
    if (!GetEditPlayer()->IsModified()) return GetEditPlayer()->RemoveAllBuilding();
    AlertFrame::Instance()->Show(AlertStoreAllHouses);
}

void EditFrame::_removeClick(D_Control*) { GetEditPlayer()->SetRemoving(!GetEditPlayer()->IsRemoving()); }

void EditFrame::switchTo(int slot) {
    EditPlayer* editor = GetEditPlayer();
    // Ignores taps while the editor is waiting, and a tap on the layout that is open already.
    if (editor->IsWaiting() || slot == editor->GetHomeLayoutIndex()) return;
    // Changes are saved before the switch, while the old layout is still the current one. In the
    // other order they could end up in the wrong slot.
    if (editor->IsModified()) editor->SaveCurHomeLayout();
    editor->SwitchToHomeLayout(slot);
}

void EditFrame::_cloudClick(D_Control*) { CloudDataFrame::Instance()->Show(); }

// Only asks the editor to end. The window itself closes when `EditPlayer::closed` is sent.
void EditFrame::_exitClick(D_Control*) { GetEditPlayer()->ExitEditMode(); }
