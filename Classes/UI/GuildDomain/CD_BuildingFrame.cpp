#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"

#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextNextLevel = 64,
    TextMembers = 36102,
    TextShelves = 992519,
    TextReach = 1008,
    TextNeeds = 1608,
    TextHeroBonus = 34123,
    TextOneAtATime = 115098
};

std::string nameOf(int32_t baseId) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(baseId));
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}
std::string whatIsMissing(const BuildingDepend& need) {
    return formatText(GetTextInfo(TextNeeds), need.Second, nameOf(need.First));
}

// While a building is built for the first time, the window already shows it with level 1.
int levelOf(const Building& building) { return std::max<int>(building.GetLvl(), 1); }

// Return the table's rows for the building's level and for the next one; null if the table lacks it.
const T_BuildLvlInfo* levelRowOf(const Building& building) {
    return buildingTables().GetBuildLvlInfo(building.GetBaseID(), uint8_t(levelOf(building)));
}
const T_BuildLvlInfo* nextLevelRowOf(const Building& building) {
    return buildingTables().GetBuildLvlInfo(building.GetBaseID(), uint8_t(levelOf(building) + 1));
}
PayInfo upgradePriceOf(const Building& building) {
    return GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), levelOf(building) + 1);
}

// Returns how many members a guild can have whose hall has this level.
int membersAt(int level) {
    const T_ConsortiaLevelInfo* row = guildTables().GetConsortiaLvlInfo(uint8_t(level));
    return row ? row->LeaguerNum : 0;
}

}  // namespace

void CD_BuildingFrame::_initUI() {
    FormBase::_initUI();
    m_window.attach(layout());
    onClick("CanvasMain.CanvasUpgrade.UpgradeBtn", [this] { _clickUpgradeEvt(); });
}

void CD_BuildingFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.CanvasUpgrade.UpgradeBtn.Label", Texts::Upgrade);
}

const Building* CD_BuildingFrame::building() const { return GetConsortiaPlayer()->GetBuilding(m_building); }

void CD_BuildingFrame::Show(const Building* building, Page page) {
    if (!building) return;
    m_building = building->GetID();
    m_showsNextLevel = page == WithNextLevel;
    openOrUpdate();
}

void CD_BuildingFrame::ShowFor(const ScreenTarget& target) {
    Show(GetConsortiaPlayer()->GetBuilding(target.building), target.tab ? WithNextLevel : ItsValues);
}

void CD_BuildingFrame::Reflash(int32_t building) {
    if (IsShow() && building == m_building) _initData();
}

void CD_BuildingFrame::_initData() {
    FormBase::_initData();
    const Building* shown = building();
    show("CanvasMain", shown && shown->GetBuildInfo());
    show("ButtomCanvas", false);
    if (!shown || !shown->GetBuildInfo()) return;
    const T_BuildInfo& row = *shown->GetBuildInfo();
    const int level = levelOf(*shown);
    const int highestLevel = int(row.Levels.size());
    if (level >= highestLevel) m_showsNextLevel = false;
    const std::string name = nameOf(row.Id);
    SetTitle(m_showsNextLevel   ? formatText(GetTextInfo(TextNextLevel), name, level, level + 1)
             : highestLevel > 1 ? formatText(GetTextInfo(Texts::NameAndLevel), name, level)
                                : name);
    constexpr float fullSize = 1;
    showBuildingPicture(get("CanvasMain.BuildingImg"), row.Id, m_showsNextLevel ? level + 1 : level,
                        fullSize);
    _updateDetailInfo(*shown);
    show("CanvasMain.ContentLabel", !m_showsNextLevel);
    setText("CanvasMain.ContentLabel", uint32_t(row.TextId));
    _updateUpgradeButton(*shown);
    _updateBottomBuildingList(*shown);
}

