// Marks, bubbles and progress bars above the buildings of a town. SelfSceneSigns.cpp has the signs in its
// corners.
#include <cmath>
#include <optional>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t { TextEmpty = 34069, TextBrew = 34070, TextTeach = 36188, TextFull = 60022, TextGo = 60024 };

// A set of game states, with one bit for each.
using States = uint64_t;
constexpr States in(std::initializer_list<int> states) {
    States all = 0;
    for (int state : states) all |= States(1) << state;
    return all;
}
constexpr States InCity = in({StateMainCity});
bool isIn(States states) { return states >> gameState() & 1; }

template <News news>
bool waits(const Building&) {
    return HomeNews::waits(news);
}

// Returns how much of its space the trained soldiers of a barracks take.
int spaceTaken(const Building& barracks) {
    int32_t taken = 0;
    const auto& trained = GetMainPlayer()->GetTrainedSoldiers();
    if (auto kinds = trained.find(barracks.GetID()); kinds != trained.end())
        for (auto [soldier, count] : kinds->second)
            if (const T_SoldierInfo* row = soldierTables().GetSoldierInfo(soldier))
                taken += count * row->Space;
    return taken;
}

bool isFull(const Building& barracks) {
    return barracks.GetBuildLvlInfo() && !HomeNews::waits(News::LostSoldiers) &&
           spaceTaken(barracks) >= barracks.GetBuildLvlInfo()->Soldiers_Total_Number;
}

// Whether a barracks has no soldiers and trains none. If lost soldiers can be replaced, it has a bubble for
// that instead of the mark.
bool hasNoSoldiers(const Building& barracks) {
    return !HomeNews::waits(News::LostSoldiers) && !spaceTaken(barracks) &&
           !SceneHub::get().houses.trains(barracks);
}

bool hasRoomForSpells(const Building& kitchen) { return SceneHub::get().houses.wantsSpells(kitchen); }

bool isSchoolIdle(const Building&) {
    return GetMainPlayer()->soldierUpgrade.soldier < 0 && GetMainPlayer()->IsSoldierNeedTraining();
}

bool isEmpty(const Building& heroPlace) { return heroPlace.GetStored() < 1; }

// A kind of building, and when it shows which mark. Buildings under construction show none. Of several rows
// for one building, the first one that applies counts.
struct HouseMark {
    HouseKind house;
    Tip tip;
    uint32_t word;
    States states;
    bool (*shown)(const Building&);
};
constexpr HouseMark houseMarks[] = {
    {HouseKind::CallingBell, Tip::Upgrade, Texts::Promote, ~in({StateGuildDomain}),
     waits<News::Promotion>},  // the guild domain has its own heroes
    {HouseKind::DrillYard, Tip::Mark, TextFull, InCity, isFull},
    {HouseKind::DrillYard, Tip::Mark, TextEmpty, InCity, hasNoSoldiers},
    {HouseKind::ContestGreen, Tip::Mark, TextGo, InCity, waits<News::Race>},
    {HouseKind::SpellKitchen, Tip::Mark, TextBrew, InCity, hasRoomForSpells},
    {HouseKind::HeroPorch, Tip::Mark, TextEmpty, in({StateMainCity, StateWorldBossMap, StateGuildDomain}),
     isEmpty},
    {HouseKind::DrillSchool, Tip::Mark, TextTeach, InCity, isSchoolIdle},
    {HouseKind::Smithy, Tip::SoulArms, Texts::Collect, InCity, waits<News::SoulArms>},
};

// Returns a handler that treats a tap on a mark as one on its building. The building is only looked up then,
// since marks can move to new nodes.
EventHandler tapOnHouse(SelfScene* scene) {
    return engine::bind(scene, [scene](D_Control* mark) {
        engine::Node* house = mark;
        while (house && !dynamic_cast<INode*>(house)) house = house->getParent();
        scene->BuildingTouched(static_cast<INode*>(house));
    });
}

void updateMark(SelfScene* scene, Building* building) {
    const T_BuildInfo* row = building ? building->GetBuildInfo() : nullptr;
    if (!row || !building->GetNode()) return;
    INode* node = building->GetNode();
    for (const HouseMark& mark : houseMarks) {
        if (mark.house != kindOf(*row) || !isIn(mark.states)) continue;
        if (building->IsIdle() && mark.shown(*building)) {
            NodeTips::showMark(node, mark.tip, mark.word, tapOnHouse(scene));
            return;
        }
        NodeTips::hide(node, mark.tip);
    }
}

