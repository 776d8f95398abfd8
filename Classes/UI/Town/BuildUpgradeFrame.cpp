#include "Classes/UI/Town/BuildUpgradeFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int OrderedSound = 159;

enum : uint32_t {
    TextNone = 24,
    TextLevel = 61,
    TextNextLevel = 64,
    TextHitPoints = 1001,
    TextProduces = 1002,
    TextHolds = 1003,
    TextTime = 1004,
    TextAttack = 1007,
    TextReach = 1008,
    TextRoom = 1106,
    TextNeeds = 1608,
    TextRange = 20020,
    TextHeroBonus = 34123,
    TextFaster = 34211,
};

std::string difference(int next, int now, const char* format = "+%d") {
    return next == now ? "" : formatText(format, next - now);
}

std::string nameOf(int baseId) {
    const T_BuildInfo* row = StaticDB::Instance()->GetBuildInfo(uint16_t(baseId));
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}

}  // namespace

void BuildUpgradeFrame::_initUI() {
    FormBase::_initUI();
    find(m_values, "CanvasMain.InfoListBox");
    find(m_soldiers, "ButtomCanvas.ListBoxSoldier");
    find(m_allowed, "ButtomCanvas.ListBoxBuilding");
    onClick("CanvasMain.CanvasUpgrade.UpgradeBtn", &BuildUpgradeFrame::_upgradeClick, Silent);
}

Building* BuildUpgradeFrame::building() const { return GetMainPlayer()->GetBuilding(m_building); }

void BuildUpgradeFrame::Show(Building* building, bool upgrade) {
    m_building = building->GetID();
    m_upgrade =
        upgrade && building->GetBuildInfo() && building->GetLvl() < building->GetBuildInfo()->Levels.size();
    FormBase::Show();
}

void BuildUpgradeFrame::Reflash(int32_t building) {
    if (!IsShow() || building != m_building) return;
    const Building* shown = this->building();
    m_upgrade =
        m_upgrade && shown && shown->GetBuildInfo() && shown->GetLvl() < shown->GetBuildInfo()->Levels.size();
    _initData();
}

void BuildUpgradeFrame::_initData() {
    FormBase::_initData();
    for (D_ListBox* list : {m_values, m_soldiers, m_allowed}) list->RemoveAll();
    m_soldiers->setVisible(false);
    m_allowed->setVisible(false);
    const Building* shown = building();
    if (!shown || !shown->GetBuildInfo()) return;
    const T_BuildInfo& kind = *shown->GetBuildInfo();
    const int level = std::max<int>(shown->GetLvl(), 1);
    const T_BuildLvlInfo* now = StaticDB::Instance()->GetBuildLvlInfo(kind.Id, uint8_t(level));
    const T_BuildLvlInfo* next =
        m_upgrade ? StaticDB::Instance()->GetBuildLvlInfo(kind.Id, uint8_t(level + 1)) : nullptr;
    const std::string name = GetTextInfo(uint32_t(kind.NameId));
    SetTitle(next                     ? formatText(GetTextInfo(TextNextLevel), name, level, level + 1)
             : kind.Levels.size() > 1 ? formatText(GetTextInfo(TextLevel), name, shown->GetLvl())
                                      : name);
    showBuildingPicture(optional("CanvasMain.BuildingImg"), kind.Id, shown->GetNodeLvl() + (next ? 1 : 0),
                        0.8f);

    auto* content = optional<D_Label>("CanvasMain.ContentLabel");
    content->setVisible(!next);
    content->SetText(GetTextInfo(uint32_t(kind.TextId)));
    show("CanvasMain.CanvasUpgrade", next);
    if (now) showValues(*shown, *now, next);
    if (next) showPrice(*shown, *next);
    Update(0);
}

void BuildUpgradeFrame::showValues(const Building& building, const T_BuildLvlInfo& now,
                                   const T_BuildLvlInfo* next) {
    struct Value {
        int32_t T_BuildLvlInfo::*field;
        uint32_t caption;
    };
    constexpr Value values[] = {{&T_BuildLvlInfo::Resource_Productivity, TextProduces},
                                {&T_BuildLvlInfo::Defense_Hp, TextHitPoints},
                                {&T_BuildLvlInfo::Defense_Attack, TextAttack}};
    if (now.Resources_Stored > 0)
        addValueRow(m_values, TextHolds,
                    next ? std::to_string(now.Resources_Stored)
                         : formatText("%d/%d", std::max(int(building.GetStored()), 0), now.Resources_Stored),
                    next ? difference(next->Resources_Stored, now.Resources_Stored) : "");
    for (const Value& value : values)
        if (now.*value.field > 0)
            addValueRow(m_values, value.caption, std::to_string(now.*value.field),
                        next ? difference(next->*value.field, now.*value.field) : "");
    if (building.is(0, 3)) {
        showSoldiers(building);
        if (now.Shorten_Time)
            addValueRow(m_values, TextFaster, formatText("%d%%", now.Shorten_Time),
                        next ? difference(next->Shorten_Time, now.Shorten_Time, "+%d%%") : "");
    }
    const bool tower = building.GetBuildInfo()->Type == 1 && !building.is(1, 4);
    if ((tower || building.is(0, 10) || building.is(0, 3)) && now.Defense_Range > 0)
        addValueRow(m_values, tower ? TextRange : TextReach, std::to_string(now.Defense_Range),
                    next ? difference(next->Defense_Range, now.Defense_Range) : "");
    if (building.is(0, 10))
        addValueRow(m_values, TextHeroBonus, formatText("+%d%%", now.HeroAddin),
                    next ? difference(next->HeroAddin, now.HeroAddin, "+%d%%") : "");
    if (building.is(0, 1)) showAllowed(now, next);
    if (!next) return;
    addValueRow(m_values, TextTime,
                next->Upgrade_Time ? timeLeft(float(next->Upgrade_Time)) : GetTextInfo(TextNone));
}

