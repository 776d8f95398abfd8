#include "tools/sheet/FirstView.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

std::vector<const CBaseObject*> fighters(bool attackersOnly) {
    std::vector<const CBaseObject*> all;
    for (const auto& [id, unit] : GameBattlePlayer::Instance()->units())
        if (!unit->is(UnitType::Soldier)) all.push_back(unit);
    for (const auto& side : SceneBattleProcessor::Instance()->policy.sides) {
        all.insert(all.end(), side.heroes.begin(), side.heroes.end());
        all.insert(all.end(), side.buildings.begin(), side.buildings.end());
    }
    std::erase_if(all, [=](const CBaseObject* unit) {
        const Building* house = Building::of(BattleNodes::of(*unit));
        if (house) return !house->isA(HouseKind::GreatLamp) && !house->isA(HouseKind::ClubHall);
        return unit->hp < 1 || !BattleNodes::of(*unit) || (attackersOnly && unit->camp == CampDefender);
    });
    return all;
}

}  // namespace

std::vector<std::string> hiddenFighters() {
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const Rect window{{}, Director::winSize()};
    const std::vector<Rect> boards = FightCamera::boards();
    std::vector<std::string> faults;
    for (const CBaseObject* unit : fighters(gameState(GameLogic::Instance()->GetState()).playerDefends)) {
        INode* node = BattleNodes::of(*unit);
        const Point foot = map->MapPointToScenePoint(node->drawnAt()),
                    head =
                        map->MapPointToScenePoint(node->drawnAt() + node->GetTipPoint() * node->getScale());
        for (const Point at : {foot, head})
            if (!window.contains(at) ||
                std::ranges::any_of(boards, [at](const Rect& board) { return board.contains(at); })) {
                faults.push_back(
                    formatText("%d can't be seen at %d, %d", unit->staticId, int(at.x), int(at.y)));
                break;
            }
    }
    return faults;
}
