#include "tools/sheet/ModeSteps.h"

#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/BestOfThree/Best3TeamFrame.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/base/FormatText.h"
#include "tools/sheet/Play.h"

using namespace engine;

namespace steps {

using modes::Patience, modes::Pause;

bool canBeTouched(Node* node) {
    auto* control = dynamic_cast<D_Control*>(node);
    return control && control->IsVisibleEx() && control->IsTouchEnable();
}

// --- What a player does on his way

Step press(GuideTarget target) {
    return [=] {
        if (!canBeTouched(target())) return false;
        guide::press(target)();
        return true;
    };
}
Step press(const char* screen, const char* path) { return press(guide::control(screen, path)); }
// Presses a control in the first row of a list in which it can be touched.
Step pressRow(const char* screen, const char* list, const char* path) {
    return press([=]() -> Node* {
        auto* box = dynamic_cast<D_ListBox*>(guide::controlOf(screen, list));
        for (int i = 0; box && i < box->Count(); ++i)
            if (D_Control* found = box->Data(i)->GetControl(path); canBeTouched(found)) return found;
        return nullptr;
    });
}
// Opens a mode by a button of a building, by an entry of the game's guide, or by an item of the bag.
Step go(From door, int number) {
    return [=] { return Shortcuts::go(door, number); };
}
Step open(const char* screen, int tab) {
    return [=] { return Screens::show(screen, {.tab = tab}), true; };
}
Step menu(const char* entry) {
    return [=] {
        return press("GameFrame", "AttackCanvas.AttackImg")() &&
               press("GameFrame", (std::string("ShowAttackMoreBtnCanvas.") + entry).c_str())();
    };
}
// Does several steps, one after the other.
Step all(std::vector<Step> steps) {
    return [=] {
        for (const Step& step : steps) {
            frames(10);
            if (!until(step, Patience, Pause)) return false;
        }
        return true;
    };
}

// Returns the last open stage of the chosen group of dungeons; null if there is none.
Node* lastStage() {
    auto* map = dynamic_cast<D_ListBox*>(guide::controlOf("DungenMainFrame", "CanvasSub.ListBoxSub"));
    D_Control* last = nullptr;
    if (map && map->Count())
        for (Node* child : std::vector(map->Data(0)->children()))
            if (auto* place = dynamic_cast<D_Control*>(child);
                canBeTouched(place) && std::atoi(place->GetName().c_str()) > 0)
                last = place;
    return last;
}
std::vector<Step> toDungeon(const char* tab) {
    return {menu("DungenCanvas"), press("DungenMainFrame", tab),
            pressRow("DungenMainFrame", "CanvasMain.ListBoxDungen", "CanvasItem"), press(lastStage),
            press(lastStage)};
}

// Puts a hero on each of the three cards, unless they have heroes already.
bool lineUpThree() {
    auto* teams = Best3TeamFrame::Instance();
    until([=] { return teams->IsShow() || Screens::isShown("Best3RacingFrame"); }, Patience, Pause);
    if (!teams->IsShow()) return true;
    for (int card = 0; card < 3; ++card) {
        const size_t front = teams->front();
        if (!all({pressRow("Best3TeamFrame", "SettingCanvas.ListBoxHero", "ItemCanvas"),
                  press([=]() -> Node* { return teams->card(front)->Find("CellCanvas.Cell4.TouchArea"); }),
                  press("Best3TeamFrame", "SettingCanvas.BtnRightRotate"),
                  [=] { return teams->front() != front && !teams->isTurning(); }})())
            return false;
    }
    return press("Best3TeamFrame", "SettingCanvas.BtnCanvas.BtnSave")();
}

bool lineUpChampionship() {
    auto* editor = HeroChampionshipEditFrame::Instance();
    if (!editor->IsShow()) return false;
    const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    for (int i = 0, cell = 0; i < 3 && cell < 60; ++cell) {
        const CellTypeInfo* square = ground->GetCellTypeInfoByCamp(MapSide::Right, cell);
        if (!square) continue;
        editor->tapEntry(HeroChampionshipEditFrame::Heroes, i++);
        editor->SendHero({}, square);
    }
    return true;
}

bool layHouses() {
    GuardTown* town = GuardTown::Instance();
    for (auto [kind, x, y] : {std::array{9, 1, 1}, {10, 13, 1}, {18, 1, 13}, {15, 7, 7}})
        town->lay(uint16_t(kind), x, y);
    if (town->GetBuildingList().empty() || town->GetHeroList().empty()) return false;
    town->station(*town->GetBuildingList().rbegin()->second, town->GetHeroList().begin()->second);
    return true;
}

bool planDefence() {
    if (!TeamDefendFrame::Instance()->IsShow()) return false;
    TeamDefendFrame::Instance()->ChangeTab(DefendEditor);
    if (!GuardTown::Instance()->GetBuildingCount() && !layHouses()) return false;
    GuardTown::Instance()->SaveMap();
    TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
    return true;
}

bool fightAtNight() {
    const char* screen = "CD_GuildDefendFrame";
    // Collects the reward of the last defence. Then a pause is needed, as two quick taps would count as one.
    if (press(screen, "FRewardCanvas.BtnGetFReward")()) return frames(60), false;
    // The warning about an empty porch is shown only once.
    if (press("CD_HeroSiteFrame", "CloseImg")()) return frames(60), false;
    return press(screen, "FRewardCanvas.BtnChallenge")() && !Screens::isShown("CD_HeroSiteFrame");
}
bool wakeBoss() {
    if (playerGuildBoss->state() == GuildBoss::Fights) return true;
    return all({pressRow("ConsortiaBossFrame", "BossListBox_1", "ItemCanvas.CanvasOpen"),
                press("BossTimingFrame", "OKCanvs"),
                [] { return playerGuildBoss->state() == GuildBoss::Fights; }})();
}

// Puts a hero into the first line-up, unless it has one already.
bool lineUpForts() {
    auto* editor = TerritoryFormationFrame::Instance();
    if (!editor->IsShow()) return false;
    if (const TerritoryLineup* known = ConsortiaTerritoryMgr::Instance()->GetTerritoryLineup(0);
        known && known->count)
        return true;
    if (!pressRow("TerritoryFormationFrame", "CanvasHero.ListBoxHero", "HeroCanvs")()) return false;
    constexpr int middle = 5;
    editor->SendHero(SceneManager::GetInstance()
                         ->FindScene<ArenaScene>(SceneKind::Territory)
                         ->GetCellTypeInfoByCamp(MapSide::Left, middle));
    return true;
}
// Lets the first line-up march to a fort that isn't the guild's, and watches the fight there.
bool watchFort() {
    const auto* war = ConsortiaTerritoryMgr::Instance();
    auto* map = dynamic_cast<D_ScrollView*>(guide::controlOf("TerritoryFrame", "MapCanvas"));
    if (!map) return false;
    const auto onMap = [=](const std::string& path) {
        return press([=]() -> Node* { return map->content()->Find(path); })();
    };
    const auto choose = [&](int fort) {
        const std::string path = formatText("CanvasFort.%d_Fort", fort);
        map->CameraMoveTo(map->content()->Find(path)->getPosition(), 0);
        return onMap(path);
    };
    for (const T_Ty_FortData& fort : war->map().forts)
        if (const TerritoryFort* there = war->GetTerritoryFort(fort.id); there && there->isFought)
            return choose(fort.id) && onMap("CanvasOperate.WatchCanvs");
    if (war->IsTerritoryLineupMoving(0)) return false;
    for (const T_Ty_FortLineData& road : war->map().lines)
        for (auto [from, to] : {std::pair(road.from, road.to), std::pair(road.to, road.from)})
            if (war->isOwn(from) && !war->isOwn(to) && war->map().fort(to)->type != T_Ty_FortData::Camp)
                return choose(to) && onMap("CanvasOperate.TeamCanvs1") && false;
    return false;
}

// Walks to a field of this kind. Returns true once the hero is there.
bool meetAtTable(SandTableField::Kind kind) {
    PuzzlePlayer* table = PuzzlePlayer::Instance();
    if (!table->IsOperateable()) return false;
    for (const auto& [cell, field] : table->fields()) {
        if (field->GetType() != kind || !field->IsActive()) continue;
        table->PickUpMapCell(cell);
        if (table->GetHeroCellID() == cell) return true;
        table->MoveTo(cell);
        return false;
    }
    return false;
}
bool meetOnMoor(UnchartedField::Kind kind) {
    UnchartedPlayer* moor = UnchartedPlayer::Instance();
    if (!moor->IsOperateable() || Screens::isShown("InterludeCloudFrame")) return false;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
        if (const UnchartedField* field = moor->GetField(cell); field && field->kind() == kind) {
            moor->PickUpMapCell(cell);
            moor->MoveTo(cell);
            return true;
        }
    return false;
}

}  // namespace steps
