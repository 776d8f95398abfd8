#include "Classes/UI/Heroes/HeroTowerFrame.h"

#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr size_t CrewSize = 3;
enum : uint32_t { TextTip = 34131, TextNobodyOfQuality = 34371 };
constexpr const char* slots[CrewSize] = {"HeroCanvas.HeroCanvsTop", "HeroCanvas.HeroCanvsCenter",
                                         "HeroCanvas.HeroCanvsBottom"};
constexpr HeroHeadNames parts{.icon = "HeroImg"};

// The town whose towers the player arranges: his home, or one that he lays out for a mode.
PlayerBase& town() { return HeroPosts::now().owner(); }

// Shows a hero, and in the colour of his quality how much he adds to the tower's experience.
void showCrewMember(D_Canvas* cell, const Hero& hero) {
    constexpr Color3 colours[] = {{166, 255, 27}, {27, 252, 255}, {249, 97, 255}};  // by `HeroQuality`
    showHeroHead(cell, hero, parts);
    cell->Show("ChoiceImg", false);
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetSkillId());
    const int gain = StaticDB::Instance()->GetHeroBindBuildingExp(skill ? skill->Lvl : 1, int(hero.GetLvl()));
    auto* label = cell->Find<D_Label>("AddLabel");
    label->SetText(formatText("+%d", gain));
    label->SetColor(colours[std::min<size_t>(hero.GetHeroInfo()->Quality, std::size(colours) - 1)]);
    label->setVisible(true);
}

}  // namespace

void HeroTowerFrame::_initUI() {
    FormBase::_initUI();
    m_heroes.attach(this, {.list = "ListBoxCanvs.HeroListBox", .names = parts});
    m_heroes.offer([](const Hero& own) {
        // In a town that is laid out for a mode, the player's heroes have other posts than at home.
        const Hero* hero = town().GetHeroById(uint32_t(own.GetID()));
        return hero && !hero->site && !hero->tower && !hero->totem;
    });
    m_heroes.onBuilt([this] {
        for (D_Canvas* cell : m_heroes.cells())
            if (const Hero* hero = town().GetHeroById(uint32_t(cell->getTag()))) showCrewMember(cell, *hero);
    });
    m_heroes.onTap([this](uint32_t hero) { addToCrew(hero); });
    for (const char* slot : slots)
        onClick(slot, [this, slot] { removeFromCrew(uint32_t(get(slot)->getTag())); });
    m_balls.attach(this, "HeroCanvas", "HeroCanvas.CanvasPop");
    m_balls.onExplained([this](int quality) { showHeroOfQuality(quality); });
    onClick(
        "HeroCanvas", [this] { m_balls.hideHint(); }, Silent);
    onClick("NextCanvs", [this] {
        Show(goToNextBuilding(m_tower, [](const Building& next) { return next.takesCrew(); }));
    });
}

void HeroTowerFrame::_setText() {
    FormBase::_setText();
    setText("HeroCanvas.LabelTip", TextTip);
    m_balls.setText();
}

void HeroTowerFrame::Show(const Building* tower) {
    if (!tower) return;
    m_tower = tower->GetID();
    openOrUpdate();
}

void HeroTowerFrame::ShowFor(const ScreenTarget& target) { Show(town().GetBuilding(target.building)); }

const Building* HeroTowerFrame::tower() const { return town().GetBuilding(m_tower); }

std::vector<uint8_t> HeroTowerFrame::crew() const {
    const MSG_BUILDINGBINDHERO& record = town().GeBuildingBindHero(m_tower);
    const auto heroes = Message::entries(record.heroes, record.count);
    return {heroes.begin(), heroes.end()};
}

void HeroTowerFrame::_initData() {
    FormBase::_initData();
    const Building* tower = this->tower();
    if (!tower || !tower->GetBuildInfo()) return Close();
    SetTitle(formatText(GetTextInfo(Texts::NameAndLevel),
                        GetTextInfo(uint32_t(tower->GetBuildInfo()->NameId)), int(tower->GetLvl())));
    m_balls.hideHint();
    constexpr float pictureScale = 1.1f;
    showBuildingPicture(get("HeroCanvas.BuildingCanvas"), tower->GetBaseID(), tower->GetLvl(), pictureScale);
    m_heroes.open();
    _initHeroBindData();
    m_balls.show(town(), *tower);
    StepManager::Instance()->CheckGuideByFormShow(Guide::HeroTower);
}

void HeroTowerFrame::Refresh(const Building* tower) {
    if (tower && tower->GetID() == m_tower) Refresh();
}

void HeroTowerFrame::Refresh() {
    const Building* tower = this->tower();
    if (!IsShow() || !tower) return;
    m_balls.hideHint();
    m_heroes.build();
    _initHeroBindData();
    m_balls.update(town(), *tower);
}

// --- The crew

void HeroTowerFrame::_initHeroBindData() {
    const std::vector<uint8_t> crew = this->crew();
    for (size_t i = 0; i < CrewSize; ++i) {
        auto* slot = get<D_Canvas>(slots[i]);
        const Hero* hero = i < crew.size() ? town().GetHeroById(crew[i]) : nullptr;
        slot->setTag(hero ? int(hero->GetID()) : 0);  // `removeFromCrew` gets this tag
        slot->SetTouchEnable(hero);
        if (hero)
            showCrewMember(slot, *hero);
        else
            showNoHero(slot);
    }
}

void HeroTowerFrame::addToCrew(uint32_t hero) {
    m_balls.hideHint();
    std::vector<uint8_t> heroes = crew();
    if (heroes.size() >= CrewSize || !town().GetHeroById(hero)) return;
    heroes.push_back(uint8_t(hero));
    if (tower()) HeroPosts::now().setCrew(*tower(), heroes);
}

void HeroTowerFrame::removeFromCrew(uint32_t hero) {
    if (!town().GetHeroById(hero)) return;
    std::vector<uint8_t> heroes = crew();
    std::erase(heroes, hero);
    if (tower()) HeroPosts::now().setCrew(*tower(), heroes);
}

// --- The tower's levels

void HeroTowerFrame::showHeroOfQuality(int quality) {
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = town().GetHeroById(uint32_t(cell->getTag()));
        if (hero && hero->GetHeroInfo()->Quality == quality) return m_heroes.reveal(hero->GetID());
    }
    say(TextNobodyOfQuality);
}

void InstallHeroTowerScreen() {
    Screens::add("HeroTowerFrame", [] { return HeroTowerFrame::Instance(); });
    HeroNews::towerHeroesChanged.listen([](Building* tower) { HeroTowerFrame::Instance()->Refresh(tower); });
}
