#include "Classes/UI/Town/CityBar.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"
#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextDemolish = 15,
    TextTrain = 53,
    TextCook = 57,
    TextDrills = 58,
    TextEvolve = 1302,
    TextPurse = 1604,
    TextRestock = 34375,
    TextBestOfThree = 34477,
    TextBazaar = 34486,
    TextHurryUp = 34833,
    TextPets = 113004,
    TextLineUp = 34876,
    TextBag = 42387,
    TextRunes = 42388,
    TextAllYards = 60531,
    TextClubHill = 115001,
    TextClub = 115022,
    TextWhetstones = 117711,
    TextFolkPaths = 125501
};

constexpr int GlowEffect = 1;
constexpr Color3 CaptionColor{255, 244, 214};

struct Button {
    int kind;
    const char* control;
    uint32_t caption;
};
constexpr Button buttons[] = {
    {BtnInfo, "InfoBtn", Texts::About},
    {BtnUpgrade, "UpgradeBtn", Texts::Upgrade},
    {BtnSpeed, "SpeedBtn", Texts::Finish},
    {BtnSpeedItem, "SpeedNewBtn", TextHurryUp},
    {BtnDelete, "DelBtn", TextDemolish},
    {BtnCancel, "CancleBtn", Texts::Cancel},
    {BtnFunction, "FunctionBtn", Texts::Enter},
    {BtnEvolution, "EvolutionBtn", TextEvolve},
    {BtnSelectRow, "SelectRowBtn", Texts::WholeRow},
    {BtnRotateRow, "RotateRowBtn", Texts::Turn},
    {BtnCollect, "CollectBtn", Texts::Collect},
    {BtnHeroRevive, "HeroReviveBtn", Texts::Revive},
    {BtnHeroIn, "HeroInBtn", Texts::Crew},
    {BtnGuild, "ConsortiaBtn", TextClub},
    {BtnGuildDomain, "ConsortiaDomainBtn", TextClubHill},
    {BtnGuildActivity, "ConActivityBtn", Texts::ClubLife},
    {BtnHeroBook, "HeroBookBtn", Texts::Recruit},
    {BtnLeague, "LeagueBtn", Texts::League},
    {BtnItemShop, "ItemShopBtn", TextBazaar},
    {BtnHeroPosy, "HeroPosyBtn", Texts::Verses},
    {BtnMagicSupply, "MagicSupplyBtn", TextRestock},
    {BtnBest3, "Best3Btn", TextBestOfThree},
    {BtnHallow, "HallowBtn", Texts::Relics},
    {BtnHeroTotemIn, "HeroTotemInBtn", Texts::PostHero},
    {BtnGuildPetHelp, "ConsortiaPetHelpBtn", Texts::EggHelp},
    {BtnPetOpenEgg, "PetOpenEggBtn", Texts::Hatch},
    {BtnPetNewEgg, "PetNewEggBtn", Texts::NewEggs},
    {BtnChampionship, "HeroChampionshipBtn", Texts::Champions},
    {BtnMoney, "MoneyBtn", TextPurse},
    {BtnAchievements, "AchieveBtn", Texts::Deeds},
    {BtnSoulArmsDevour, "SADevourBtn", TextWhetstones},
    {BtnSoulArmsHall, "SAHallBtn", Texts::Heirlooms},
    {BtnHeroHotKey, "HeroHotKeyBtn", TextLineUp},
    {BtnRunes, "RunesBtn", TextRunes},
    {BtnHeroCamp, "HeroCampBtn", Texts::Guardians},
    {BtnCampMap, "CampMapBtn", Texts::FateMap},
    {BtnCampDungeon, "CampDungeonBtn", TextFolkPaths},
    {BtnBarracksAll, "BarracksAllBtn", TextAllYards},
};
static_assert(std::size(buttons) == BtnBarracksAll - 1, "each `E_BtnFuncType` has a row; 26 is unused");

