// Part of `BuildUpgradeFrame`: a building's values, its next level, and the price.
#include <algorithm>
#include <array>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextNextLevel = 64,
    TextAllowed = 37200,
    TextNewThen = 37203,
    TextAtOnce = 994328,
    TextReach = 1008,
    TextRoom = 1106,
    TextNeeds = 1608,
    TextBuildersBusy = 34451,
    TextHeroBonus = 34123,
    TextFaster = 34211,
    TextPostSkill = 34606,
    TextPostReach = 34607,
    TextPostTimes = 34608,
    TextPedlar = 125001
};

// How much a value changes, such as "+250"; empty if it stays the same.
std::string difference(int next, int now) {
    if (next == now) return "";
    return (next > now ? "+" : "") + amountText(next - now);
}
std::string percentMore(int next, int now) { return next == now ? "" : formatText("+%d%%", next - now); }

// False in a town that the player arranges for another mode.
bool isHome() { return &HeroPosts::now().owner() == GetMainPlayer(); }

// Which building has to be upgraded first, and to which level.
std::string textOf(const BuildingDepend& missing) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(missing.First));
    return formatText(GetTextInfo(TextNeeds), missing.Second, row ? GetTextInfo(uint32_t(row->NameId)) : "");
}

// `level`: the level that the window shows. `next`: whether the window also shows the next level.
std::string titleOf(const Building& building, int level, bool next) {
    const T_BuildInfo& kind = *building.GetBuildInfo();
    const std::string name = GetTextInfo(uint32_t(kind.NameId));
    if (next) return formatText(GetTextInfo(TextNextLevel), name, level, level + 1);
    if (kind.Levels.size() <= 1) return name;
    return formatText(GetTextInfo(Texts::NameAndLevel), name, building.GetLvl());
}

// One of the resources that the next level of a building for team defence costs.
struct GuardNeed {
    const char* canvas;
    int64_t held;
    int32_t price;
    bool isMet() const { return held >= price; }
};

const T_TeamDefendBuildingLvlUp* nextGuardLevel(const Building& kind) {
    return teamTables().GetTeamDefendBuildingLvlUp(kind.GetBaseID(), kind.GetLvl() + 1);
}

std::array<GuardNeed, 3> needsOf(const T_TeamDefendBuildingLvlUp& level) {
    const Player& player = *GetMainPlayer();
    return {{{.canvas = "MoneyCanvas", .held = player.GetMoney(), .price = level.coins},
             {.canvas = "CrystalCanvas", .held = player.GetCrystal(), .price = level.dew},
             {.canvas = "HonorCanvas", .held = int64_t(player.GetHonorPoint()), .price = level.ribbons}}};
}

}  // namespace

std::string BuildUpgradeFrame::heldOf(const Building& building, const T_BuildLvlInfo& now) {
    return amountText(std::max(int(building.GetStored()), 0)) + "/" + amountText(now.Resources_Stored);
}