void BuildUpgradeFrame::showSoldiers(const Building& building) {
    m_soldiers->setVisible(true);
    int space = 0;
    const auto& trained = GetMainPlayer()->GetTrainedSoldiers();
    if (auto here = trained.find(building.GetID()); here != trained.end())
        for (auto [soldier, count] : here->second) {
            const T_SoldierInfo* row = StaticDB::Instance()->GetSoldierInfo(soldier);
            if (!row || count <= 0) continue;
            space += count * row->Space;
            D_Canvas* item = m_soldiers->Append();
            item->Find<D_Image>("ItemCanvas.ImgSoldier")->SetImage(row->Icon);
            item->Find<D_Label>("ItemCanvas.LabelNum")->SetText(formatText("%dx", count));
        }
    if (const T_BuildLvlInfo* level = building.GetBuildLvlInfo(); level && level->Soldiers_Total_Number > 0)
        addValueRow(m_values, TextRoom, formatText("%d/%d", space, level->Soldiers_Total_Number));
}

// What the city centre lets the player build: all of it, or what the next level adds.
void BuildUpgradeFrame::showAllowed(const T_BuildLvlInfo& now, const T_BuildLvlInfo* next) {
    m_allowed->setVisible(true);
    for (auto [kind, count] : next ? next->BuildingNum : now.BuildingNum) {
        auto before = now.BuildingNum.find(kind);
        const int more = count - (next && before != now.BuildingNum.end() ? before->second : 0);
        if (more <= 0) continue;
        D_Canvas* item = m_allowed->Append();
        item->Find<D_Label>("CanvasItem.LabelNum")->SetText(formatText("%dx", more));
        showBuildingPicture(item->Find("CanvasItem.CanvasImage"), kind, 1, 0.3f);
    }
}

void BuildUpgradeFrame::showPrice(const Building& building, const T_BuildLvlInfo& next) {
    const BuildingDepend* missing = GetMainPlayer()->CheckBuildingDepend(next);
    const std::string path = "CanvasMain.CanvasUpgrade.";
    show(path + "UpgradeBtn", !missing);
    auto* tip = optional<D_Label>(path + "UpgradeLabelTip");
    tip->setVisible(missing);
    if (missing)
        return tip->SetText(formatText(GetTextInfo(TextNeeds), missing->Second, nameOf(missing->First)));
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), next.Lvl);
    auto* number = optional<D_Label>(path + "UpgradeBtn.NumLabel");
    number->SetText(std::to_string(price.amount));
    number->SetColor(price.remainder < 0 ? Color3{255, 0, 0} : Color3{255, 255, 255});
    setPicture(path + "UpgradeBtn.ProduceImage",
               price.kind == PayMoney ? "ui/res/PlayerRes/coins.png" : "ui/res/PlayerRes/dew.png");
}

void BuildUpgradeFrame::Update(float) {
    const Building* shown = IsShow() ? building() : nullptr;
    auto* countdown = optional<D_Label>("CanvasMain.TimeLabel");
    if (!shown || !countdown) return;
    countdown->setVisible(shown->GetWorkTime() > 0);
    if (shown->GetWorkTime() > 0) countdown->SetText(timeLeft(shown->GetWorkTime()));
}

void BuildUpgradeFrame::_upgradeClick(D_Control*) {
    const Building* shown = building();
    const T_BuildLvlInfo* next =
        shown ? StaticDB::Instance()->GetBuildLvlInfo(shown->GetBaseID(), uint8_t(shown->GetLvl() + 1))
              : nullptr;
    if (!next) return;
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(shown->GetBaseID(), next->Lvl);
    AudioManager::Instance()->PlayEffect(OrderedSound);
    Close(true);
    if (price.amount > 0)
        PayAlertFrame::Instance()->DoPay(E_PayInfoType(price.kind), price.amount, PayUpgrade,
                                         {m_building, int(next->Upgrade_Time)});
}

void BuildUpgradeFrame::ShowFor(const ScreenTarget& target) {
    if (Building* building = GetMainPlayer()->GetBuilding(target.building)) Show(building, target.tab == 1);
}
