#include "Classes/UI/Town/BuildEvolutionFrame.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
constexpr int VisibleItems = 3;
enum : uint32_t { TextTip = 1301, TextTitle = 1302 };
}  // namespace

void BuildEvolutionFrame::_initUI() {
    FormBase::_initUI();
    find(m_items, "CanvasMain.ItemsListBox");
    find(m_values, "CanvasInfo.InfoListBox");
    onClick("BackImg", &BuildEvolutionFrame::_backClick);
}

void BuildEvolutionFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.CanvasTip.LabelTip", TextTip);
}

void BuildEvolutionFrame::Show(Building* building) {
    m_building = building->GetID();
    FormBase::Show();
    showInfo(false);
}

void BuildEvolutionFrame::showInfo(bool shown) {
    show("CanvasInfo", shown);
    show("BackImg", shown);
    show("CanvasMain", !shown);
}

void BuildEvolutionFrame::_initData() {
    FormBase::_initData();
    m_items->RemoveAll();
    m_levels.clear();
    const Building* building = GetMainPlayer()->GetBuilding(m_building);
    if (!building || !building->GetBuildLvlInfo()) return;
    for (const BuildingDepend& target : building->GetBuildLvlInfo()->Evolution)
        m_levels[target.First] = target.Second;
    // Except for the Slinger Tower, towers can become each other. Their list also has the present kind, which
    // can't be chosen.
    if (!building->isA(HouseKind::SlingerTower)) m_levels[building->GetBaseID()] = building->GetLvl();
    for (auto [kind, level] : m_levels) _appendItem(kind, level, kind != building->GetBaseID());
    // Empty items fill the list, which would otherwise centre the others.
    while (m_items->Count() < VisibleItems) m_items->Append()->Find("CanvasItem")->setVisible(false);
}

void BuildEvolutionFrame::_appendItem(int kind, int level, bool enabled) {
    auto* item = m_items->Append()->Find<D_Canvas>("CanvasItem");
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(kind));
    const T_BuildLvlInfo* step = buildingTables().GetBuildLvlInfo(uint16_t(kind), uint8_t(level));
    item->setVisible(row && step);
    if (!row || !step) return;
    item->Find<D_Label>("NameLabel")->SetTextId(uint32_t(row->NameId));
    item->Find<D_Label>("LvlLabel")->SetText(levelTextApart(level));
    constexpr float scale = 0.6f;
    showBuildingPicture(item->Find("BuildingImg"), kind, level, scale);
    D_Control* info = item->Find("ImgInfo");
    info->setTag(kind);
    onClick(info, &BuildEvolutionFrame::_infoClick);
    item->setTag(kind);
    onClick(item, &BuildEvolutionFrame::_evolveClick);
    item->SetTouchEnable(enabled);
    auto* price = item->Find<D_Label>("ProduceCanvs.NumLabel");
    const bool enough = GetMainPlayer()->GetMoney() >= int64_t(step->Upgrade_Gold);
    price->SetText(amountText(step->Upgrade_Gold));
    price->SetColor(enoughColor(enough));
    item->Find("ProduceCanvs")->setVisible(enabled);
    item->Find("ImageUp")->setVisible(enabled);
    item->Find<D_Image>("ImageBkg")->SetGray(!enabled);
}

void BuildEvolutionFrame::_infoClick(D_Control* button) {
    const int kind = button->getTag(), level = m_levels[kind];
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(kind));
    const T_BuildLvlInfo* step = buildingTables().GetBuildLvlInfo(uint16_t(kind), uint8_t(level));
    showInfo(true);
    m_values->RemoveAll();
    if (!row || !step) return;
    constexpr float scale = 0.8f;
    showBuildingPicture(get("CanvasInfo.BuildingImg"), kind, level, scale);
    setText("CanvasInfo.LabelName", uint32_t(row->NameId));
    setText("CanvasInfo.LabelLvl", levelTextApart(level));
    setText("CanvasInfo.ContentLabel", uint32_t(row->TextId));
    if (step->Defense_Hp > 0) addValueRow(m_values, Texts::HitPoints, std::to_string(step->Defense_Hp));
    if (step->Defense_Attack > 0) addValueRow(m_values, Texts::Damage, std::to_string(step->Defense_Attack));
    addValueRow(m_values, Texts::Range, std::to_string(step->Defense_Range));
}

void BuildEvolutionFrame::_evolveClick(D_Control* item) {
    const int kind = item->getTag();
    const T_BuildLvlInfo* step = buildingTables().GetBuildLvlInfo(uint16_t(kind), uint8_t(m_levels[kind]));
    if (!step) return;
    const int price = int(step->Upgrade_Gold);
    const std::vector<int64_t> arguments{m_building, kind, price};
    Close(true);
    // `DoPay` offers sparks for missing coins. It is also called if the player has exactly the price. It has
    // to stay so, as all devices do the same.
    if (GetMainPlayer()->GetMoney() > price)
        AlertFrame::Instance()->Show(AlertChangeTower, arguments, this);
    else
        PayAlertFrame::Instance()->DoPay(PayMoney, price, PayEvolve, arguments, this);
}

void BuildEvolutionFrame::ShowFor(const ScreenTarget& target) {
    if (Building* building = GetMainPlayer()->GetBuilding(target.building)) Show(building);
}