// The offers of the Calling Bell, the most important first.
struct Offer {
    News news;
    const char* picture;
};
constexpr Offer offers[] = {
    {News::Recruit, "ui/res/hero/bookBtn_bg.png"},
    {News::TalentRefresh, "ui/res/main/RefreshTalent.png"},
    {News::LimitedRecruit, "ui/res/main/LimitHeroRecruit.png"},
    {News::RecruitLottery, "ui/res/main/heroRecruitLottery.png"},
};
const Offer* bestOffer() {
    for (const Offer& offer : offers)
        if (HomeNews::waits(offer.news)) return &offer;
    return nullptr;
}

struct Bubble {
    NodeTips::Icon icon;
    bool shown = false;  // whether there is something to collect or to open
};
// Returns a building's bubble; nothing for kinds that have none.
std::optional<Bubble> bubbleOf(const Building& building) {
    const Player& player = *GetMainPlayer();
    if (building.isA(HouseKind::CallingBell)) {
        const Offer* offer = bestOffer();
        if (!offer) return Bubble{};
        return Bubble{.icon = {.picture = offer->picture, .width = 100, .above = 15}, .shown = true};
    }
    if (building.isA(HouseKind::DrillYard))
        return Bubble{.icon = {.picture = "ui/res/main/BarrackAll.png"},
                      .shown = HomeNews::waits(News::LostSoldiers)};
    if (building.isA(HouseKind::PennyMill))
        return Bubble{.icon = {.picture = "ui/res/money.png.pvr.ccz"},
                      .shown = building.IsCollectable() && player.GetMoney() < player.GetMaxMoney()};
    if (building.isA(HouseKind::DewPress))
        return Bubble{.icon = {.picture = "ui/res/crystal.png.pvr.ccz"},
                      .shown = building.IsCollectable() && player.GetCrystal() < player.GetMaxCrystal()};
    return {};
}

// Shows or hides a bubble that opens the news when it is tapped.
void showNews(INode* node, Tip tip, News news, bool shown, const NodeTips::Icon& icon) {
    if (!node) return;
    if (!shown) return NodeTips::hide(node, tip);
    NodeTips::showBubble(node, tip, icon, int(news), engine::bind(GetMainPlayer(), [](D_Control* part) {
                             HomeNews::open(News(part->getTag()), nullptr);
                         }));
}

// Moves a building's bubble aside if it would cover the Great Lamp and catch its taps.
void moveOffLamp(INode* house) {
    constexpr float narrow = 260, near = 900;  // map units
    constexpr float aside = 0.75f;             // how far the bubble moves aside, as a part of its width
    const Building* lamp = GetMainPlayer()->GetCityCenter();
    const INode* lampNode = lamp ? lamp->GetNode() : nullptr;
    engine::Node* bubble = NodeTips::find(house, Tip::Gather);
    if (!lampNode || !bubble) return;
    const engine::Point toLamp = lampNode->getPosition() - house->getPosition();
    const bool isInFront = std::abs(toLamp.x) < narrow && toLamp.y > 0 && toLamp.y < near;
    bubble->setPositionX(house->GetTipPoint().x + (isInFront ? bubble->getContentSize().width * aside : 0));
}

// Updates the bubble of the guild house. Rewards are shown before votes and applicants.
void showGuildBubble(const Building& house) {
    if (!isIn(InCity)) return;
    const News news = HomeNews::waits(News::GuildRewards) ? News::GuildRewards : News::GuildNotices;
    showNews(house.GetNode(), Tip::Gather, news, house.IsIdle() && HomeNews::waits(news),
             {HomeNews::picture(news)});
    // The bubble is above the mark of the guild's boss, if that is shown. Beside it, the bubble would cover
    // the recovery time of a hero on the next porch.
    constexpr float above = 0.22f;  // how far the bubble is above the mark, as a part of the bubble's height
    engine::Node* bubble = NodeTips::find(house.GetNode(), Tip::Gather);
    const engine::Node* mark = NodeTips::find(house.GetNode(), Tip::Mark);
    if (bubble)
        bubble->setPositionY(house.GetNode()->GetTipPoint().y +
                             (mark && mark->isVisible() ? bubble->getContentSize().height * above : 0));
}

}  // namespace

// --- Marks

void SelfScene::UpdateBarrackSpace(Building* barracks) { updateMark(this, barracks); }
void SelfScene::UpdateHeroSiteSpace(Building* site) { updateMark(this, site); }
void SelfScene::UpdatePropRoomSpace(Building* propRoom) { updateMark(this, propRoom); }
void SelfScene::UpdateRacingFight(Building* green) { updateMark(this, green); }
void SelfScene::UpdateTraining(Building* school) { updateMark(this, school); }