// The buttons for the functions of a building. Icon and caption are those of `BtnFunction`, the main
// function.
struct Function {
    HouseKind house;
    std::vector<int> buttons;
    const char* icon = nullptr;
    uint32_t caption = 0;
};
const Function functions[] = {
    {HouseKind::GreatLamp, {BtnMoney, BtnAchievements}},
    {HouseKind::CallingBell, {BtnFunction, BtnHeroBook, BtnHeroPosy}, "ui/res/main/arena.png", Texts::Heroes},
    {HouseKind::DrillYard, {BtnFunction, BtnBarracksAll}, "ui/res/main/sword.png", TextTrain},
    {HouseKind::PennyMill, {BtnCollect}},
    {HouseKind::DewPress, {BtnCollect}},
    {HouseKind::ContestGreen,
     {BtnFunction, BtnLeague, BtnBest3, BtnChampionship},
     "ui/res/main/arena.png",
     Texts::Races},
    {HouseKind::SpellKitchen, {BtnFunction, BtnMagicSupply}, "ui/res/main/potion.png", TextCook},
    {HouseKind::HeroPorch, {BtnFunction, BtnHeroHotKey}, "ui/res/main/arena.png", Texts::PostHero},
    {HouseKind::DrillSchool, {BtnFunction}, "ui/res/main/soldier_up.png", TextDrills},
    {HouseKind::ClubHouse, {BtnGuild}},
    {HouseKind::LuggageRoom, {BtnFunction, BtnRunes, BtnItemShop}, "ui/res/main/bag.png", TextBag},
    {HouseKind::EggLoft, {BtnFunction, BtnPetOpenEgg, BtnPetNewEgg}, "ui/res/main/pet.png", TextPets},
    {HouseKind::Smithy, {BtnSoulArmsDevour, BtnSoulArmsHall}},
    {HouseKind::FolkMoot, {BtnCampMap, BtnCampDungeon, BtnHeroCamp}},
};
const Function* functionOf(HouseKind house) {
    for (const Function& function : functions)
        if (function.house == house) return &function;
    return nullptr;
}

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

Building* chosen() { return GetMainPlayer()->pickedBuilding(); }

bool hasAwakenedHero() {
    return std::ranges::any_of(GetMainPlayer()->GetHeroList(), [](const auto& entry) {
        const T_HeroInfo* kind = entry.second->GetHeroInfo();
        return kind && kind->Awake;
    });
}

std::string nameOf(const Building& building) {
    return GetTextInfo(uint32_t(building.GetBuildInfo()->NameId));
}

// Set the text, colour and picture of a button's parts. Parts that the layout doesn't have are ignored.
void setLabel(D_Control* button, const char* path, const std::string& text, Color3 color = White) {
    auto* label = dynamic_cast<D_Canvas*>(button)->Find<D_Label>(path);
    label->setVisible(!text.empty());
    label->SetText(text);
    label->SetColor(color);
}
void setPicture(D_Control* button, const char* path, const std::string& file) {
    dynamic_cast<D_Canvas*>(button)->Find<D_Image>(path)->SetImage(file);
}

}  // namespace

void CityBar::init() {
    D_Canvas* root = m_frame.layout()->GetRoot();
    m_canvas = root->Find<D_Canvas>("ButtomCanvas");
    for (const Button& button : buttons) {
        D_Control* control = m_canvas->Find<D_Canvas>(button.control);
        control->setTag(button.kind);
        control->setVisible(false);
        m_buttons[button.kind] = control;
        m_frame.bindBarButton(control);
    }
    m_canvas->setVisible(false);
    SetBtnFuncEffect(BtnSpeed, true);
    SetBtnFuncEffect(BtnSpeedItem, true);
}

void CityBar::setText() {
    for (const Button& button : buttons)
        setLabel(m_buttons[button.kind], "NameLabel", GetTextInfo(button.caption), CaptionColor);
    setLabel(m_buttons[BtnHeroRevive], "ProduceCanvas.NumLabel",
             std::to_string(StaticDB::Instance()->GetHeroRevivCash()));
}

bool CityBar::isShown() const { return m_canvas && m_canvas->isVisible(); }

void CityBar::SetBtnFuncEffect(int kind, bool on) {
    if (on)
        m_glowing.insert(kind);
    else if (m_glowing.erase(kind))
        glow();
}

void CityBar::glow() {
    m_glow.stop();
    for (int kind : m_glowing)
        if (std::count(m_shown.begin(), m_shown.end(), kind)) m_glow.add(GlowEffect, m_buttons[kind]);
}