void BuildUpgradeFrame::showBuilding() {
    for (D_ListBox* list : {m_values, m_soldiers, m_allowed}) list->RemoveAll();
    for (const char* part : {"ListBoxSoldier", "ListBoxBuilding", "LabelAllowed", "CanvasHeroBind",
                             "HeroTotemCanvs", "CanvasGoblin"})
        show(std::string("ButtomCanvas.") + part, false);
    const Building* shown = building();
    if (!shown || !shown->GetBuildInfo()) return;
    const T_BuildInfo& kind = *shown->GetBuildInfo();
    // A building that is still being built shows its first level.
    const int level = std::max<int>(shown->GetLvl(), 1);
    const T_BuildLvlInfo* now = buildingTables().GetBuildLvlInfo(kind.Id, uint8_t(level));
    const T_BuildLvlInfo* next =
        m_upgrade ? buildingTables().GetBuildLvlInfo(kind.Id, uint8_t(level + 1)) : nullptr;
    SetTitle(titleOf(*shown, level, next));
    constexpr float scale = 0.8f;
    showBuildingPicture(get("CanvasMain.BuildingImg"), kind.Id,
                        pictureLevel(next ? level + 1 : level, shown->GetSkinMarkID()), scale);

    auto* content = get<D_Label>("CanvasMain.ContentLabel");
    content->setVisible(!next);
    content->SetTextId(uint32_t(kind.TextId));
    if (now) showValues(*shown, *now, next);
    showHeroes(*shown);
    showGoblin(*shown);
    show("CanvasMain.TeamDefendCanvas", next && m_guardKind);
    show("CanvasMain.CanvasUpgrade", next && !m_guardKind);
    if (next && m_guardKind) showGuardPrice(*shown);
    if (next && !m_guardKind) showPrice(*shown, *next);
    const auto& below = get<D_Canvas>("ButtomCanvas")->controls();
    m_window.showBelow(std::ranges::any_of(below, [this](const auto& part) {
        return part->isVisible() && (part.get() != m_soldiers || m_soldiers->Count());
    }));
    Update(0);
}

BuildUpgradeFrame::Bonus BuildUpgradeFrame::bonusOf(const Building& building,
                                                    const T_BuildLvlInfo& now) const {
    Bonus bonus;
    if (!isHome()) return bonus;
    for (const BuildingBindHeroExpLevel& bound :
         GetMainPlayer()->GetBuildingBindHeroLevelInfo(building.GetID())) {
        if (!bound.row) continue;
        bonus.life += now.Defense_Hp * bound.row->Defense_Hp / 100;
        bonus.range += bound.row->Defense_Range;
        // Heroes who add salvos also make shots stronger, but the window doesn't count that.
        if (!bound.row->Fired_2Shots) bonus.attack += now.Defense_Attack * bound.row->Defense_Attack / 100;
    }
    const int paint = GetMainPlayer()->buildingSkins.GetPlayerBuildSkinAdd(building.GetBaseID(), SkinAddsHp);
    bonus.life += paint * (now.Defense_Hp + bonus.life) / 100;
    return bonus;
}

