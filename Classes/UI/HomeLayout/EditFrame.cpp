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

struct Tip {
    E_EditBtnFuncType kind;
    const char* control;
    uint32_t text;
};
constexpr float TrayHeight = 150, TrayLine = 40, TipsAbove = 160;

constexpr Tip tips[] = {{EditPutBack, "ClearBtn", TextBoxUp},
                        {EditSelectRow, "SelectRowBtn", Texts::WholeRow},
                        {EditRotateRow, "RotateRowBtn", Texts::Turn},
                        {EditDelete, "DeleteBtn", Texts::Clear}};

EditScene* scene() { return SceneManager::GetInstance()->FindScene<EditScene>(SceneKind::LayoutEdit); }

Building* chosen() {
    GameObject* picked = GetEditPlayer()->GetPickedObject();
    return picked && picked->GetType() == ObjectBuilding ? static_cast<Building*>(picked) : nullptr;
}

}  // namespace

void EditFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_box.attach(this, get<D_ListBox>("CanvasSoldier.ListBoxSoldier"),
                 [](int key) { GetEditPlayer()->choose(key); });
    onClick("CanvasClear", &EditFrame::_clearClick);
    onClick("CanvasRemove", &EditFrame::_removeClick);
    onClick("CanvasCloudData", &EditFrame::_cloudClick);
    onClick("CanvasExit", &EditFrame::_exitClick);
    for (int slot = 0; slot < EditPlayer::Layouts; ++slot)
        onClick(formatText("CanvasHomeLayout.CanvasNum%d", slot + 1), [this, slot] { switchTo(slot); });
    for (const Tip& tip : tips) {
        D_Control* button = nullptr;
        find(button, std::string("ButtomCanvas.") + tip.control);
        button->setTag(tip.kind);
        onClick(button, &EditFrame::_tipClick);
    }
}

void EditFrame::_setText() {
    PlayerInfoFrame::_setText();
    D_Canvas* root = layout()->GetRoot();
    const auto set = [&](const std::string& path, uint32_t text) {
        root->Find<D_Label>(path)->SetTextId(text);
    };
    set("CanvasCloudData.LabelText", TextPlanCopy);
    set("CanvasClear.LabelText", TextBoxAll);
    set("CanvasClear.LabelText2", TextBoxAll);
    set("CanvasRemove.CanvasOn.LabelText", TextBoxUp);
    set("CanvasRemove.CanvasOff.LabelText", TextBoxUp);
    set("CanvasExit.LabelText", Texts::Leave);
    set("LabelTitle", TextYourPlans);
    for (int slot = 1; slot <= EditPlayer::Layouts; ++slot) {
        const std::string path = formatText("CanvasHomeLayout.CanvasNum%d.", slot);
        set(path + "LabelText2", TextPlan);
        root->Find<D_Label>(path + "LabelText")->SetText(std::to_string(slot));
    }
    for (const Tip& tip : tips) set(std::string("ButtomCanvas.") + tip.control + ".NameLabel", tip.text);
}

void EditFrame::_initData() {
    PlayerInfoFrame::_initData();
    for (int type : {MoneyChanged, MaxMoneyChanged, CrystalChanged, MaxCrystalChanged, CreditChanged})
        UpdatePlayerInfoData(type, false);
    foldTray(true);
    Refresh();
    RefreshTipBtn(false);
    CloudDataManager::Instance()->askLastBackup();
}

// Folds the box to a line while it is empty, so that it doesn't cover the town's front row.
void EditFrame::foldTray(bool folded) {
    m_folded = folded;
    const float hidden = folded ? uiScaled(TrayHeight - TrayLine) : 0;
    get("CanvasSoldier")->setPositionY(-hidden);
    get("ButtomCanvas")->setPositionY(uiScaled(TipsAbove) - hidden);
}

// Scrolls the map up when the box unfolds, and back when it folds.
void EditFrame::scrollMap(bool up) {
    constexpr float seconds = 0.25f;
    ModifyableMap* map = scene() ? scene()->map() : nullptr;
    if (!map) return;
    const engine::Rect view = map->GetViewRect();
    const float way = uiScaled(TrayHeight - TrayLine) / map->GetZoomScale();
    map->CameraMoveTo(int(view.origin.x + view.size.width / 2),
                      int(view.origin.y + view.size.height / 2 + (up ? -way : way)), seconds);
}

// --- Updates

void EditFrame::Refresh() {
    const EditPlayer& editor = *GetEditPlayer();
    D_Canvas* root = layout()->GetRoot();
    const auto picture = [&](const std::string& path, const char* name) {
        root->Find<D_Image>(path)->SetImage(formatText("ui/res/edit/%s.png", std::string(name)));
    };
    const bool removes = editor.IsRemoving();
    picture("CanvasRemove.ImgBkg", removes ? "button_bkg_blue" : "button_bkg_gray");
    root->Find("CanvasRemove.CanvasOn")->setVisible(removes);
    root->Find("CanvasRemove.CanvasOff")->setVisible(!removes);

    const bool canClear = editor.GetCanMoveBuildingCount() < editor.GetMovableCount();
    picture("CanvasClear.ImgBkg", canClear ? "button_bkg_blue" : "button_bkg_gray");
    root->Find("CanvasClear")->SetTouchEnable(canClear);
    root->Find("CanvasClear.LabelText")->setVisible(canClear);
    root->Find("CanvasClear.LabelText2")->setVisible(!canClear);

    for (int slot = 0; slot < EditPlayer::Layouts; ++slot)
        picture(formatText("CanvasHomeLayout.CanvasNum%d.ImgBkg", slot + 1),
                slot == editor.GetHomeLayoutIndex() ? "red_home_bkg" : "blue_home_bkg");
    m_box.show(editor.store());
    showHint();
    const bool isEmpty = editor.store().groups().empty();
    if (isEmpty == m_folded) return;
    scrollMap(!isEmpty);
    foldTray(isEmpty);
}