void SelfScene::UpdateHouseTips(Building* building) {
    SetBuildingGainres(building);
    if (building->isA(HouseKind::CallingBell)) return;  // SetBuildingGainres sets its mark, too
    if (building->isA(HouseType::Tent)) UpdateGoblinBuildingGainres(building, building->IsIdle());
    updateMark(this, building);
    if (building->isA(HouseKind::EggLoft)) UpdatePetHouse();
    if (building->isA(HouseKind::Smithy)) UpdateSoulArmsTip();
    if (building->isA(HouseKind::FolkMoot)) UpdateHeroCampBuilding();
    if (building->isA(HouseKind::ClubHouse)) showGuildBubble(*building);
}

// The mark is only shown if there is no bubble for an offer.
void SelfScene::UpdateHeroUpgrade(Building* altar) {
    if (!bestOffer()) updateMark(this, altar);
}

void SelfScene::UpdateSoulArmsTip() {
    constexpr float height = 115;
    Building* building = GetMainPlayer()->GetBuildingByBaseId(Houses::Smithy);
    updateMark(this, building);
    if (engine::Node* mark = building ? NodeTips::find(building->GetNode(), Tip::SoulArms) : nullptr)
        mark->setPosition(mark->getPositionX(), height);
}

void SelfScene::SetBuilding78Visible(bool show) {
    constexpr size_t flame = 4;
    const Building* building = GetMainPlayer()->GetBuildingByBaseId(Houses::Smithy);
    INode* node = building ? building->GetNode() : nullptr;
    if (const auto* parts = node ? node->GetNodeList() : nullptr; parts && parts->size() > flame)
        (*parts)[flame]->setVisible(show);
}

void SelfScene::UpdateChallengeConsoritaBoss(Building* guildHouse, bool open) {
    if (!guildHouse || !guildHouse->GetNode()) return;
    if (open && guildHouse->IsIdle())  // while it is being built, its progress bar is shown instead
        NodeTips::showMark(guildHouse->GetNode(), Tip::Mark, Texts::ClubGrumble, tapOnHouse(this));
    else
        NodeTips::hide(guildHouse->GetNode(), Tip::Mark);
    showGuildBubble(*guildHouse);
}

// --- Bubbles

void SelfScene::SetBuildingGainres(Building* building) {
    INode* node = building ? building->GetNode() : nullptr;
    if (!node || !isIn(InCity)) return;
    const std::optional<Bubble> bubble = bubbleOf(*building);
    if (!bubble) return;
    if (building->isA(HouseKind::CallingBell)) {
        if (bubble->shown)
            NodeTips::hide(node, Tip::Upgrade);
        else
            UpdateHeroUpgrade(building);
    }
    if (building->isA(HouseKind::DrillYard)) {
        if (SceneHub::get().houses.trains(*building))
            NodeTips::showDrill(node);
        else
            NodeTips::hide(node, Tip::Drill);
    }
    if (bubble->shown && building->IsIdle()) {
        NodeTips::showBubble(node, Tip::Gather, bubble->icon, building->GetID(),
                             engine::bind(this, &SelfScene::_onImgCollectClick));
        moveOffLamp(node);
    } else {
        NodeTips::hide(node, Tip::Gather);
    }
}

void SelfScene::_onImgCollectClick(D_Control* part) {
    Building* building = GetMainPlayer()->GetBuilding(part->getTag());
    if (!building) return;
    if (building->isA(HouseKind::PennyMill) || building->isA(HouseKind::DewPress))
        return SceneHub::get().houses.gather(building);
    if (building->isA(HouseKind::DrillYard)) return HomeNews::open(News::LostSoldiers, building);
    if (const Offer* offer = building->isA(HouseKind::CallingBell) ? bestOffer() : nullptr)
        HomeNews::open(offer->news, building);
}

void SelfScene::UpdatePetHouse() {
    Building* building = GetMainPlayer()->GetBuildingByBaseId(Houses::EggLoft);
    INode* node = building ? building->GetNode() : nullptr;
    if (!node || !isIn(InCity)) return;
    const bool hatched = HomeNews::waits(News::PetHatched), eggs = HomeNews::waits(News::PetEggs);
    constexpr int closed = 0, open = 1;
    node->Play(hatched ? open : closed);
    // A hatched pet is shown before new eggs.
    showNews(node, Tip::Gather, hatched ? News::PetHatched : News::PetEggs,
             building->IsIdle() && (eggs || hatched),
             hatched ? NodeTips::Icon{.picture = "ui/res/main/pet_openEgg.png", .width = 90}
                     : NodeTips::Icon{.picture = "ui/res/Pet/b_egg0.png"});
}