void CD_BuildingFrame::_updateDetailInfo(const Building& building) {
    auto* list = get<D_ListBox>("CanvasMain.InfoListBox");
    list->RemoveAll();
    const T_BuildLvlInfo* now = levelRowOf(building);
    const T_BuildLvlInfo* next = m_showsNextLevel ? nextLevelRowOf(building) : nullptr;
    if (!now) return;
    // Shows the value in a column of the table, unless it is 0, and what the next level adds to it.
    const auto add = [&](uint32_t caption, auto column, const char* format = "%d",
                         const char* gainFormat = "+%d") {
        const int value = now->*column;
        if (value > 0)
            addValueRow(list, caption, formatText(format, value),
                        next ? formatText(gainFormat, int(next->*column) - value) : "");
    };
    const int level = levelOf(building);  // a shop of this level has as many shelves
    if (building.isA(HouseKind::ClubHall)) {
        const int members = membersAt(level);
        addValueRow(list, TextMembers, std::to_string(members),
                    next ? formatText("+%d", membersAt(level + 1) - members) : "");
    }
    if (building.GetBaseID() == ClubHouses::ClubShop)
        addValueRow(list, TextShelves, std::to_string(level), next ? "+1" : "");
    add(Texts::HitPoints, &T_BuildLvlInfo::Defense_Hp);
    add(Texts::Damage, &T_BuildLvlInfo::Defense_Attack);
    const bool sendsFighters = raisesAlarm(kindOf(*building.GetBuildInfo()));
    const bool shoots = building.isA(HouseKind::SlingerTower) || building.takesCrew();
    if (sendsFighters || shoots)
        add(sendsFighters ? TextReach : Texts::Range, &T_BuildLvlInfo::Defense_Range);
    if (building.isA(HouseKind::HeroPorch)) add(TextHeroBonus, &T_BuildLvlInfo::HeroAddin, "+%d%%", "+%d%%");
}

void CD_BuildingFrame::_updateUpgradeButton(const Building& building) {
    show("CanvasMain.CanvasUpgrade", m_showsNextLevel);
    const T_BuildLvlInfo* next = m_showsNextLevel ? nextLevelRowOf(building) : nullptr;
    if (!next) return;
    const BuildingDepend* missing = GetConsortiaPlayer()->CheckBuildingDepend(*next);
    show("CanvasMain.CanvasUpgrade.UpgradeBtn", !missing);
    show("CanvasMain.CanvasUpgrade.UpgradeLabelTip", missing);
    if (missing) return setText("CanvasMain.CanvasUpgrade.UpgradeLabelTip", whatIsMissing(*missing));
    const PayInfo price = upgradePriceOf(building);
    auto* cost = get<D_Label>("CanvasMain.CanvasUpgrade.UpgradeBtn.NumLabel");
    cost->SetText(std::to_string(price.amount));
    cost->SetColor(price.remainder < 0 ? Red : White);
}

// For the hall, lists how many buildings of each kind its level allows; before an upgrade, how many more the
// next level allows.
void CD_BuildingFrame::_updateBottomBuildingList(const Building& building) {
    constexpr int pictureLevel = 1;
    constexpr float small = 0.4f;
    const T_BuildLvlInfo* now = levelRowOf(building);
    const T_BuildLvlInfo* shown = m_showsNextLevel ? nextLevelRowOf(building) : now;
    auto* list = get<D_ListBox>("ButtomCanvas.ListBoxBuilding");
    list->RemoveAll();
    m_window.showBelow(false);
    if (!building.isA(HouseKind::ClubHall) || !now || !shown) return;
    for (auto [kind, count] : shown->BuildingNum) {
        const auto allowedNow = now->BuildingNum.find(kind);
        const bool countsMore = m_showsNextLevel && allowedNow != now->BuildingNum.end();
        const int number = countsMore ? count - allowedNow->second : count;
        if (!number) continue;
        auto* item = list->Append(true)->Find<D_Canvas>("CanvasItem");
        item->SetText("LabelNum", timesText(number));
        showBuildingPicture(item->Find("CanvasImage"), kind, pictureLevel, small);
    }
    list->AdjustViewAtIndex(0);
    m_window.showBelow(list->Count());
}

void CD_BuildingFrame::_clickUpgradeEvt() {
    const Building* shown = building();
    const T_BuildLvlInfo* next = shown ? nextLevelRowOf(*shown) : nullptr;
    if (!next) return;
    if (const BuildingDepend* missing = GetConsortiaPlayer()->CheckBuildingDepend(*next))
        return say(whatIsMissing(*missing));
    if (next->Upgrade_Time && playerDomain->isBuilding()) return say(TextOneAtATime);
    const PayInfo price = upgradePriceOf(*shown);
    if (price.remainder < 0) return say(Texts::ClubTooPoor);
    if (price.amount > 0)
        PayAlertFrame::Instance()->DoPay(
            E_PayInfoType(price.kind), price.amount, PayGuildDomainBuild,
            {domainKind(shown->GetBaseID()), shown->GetID(), shown->GetX(), shown->GetY()}, this);
}