void BuildUpgradeFrame::showValues(const Building& building, const T_BuildLvlInfo& now,
                                   const T_BuildLvlInfo* next) {
    struct Value {
        uint32_t caption;
        int32_t T_BuildLvlInfo::*field;
        int Bonus::*bonus = nullptr;  // what heroes and skins add
    };
    constexpr Value values[] = {{Texts::AnHour, &T_BuildLvlInfo::Resource_Productivity},
                                {Texts::HitPoints, &T_BuildLvlInfo::Defense_Hp, &Bonus::life},
                                {Texts::Damage, &T_BuildLvlInfo::Defense_Attack, &Bonus::attack}};
    // What the next level adds to a value; empty if the window doesn't show the next level.
    const auto gain = [&](auto field) { return next ? difference(next->*field, now.*field) : ""; };
    const auto gainPercent = [&](auto field) { return next ? percentMore(next->*field, now.*field) : ""; };
    if (now.Resources_Stored > 0)
        addValueRow(m_values, Texts::Holds, next ? amountText(now.Resources_Stored) : heldOf(building, now),
                    gain(&T_BuildLvlInfo::Resources_Stored));
    const Bonus bonus = next ? Bonus{} : bonusOf(building, now);
    for (const Value& value : values) {
        if (now.*value.field <= 0) continue;
        const int added = value.bonus ? bonus.*value.bonus : 0;
        addValueRow(m_values, value.caption, amountText(now.*value.field),
                    next ? gain(value.field) : difference(added, 0));
    }
    if (building.isA(HouseKind::DrillYard)) {
        showSoldiers(building, now, next);
        if (now.Shorten_Time)
            addValueRow(m_values, TextFaster, formatText("%d%%", now.Shorten_Time),
                        gainPercent(&T_BuildLvlInfo::Shorten_Time));
    }
    const bool isTower = building.isA(HouseType::Defence) && !building.isA(HouseKind::HedgeWall);
    const bool sendsDefenders = building.isA(HouseKind::HeroPorch) || building.isA(HouseKind::DrillYard);
    if ((isTower || sendsDefenders) && now.Defense_Range > 0)
        addValueRow(m_values, isTower ? Texts::Range : TextReach, std::to_string(now.Defense_Range),
                    next ? gain(&T_BuildLvlInfo::Defense_Range) : difference(bonus.range, 0));
    if (building.isA(HouseKind::HeroPorch))
        addValueRow(m_values, TextHeroBonus, formatText("+%d%%", now.HeroAddin),
                    gainPercent(&T_BuildLvlInfo::HeroAddin));
    if (building.isA(HouseKind::CarvedPost)) {
        addValueRow(m_values, TextPostSkill, std::to_string(building.GetLvl()), next ? "+1" : "");
        addValueRow(m_values, TextPostReach, std::to_string(now.Defense_Range),
                    gain(&T_BuildLvlInfo::Defense_Range));
        addValueRow(m_values, TextPostTimes, std::to_string(now.Trigger_count),
                    gain(&T_BuildLvlInfo::Trigger_count));
    }
    if (building.isA(HouseKind::GreatLamp)) showAllowed(building.GetLvl() + 1, now, next);
    if (!next) return;
    // Not `factor`, whose rounding could add a second to the time.
    const int percentSaved = std::min(Player_Pet::Instance()->percent(PetsBuildTime), 100);
    const float time = float(next->Upgrade_Time) * float(100 - percentSaved) / 100;
    addValueRow(m_values, Texts::Takes, time >= 1 ? timeLeft(time) : GetTextInfo(TextAtOnce));
}

void BuildUpgradeFrame::showSoldiers(const Building& building, const T_BuildLvlInfo& now,
                                     const T_BuildLvlInfo* next) {
    m_soldiers->setVisible(true);
    int space = 0;
    const auto& trained = GetMainPlayer()->GetTrainedSoldiers();
    if (auto here = trained.find(building.GetID()); here != trained.end())
        for (auto [soldier, count] : here->second) {
            const T_SoldierInfo* row = soldierTables().GetSoldierInfo(soldier);
            if (!row || count <= 0) continue;
            space += count * row->Space;
            D_Canvas* item = m_soldiers->Append();
            item->Find<D_Image>("ItemCanvas.ImgSoldier")->SetImage(row->Icon);
            item->Find<D_Label>("ItemCanvas.LabelNum")->SetText(timesText(count));
            onTap(item->Find("ItemCanvas.ImgCancel"), this, [id = building.GetID(), soldier = soldier] {
                playerTraining->RequestDeleteSoldier(id, soldier);
            });
        }
    if (now.Soldiers_Total_Number > 0)
        addValueRow(m_values, TextRoom, formatText("%d/%d", space, now.Soldiers_Total_Number),
                    next ? difference(next->Soldiers_Total_Number, now.Soldiers_Total_Number) : "");
}

// Lists the buildings that the city centre allows: all of them, or those that its next level adds.
void BuildUpgradeFrame::showAllowed(int nextLevel, const T_BuildLvlInfo& now, const T_BuildLvlInfo* next) {
    m_allowed->setVisible(true);
    for (auto [kind, count] : next ? next->BuildingNum : now.BuildingNum) {
        auto before = now.BuildingNum.find(kind);
        const int listed = count - (next && before != now.BuildingNum.end() ? before->second : 0);
        if (listed <= 0) continue;
        D_Canvas* item = m_allowed->Append();
        item->Find<D_Label>("CanvasItem.LabelNum")->SetText(timesText(listed));
        constexpr int firstLevel = 1;
        constexpr float scale = 0.3f;
        showBuildingPicture(item->Find("CanvasItem.CanvasImage"), kind, firstLevel, scale);
    }
    show("ButtomCanvas.LabelAllowed", m_allowed->Count());
    setText("ButtomCanvas.LabelAllowed",
            next ? formatText(GetTextInfo(TextNewThen), nextLevel) : GetTextInfo(TextAllowed));
}