void SelfScene::UpdateHeroCampBuilding() {
    Building* building = GetMainPlayer()->GetBuildingByBaseId(Houses::FolkMoot);
    if (!building || !building->isA(HouseKind::FolkMoot) || !isIn(InCity)) return;
    showNews(building->GetNode(), Tip::Gather, News::CampRewards, HomeNews::waits(News::CampRewards),
             {HomeNews::picture(News::CampRewards)});
}

void SelfScene::UpdateNpcGoblin() {
    INode* goblin = isIn(InCity) ? GameAIManager::Instance()->goblin() : nullptr;
    if (!goblin) return;
    showNews(goblin, Tip::Visitor, News::Goblin, HomeNews::waits(News::Goblin),
             {.picture = "ui/res/ex.png", .width = 32, .above = 40});
}

void SelfScene::UpdateCityCenterTip() {
    Building* lamp = GetMainPlayer()->GetCityCenter();
    if (!lamp || !isIn(InCity)) return;
    showNews(lamp->GetNode(), Tip::Achievements, News::Achievements, HomeNews::waits(News::Achievements),
             {.picture = "ui/res/main/flag.png", .width = 76});
    // Places the flag beside the roof, so that it doesn't hide the flame.
    if (engine::Node* flag = NodeTips::find(lamp->GetNode(), Tip::Achievements)) {
        const engine::Size house = lamp->GetNode()->getContentSize();
        constexpr float left = 0.42f, below = 0.05f;  // where the flag is, in parts of the house's size
        flag->setPosition(-house.width * left, -house.height * below);
    }
}

// --- Bars

void SelfScene::UpdateBuildingProgress(Building* building) {
    INode* node = building ? building->GetNode() : nullptr;
    if (!node || !isIn(in({StateMainCity, StateLayoutEdit, StateGuildDomain}))) return;
    if (building->IsIdle()) {
        NodeTips::remove(node, Tip::Scaffold);
        return NodeTips::remove(node, Tip::Progress);
    }
    if (building->isA(HouseType::Town) || building->isA(HouseType::Defence)) NodeTips::showScaffold(node);
    constexpr float longest = 1e9f;  // seconds
    const int left = int(std::min(std::abs(building->GetWorkTime()), longest) + 0.5f);
    const int tent = SceneHub::get().houses.tentSeconds(*building);
    const int whole = tent ? tent : building->GetSpareTotalTime();
    constexpr float inTheSun = 1.25f;  // enlarges the bar, so that the time can be read outdoors
    NodeTips::showBar(node, Tip::Progress,
                      {.value = whole - left,
                       .whole = whole,
                       .text = left < 1 ? secondsText(0) : timeLeftText(left),
                       .size = inTheSun});
}

namespace {

// Whether the building in which the hero lives is selected.
bool isChosen(const INode* hero) {
    const GameObject* picked = GetMainPlayer()->GetPickedObject();
    const auto* data = static_cast<const GameObject*>(hero->GetData());
    return picked && data && picked->GetType() == ObjectBuilding &&
           int32_t(static_cast<const Building*>(picked)->GetStored()) == data->GetID();
}

// Shows a bar with the hero's recovery and the time left. It is larger while the hero's building is selected.
void showRecovery(INode* hero, float maximum, float current, float width) {
    constexpr float aboveHat = 94, small = 0.7f;
    NodeTips::showBar(hero, Tip::Health,
                      {.value = int(current),
                       .whole = int(maximum),
                       .text = FormateTime(int64_t(maximum - current), FormateSeconds),
                       .filling = "ui/res/pro3/pro_hero.png",
                       .width = width,
                       .size = isChosen(hero) ? 1 : small});
    NodeTips::find(hero, Tip::Health)->setPositionY(aboveHat);
}

}  // namespace

void SelfScene::CreateHpProgress(INode* node, float maximum, float current) {
    if (!node || NodeTips::find(node, Tip::Health)) return;
    float width = NodeTips::Bar().width;
    if (const AreaInfo* area = map() ? map()->grid().GetAreaInfo(MainArea) : nullptr)
        width = std::max(width, area->CellWidth / 2.f);
    showRecovery(node, maximum, current, width);
}

void SelfScene::ModifyHpProgress(INode* node, float current) {
    constexpr float sameWidth = 0;  // the width isn't used, since the bar already exists
    if (NodeTips::find(node, Tip::Health))
        showRecovery(node, float(NodeTips::wholeOf(node, Tip::Health)), current, sameWidth);
}

void SelfScene::RemoveHpProgress(INode* node) { NodeTips::remove(node, Tip::Health); }