// --- Which buttons a building gets

void CityBar::show(Building* building, bool animated) {
    if (!m_canvas || !building->GetBuildInfo()) return;
    clear();
    m_shown = choose(*building);
    layOut(animated);
    if (!animated || m_shown.empty()) return;
    if (building->GetNode()) m_aside.uncover(home()->map(), *building->GetNode(), *m_canvas->Find("Ground"));
}

bool CityBar::wholeRow() const { return GetMainPlayer()->IsPickedRow(); }

std::vector<int> CityBar::choose(Building& building) {
    const T_BuildInfo& row = *building.GetBuildInfo();
    std::vector<int> kinds;
    std::string title = nameOf(building);
    const bool ofTown = building.isA(HouseType::Town) || building.isA(HouseType::Defence);
    if (!wholeRow() && (ofTown || building.isA(HouseType::Trap))) kinds.push_back(BtnInfo);
    if (building.isA(HouseKind::HedgeWall)) kinds.push_back(wholeRow() ? BtnRotateRow : BtnSelectRow);
    if (ofTown || building.isA(HouseKind::CarvedPost)) {
        if (row.Levels.size() > 1 && building.GetLvl() > 0)  // not while it is first being built
            title = formatText(GetTextInfo(Texts::NameAndLevel), title, building.GetLvl());
        addWorkButtons(building, kinds);
        addFunctionButtons(building, kinds);
    } else if (building.isA(HouseType::Tent)) {
        addTentButtons(building, kinds);
        if (kinds.empty()) title.clear();
    } else if (building.IsIdle()) {
        addDeleteButton(building, kinds);
    }
    if (auto* label = m_frame.layout()->GetRoot()->Find<D_Label>("ButtomTitleLabel")) {
        label->setVisible(!title.empty());
        label->SetText(title);
    }
    return kinds;
}

// Adds no button if the pedlar has already left.
void CityBar::addTentButtons(const Building& tent, std::vector<int>& kinds) {
    const Goblin* goblin = Player_Npc::Instance()->GetGoblinFromBuilding(tent.GetID());
    if (!goblin) return;
    kinds.push_back(BtnInfo);
    if (tent.IsIdle() && tent.GetWorkTime() == 0) {
        setPicture(m_buttons[BtnCollect], "BtnImage", Player_Npc::GetGoblinRewardRes(goblin->GetBaseID()));
        kinds.push_back(BtnCollect);
    }
    if (!tent.IsIdle() && tent.GetWorkTime() > 0) {
        fillPrice(BtnSpeed, Player::BuildingTimeExchange(tent));
        kinds.push_back(BtnSpeed);
    }
}

void CityBar::addDeleteButton(const Building& building, std::vector<int>& kinds) {
    const bool wild = building.isA(HouseType::Wild);
    if (!wild && !building.isA(HouseType::Ornament) && !building.isA(HouseType::Trap)) return;
    D_Control* button = m_buttons[BtnDelete];
    if (wild) {
        const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl());
        setLabel(button, "NumLabel", amountText(price.amount), enoughColor(price.remainder >= 0));
        setLabel(button, "NameLabel", GetTextInfo(Texts::Clear), CaptionColor);
        setPicture(button, "BtnImage", coinsOrDew(price.kind));
    } else {
        setLabel(button, "NumLabel", "");
        setLabel(button, "NameLabel", GetTextInfo(TextDemolish), CaptionColor);
        setPicture(button, "BtnImage", "ui/res/main/blast.png");
    }
    kinds.push_back(BtnDelete);
}

CityBar::Upgrade CityBar::upgradeOf(const Building& building) const {
    const Player* player = GetMainPlayer();
    if (!player->CheckUpgradeBuilding(building)) return {};
    const PayInfo price = player->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl() + 1);
    return {.kind = price.kind,
            .amount = price.amount,
            .remainder = price.remainder,
            .buildings = {building.GetID()}};
}