// Tells the player what to do next: inside the folded box, or above the open one.
void EditFrame::showHint() {
    const EditPlayer& editor = *GetEditPlayer();
    const bool isEmpty = editor.store().groups().empty();
    const uint32_t hint = editor.IsRemoving() ? TextTapForBox
                          : isEmpty           ? TextHowToPlan
                          : editor.chosen()   ? TextTapGrass
                                              : TextPickFromBox;
    show("CanvasSoldier.LableTip", isEmpty);
    show("Hint", !isEmpty && !chosen());  // a chosen building's buttons are shown at the same position
    for (const char* label : {"CanvasSoldier.LableTip", "Hint.Label"}) setText(label, hint);
}

// --- The chosen building

void EditFrame::RefreshTipBtn(bool animated) {
    showHint();
    const Building* building = chosen();
    auto* title = layout()->GetRoot()->Find<D_Label>("ButtomCanvas.ButtomTitleLabel");
    const std::vector<D_Control*> leaving = std::exchange(m_tips, {});
    const auto hide = [this] {
        if (m_tips.empty()) layout()->GetRoot()->Find("ButtomCanvas")->setVisible(false);
    };
    title->setVisible(building);
    if (!building) {
        if (animated && !leaving.empty()) return ButtonRow::drop(leaving, engine::bind(this, hide));
        return hide();
    }
    for (const Tip& tip : tips)
        layout()->GetRoot()->Find(std::string("ButtomCanvas.") + tip.control)->setVisible(false);
    const std::string name = GetTextInfo(uint32_t(building->GetBuildInfo()->NameId));
    const bool wild = building->isA(HouseType::Wild);
    title->SetText(building->IsIdle() && !wild
                       ? formatText(GetTextInfo(Texts::NameAndLevel), name, int(building->GetLvl()))
                       : name);
    layout()->GetRoot()->Find("ButtomCanvas")->setVisible(true);
    if (building->IsIdle()) m_tips = tipButtonsFor(*building);
    // An obstacle that is being removed has no buttons, only its name.
    show("ButtomCanvas.Ground", !m_tips.empty());
    show("ButtomCanvas.TitleGround", m_tips.empty());
    const float width = ButtonRow::panelWidth(*get("ButtomCanvas.ClearBtn"), 0, title);
    auto* ground = get("ButtomCanvas.TitleGround");
    ground->setContentSize({width, ground->getContentSize().height});
    ground->setPositionX((float(get("ButtomCanvas")->Width()) - width) / 2);
    ButtonRow::show(m_tips, animated);
}

std::vector<D_Control*> EditFrame::tipButtonsFor(const Building& building) {
    auto* bar = layout()->GetRoot()->Find<D_Canvas>("ButtomCanvas");
    if (building.isA(HouseType::Wild)) {
        const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl());
        auto* number = bar->Find<D_Label>("DeleteBtn.NumLabel");
        number->SetText(amountText(price.amount));
        number->SetColor(price.remainder < 0 ? Red : White);
        bar->Find<D_Image>("DeleteBtn.Img")->SetImage(coinsOrDew(price.kind));
        return {bar->Find("DeleteBtn")};
    }
    std::vector<D_Control*> buttons{bar->Find("ClearBtn")};
    if (building.isA(HouseKind::HedgeWall))
        buttons.push_back(bar->Find(GetEditPlayer()->IsPickedRow() ? "RotateRowBtn" : "SelectRowBtn"));
    return buttons;
}

void EditFrame::_tipClick(D_Control* button) {
    Building* building = chosen();
    if (!building || !scene()) return;
    switch (E_EditBtnFuncType(button->getTag())) {
        case EditPutBack: return GetEditPlayer()->RemoveBuilding(building);
        case EditSelectRow: return scene()->SelectAllWall();
        case EditRotateRow:
            if (scene()->RotateSelected()) GetEditPlayer()->SetBuildingModifyFlag(true);
            return;
        case EditDelete: break;
    }
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building->GetBaseID(), building->GetLvl());
    const T_BuildLvlInfo* level = building->GetBuildLvlInfo();
    if (price.amount > 0)
        PayAlertFrame::Instance()->DoPay(E_PayInfoType(price.kind), price.amount, PayRemove,
                                         {building->GetID(), level ? int(level->Upgrade_Time) : 0});
}

// --- The other buttons

void EditFrame::_clearClick(D_Control*) {
    if (!GetEditPlayer()->IsModified()) return GetEditPlayer()->RemoveAllBuilding();
    AlertFrame::Instance()->Show(AlertStoreAllHouses);
}

void EditFrame::_removeClick(D_Control*) { GetEditPlayer()->SetRemoving(!GetEditPlayer()->IsRemoving()); }

void EditFrame::switchTo(int slot) {
    EditPlayer* editor = GetEditPlayer();
    if (editor->IsWaiting() || slot == editor->GetHomeLayoutIndex()) return;
    if (editor->IsModified()) editor->SaveCurHomeLayout();
    editor->SwitchToHomeLayout(slot);
}

void EditFrame::_cloudClick(D_Control*) { CloudDataFrame::Instance()->Show(); }

void EditFrame::_exitClick(D_Control*) { GetEditPlayer()->ExitEditMode(); }