// Shows the levels that a tower has got from its crew, or the hero whom a Carved Post depicts.
void BuildUpgradeFrame::showHeroes(const Building& building) {
    const bool showsCrew = building.takesCrew() && isHome();
    show("ButtomCanvas.CanvasHeroBind", showsCrew);
    if (showsCrew) m_balls.show(*GetMainPlayer(), building);
    const Hero* model = building.isA(HouseKind::CarvedPost) ? GetMainPlayer()->heroOn(building) : nullptr;
    show("ButtomCanvas.HeroTotemCanvs", model);
    if (!model) return;
    auto* cell = get<D_Canvas>("ButtomCanvas.HeroTotemCanvs");
    showHeroHead(cell, *model, {.icon = "HeroImg"});
    cell->Show("ChoiceImg", false);
    cell->SetText("AddLabel", std::to_string(model->GetSkillLvlAll()));
}

// Shows what a pedlar (a `Goblin`) makes in his tent.
void BuildUpgradeFrame::showGoblin(const Building& building) {
    const Goblin* goblin = building.isA(HouseType::Tent)
                               ? Player_Npc::Instance()->GetGoblinFromBuilding(building.GetID())
                               : nullptr;
    const T_GoblinEvent* event = goblin ? goblin->GetEventInfo() : nullptr;
    show("ButtomCanvas.CanvasGoblin", event);
    if (!event) return;
    const T_GoblinEvent withBonus = Player_Npc::GetMyGoblinEventReceive(*event, Player_Npc::Once);
    auto* panel = get<D_Canvas>("ButtomCanvas.CanvasGoblin");
    panel->SetText("TitleLabel", TextPedlar);
    // `gain`: what the player gets. `base`: how much of it he would get without a bonus.
    const auto showGain = [&](const char* cell, const Goods& gain, int base) {
        panel->Show(cell, gain.amount > 0);
        panel->SetPicture(std::string(cell) + ".Icon", pictureOf(gain).icon);
        panel->SetText(std::string(cell) + ".NumLabel", std::to_string(base));
        panel->SetText(std::string(cell) + ".AddNumLabel", difference(gain.amount, base));
    };
    const bool paysItems = event->Type == CostItem;
    const Goods resource = rewardOf(CostKinds, {.type = event->Type, .amount = withBonus.BaseYield});
    showGain("ResCanvs", paysItems ? Goods{} : resource, event->BaseYield);
    constexpr const char* itemCells[] = {"ItemCanvs1", "ItemCanvs2"};
    for (size_t i = 0; i < std::size(itemCells); ++i) {
        if (!paysItems || i >= withBonus.Item.size() || i >= event->Item.size()) {
            showGain(itemCells[i], {}, 0);
            continue;
        }
        const ItemInfo& item = withBonus.Item[i];
        showGain(itemCells[i], {.type = RewardItem, .id = item.id, .amount = item.count},
                 event->Item[i].count);
    }
}

void BuildUpgradeFrame::showGuardPrice(const Building& kind) {
    const std::string path = "CanvasMain.TeamDefendCanvas.";
    const T_TeamDefendBuildingLvlUp* next = nextGuardLevel(kind);
    const bool isAtWork = !kind.IsIdle();
    show(path + "TeamDefendSpeedBtn", isAtWork);
    for (const char* part : {"TeamDefendUpgradeBtn", "MoneyCanvas", "CrystalCanvas", "HonorCanvas"})
        show(path + part, next && !isAtWork);
    if (isAtWork) {
        const int price = Player::BuildingTimeExchange(kind);
        return setText(path + "TeamDefendSpeedBtn.NumLabel",
                       price ? std::to_string(price) : GetTextInfo(Texts::Free));
    }
    if (!next) return;
    for (const GuardNeed& need : needsOf(*next)) {
        auto* label = get<D_Label>(path + need.canvas + ".Label");
        label->SetText(amountText(need.price));
        label->SetColor(need.isMet() ? White : Red);
    }
}