CityBar::Upgrade CityBar::rowUpgrade() const {
    Upgrade row;
    Player* player = GetMainPlayer();
    for (const Building* wall : home()->GetWallArray()) {
        const Upgrade one = upgradeOf(*wall);
        if (one.buildings.empty()) continue;
        row.kind = one.kind;
        row.amount += one.amount;
        row.buildings.push_back(wall->GetID());
    }
    row.remainder = (row.kind == PayMoney ? player->GetMoney() : player->GetCrystal()) - row.amount;
    return row;
}

void CityBar::fillPrice(int kind, int credits) {
    setLabel(m_buttons[kind], "NumLabel", credits == 0 ? GetTextInfo(Texts::Free) : std::to_string(credits));
}

void CityBar::addWorkButtons(Building& building, std::vector<int>& kinds) {
    if (building.IsIdle()) {
        const Upgrade upgrade = wholeRow() ? rowUpgrade() : upgradeOf(building);
        if (!upgrade.buildings.empty()) {
            D_Control* button = m_buttons[BtnUpgrade];
            setLabel(button, "UpgradeCanvas.NumLabel", amountText(upgrade.amount),
                     enoughColor(upgrade.remainder >= 0));
            setPicture(button, "UpgradeCanvas.ProduceImage", coinsOrDew(upgrade.kind));
            kinds.push_back(BtnUpgrade);
        }
        if (GetMainPlayer()->CheckChangeBuilding(building)) kinds.push_back(BtnEvolution);
    } else if (building.GetWorkTime() > 0) {
        kinds.push_back(BtnCancel);
        const int credits = Player::BuildingTimeExchange(building);
        const bool byItem = credits > 0 && BuildUpgradeAddTimeFrame::GetSpeedItemNum() > 0;
        if (!byItem) fillPrice(BtnSpeed, credits);
        kinds.push_back(byItem ? BtnSpeedItem : BtnSpeed);
    }
}

void CityBar::addFunctionButtons(const Building& building, std::vector<int>& kinds) {
    const bool usable = building.GetWorkTime() >= 0 && building.GetLvl() != 0;
    if (usable) addUsableFunctions(building, kinds);
    // A dead hero can always be revived.
    const Hero* posted = building.isA(HouseKind::HeroPorch) ? GetMainPlayer()->heroOn(building) : nullptr;
    if (posted && posted->reviveTime > 0) kinds.push_back(BtnHeroRevive);
}

void CityBar::addUsableFunctions(const Building& building, std::vector<int>& kinds) {
    if (building.takesCrew()) kinds.push_back(BtnHeroIn);
    if (building.isA(HouseKind::CarvedPost)) kinds.push_back(BtnHeroTotemIn);
    const HouseKind house = kindOf(*building.GetBuildInfo());
    const Function* function = functionOf(house);
    if (!function) return;
    if (function->icon) fillFunction(function->icon, function->caption);
    kinds.insert(kinds.end(), function->buttons.begin(), function->buttons.end());
    // Buttons that depend on the player's progress, or have no fixed picture.
    if (house == HouseKind::PennyMill) setPicture(m_buttons[BtnCollect], "BtnImage", coinsOrDew(PayMoney));
    if (house == HouseKind::DewPress) setPicture(m_buttons[BtnCollect], "BtnImage", coinsOrDew(PayCrystal));
    if (house == HouseKind::SpellKitchen && hasAwakenedHero()) kinds.push_back(BtnHallow);
    if (house != HouseKind::ClubHouse) return;
    SetBtnFuncEffect(BtnGuild, HomeNews::waits(News::GuildNotices));
    if (GetMainPlayer()->GetConsortiaMySelf().guildId > 0)
        kinds.insert(kinds.end(), {BtnGuildDomain, BtnGuildActivity});
}

void CityBar::fillFunction(const char* icon, uint32_t caption) {
    D_Control* button = m_buttons[BtnFunction];
    setPicture(button, "BtnImage", icon);
    setLabel(button, "NameLabel", GetTextInfo(caption), CaptionColor);
    button->SetTouchEnable(true);
}

// --- Showing and hiding

void CityBar::layOut(bool animated) {
    alignCaptions();
    ButtonRow::show(controls(m_shown), animated,
                    bind(&m_frame, [] { StepManager::Instance()->checkStep(); }));
    makeRoom();  // also needed if only the building's name is shown
    glow();
}

std::vector<D_Control*> CityBar::controls(const std::vector<int>& kinds) const {
    std::vector<D_Control*> buttons;
    for (int kind : kinds) buttons.push_back(m_buttons.at(kind));
    return buttons;
}

void CityBar::clear() {
    m_glow.stop();
    m_shown.clear();
    m_frame.ShowControl("ButtomTitleLabel", false);
    m_canvas->setVisible(false);
    for (auto [kind, button] : m_buttons) button->setVisible(false);
    m_frame.refreshToggle();
}

void CityBar::hide(bool animated) {
    if (!m_canvas) return;
    m_aside.comeBack();
    if (!animated || m_shown.empty()) return clear();
    m_glow.stop();
    const std::vector<int> leaving = std::exchange(m_shown, {});
    m_frame.ShowControl("ButtomTitleLabel", false);
    // Another building may have been chosen meanwhile.
    ButtonRow::drop(controls(leaving), bind(&m_frame, [this] {
                        if (m_shown.empty()) clear();
                    }));
}

// --- Actions

void CityBar::click(int kind) {
    Building* building = chosen();
    if (!building) return;
    const Hero* hero = GetMainPlayer()->heroOn(*building);
    const ScreenTarget target{.building = building->GetID(), .hero = hero ? uint32_t(hero->GetID()) : 0};
    PayAlertFrame* pay = PayAlertFrame::Instance();
    switch (kind) {
        case BtnUpgrade:
            if (wholeRow()) return askUpgradeRow();
            return BuildUpgradeFrame::Instance()->Show(building, BuildUpgradeFrame::Upgrade);
        case BtnInfo: return BuildUpgradeFrame::Instance()->Show(building, BuildUpgradeFrame::Information);
        case BtnSpeedItem: return BuildUpgradeAddTimeFrame::Instance()->ShowBuilding(building);
        case BtnEvolution: return BuildEvolutionFrame::Instance()->Show(building);
        case BtnSpeed:
            return pay->DoPay(PayCredits, Player::BuildingTimeExchange(*building), PayFinishWork,
                              {building->GetID()});
        case BtnDelete: return askDelete(*building);
        case BtnCancel:
            return AlertFrame::Instance()->Show(AlertStopWork, std::vector<int64_t>{building->GetID()});
        case BtnFunction: Shortcuts::go(From::HouseMain, building->GetBuildInfo()->SubType, target); return;
        case BtnSelectRow: return home()->SelectAllWall();
        case BtnRotateRow: home()->RotateSelected(); return;
        case BtnCollect: return collect(*building);
        case BtnHeroRevive:
            if (hero && hero->reviveTime > 0)
                pay->DoPay(PayCredits, StaticDB::Instance()->GetHeroRevivCash(), PayRevive,
                           {int(hero->GetID())});
            return;
        default: Shortcuts::go(From::House, kind, target);
    }
}

void CityBar::askUpgradeRow() {
    const Upgrade row = rowUpgrade();
    if (row.buildings.empty()) return;
    std::vector<int64_t> priceAndWalls{row.amount};
    priceAndWalls.insert(priceAndWalls.end(), row.buildings.begin(), row.buildings.end());
    AlertFrame::Instance()->Show(AlertRaiseWallRow, priceAndWalls);
}

void CityBar::collect(Building& building) {
    if (building.isA(HouseType::Tent))
        return NpcAlertFrame::Instance()->Show(
            NpcAlertFrame::Receive, Player_Npc::Instance()->GetGoblinFromBuilding(building.GetID()));
    constexpr bool byTap = false, animated = false;
    GetMainPlayer()->GainresBuilding(&building, byTap);
    m_frame.RefreshTipBtn(animated);
}

void CityBar::askDelete(const Building& building) {
    const int id = building.GetID();
    if (!building.isA(HouseType::Wild))
        return AlertFrame::Instance()->Show(AlertRemoveBuilding,
                                            std::vector<int64_t>{id, building.GetBaseID()});
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl());
    const T_BuildLvlInfo* level = building.GetBuildLvlInfo();
    if (price.amount > 0 && level)
        PayAlertFrame::Instance()->DoPay(E_PayInfoType(price.kind), price.amount, PayRemove,
                                         {id, int(level->Upgrade_Time)});
}