void BuildUpgradeFrame::teachGuard() {
    const Building* kind = building();
    const T_TeamDefendBuildingLvlUp* next = kind ? nextGuardLevel(*kind) : nullptr;
    if (!next) return;
    if (playerTeamDefend->GetUpgradeBuilding()) return say(TextBuildersBusy);
    if (!std::ranges::all_of(needsOf(*next), &GuardNeed::isMet)) return say(Texts::RedIsMissing);
    RequestTeamDefendBuildingLevelUp(uint8_t(m_kind));
}

void BuildUpgradeFrame::showPrice(const Building& building, const T_BuildLvlInfo& next) {
    const BuildingDepend* missing = GetMainPlayer()->CheckBuildingDepend(next);
    const std::string path = "CanvasMain.CanvasUpgrade.";
    show(path + "UpgradeBtn", !missing);
    auto* tip = get<D_Label>(path + "UpgradeLabelTip");
    tip->setVisible(missing);
    if (missing) return tip->SetText(textOf(*missing));
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), next.Lvl);
    auto* number = get<D_Label>(path + "UpgradeBtn.NumLabel");
    number->SetText(amountText(price.amount));
    number->SetColor(price.remainder < 0 ? Red : White);
    setPicture(path + "UpgradeBtn.ProduceImage", coinsOrDew(price.kind));
}

// Goes to the building that has to be upgraded first. If the player has none, opens the shop.
void BuildUpgradeFrame::goToMissing() {
    Player* player = GetMainPlayer();
    const T_BuildLvlInfo* next = nextLevel();
    const BuildingDepend* missing = next ? player->CheckBuildingDepend(*next) : nullptr;
    if (!missing) return;
    Close();
    if (Building* house = player->GetBuildingByBaseIdMaxLvl(uint16_t(missing->First)))
        player->MoveNodeByBuilding(house);
    else
        ShopFrame::Instance()->Show(ShopHouses);
}

void BuildUpgradeFrame::Update(float) {
    const Building* shown = IsShow() && m_tab == TabValues ? building() : nullptr;
    auto* countdown = optional<D_Label>("CanvasMain.TimeLabel");
    if (!shown || !countdown) return;
    countdown->setVisible(shown->GetWorkTime() > 0);
    if (shown->GetWorkTime() > 0) countdown->SetText(timeLeft(shown->GetWorkTime()));
}

const T_BuildLvlInfo* BuildUpgradeFrame::nextLevel() const {
    const Building* shown = building();
    return shown ? buildingTables().GetBuildLvlInfo(shown->GetBaseID(), uint8_t(shown->GetLvl() + 1))
                 : nullptr;
}

void BuildUpgradeFrame::_upgradeClick(D_Control*) {
    const T_BuildLvlInfo* next = nextLevel();
    if (!next) return;
    if (const BuildingDepend* missing = GetMainPlayer()->CheckBuildingDepend(*next))
        return say(textOf(*missing));
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building()->GetBaseID(), next->Lvl);
    AudioManager::Instance()->PlayEffect(OrderedSound);
    Close(true);
    if (price.amount > 0)
        PayAlertFrame::Instance()->DoPay(E_PayInfoType(price.kind), price.amount, PayUpgrade,
                                         {m_building, int(next->Upgrade_Time)}, this);
}

void BuildUpgradeFrame::ShowFor(const ScreenTarget& target) {
    if (Building* building = GetMainPlayer()->GetBuilding(target.building)) Show(building, Mode(target.tab));
}
