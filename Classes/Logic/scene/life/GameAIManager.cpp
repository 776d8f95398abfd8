#include "Classes/Logic/scene/life/GameAIManager.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "engine/base/Random.h"

using engine::Point;

namespace {

constexpr int CallsPerStep = 3;

int chance(int n) { return engine::randomInt() % std::max(n, 1); }
ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }
int wholeDistance(Point a, Point b) {
    const float x = std::trunc(a.x - b.x), y = std::trunc(a.y - b.y);
    return int(std::sqrt(x * x + y * y));
}

// Whether nobody is moved in this game state.
bool isWithoutWalkers(int state) {
    constexpr int quiet[] = {StateRaidReplay, StateArena, StateArenaReplay,      StateFriendRacing,
                             StateLayoutEdit, StateFlame, StateSandTableMonster, StateUnchartedMonster};
    return std::find(std::begin(quiet), std::end(quiet), state) != std::end(quiet);
}

bool IsSceneBattle(int state) { return gameState(state).battle == BattleKind::Scene; }

}  // namespace

GameAIManager* GameAIManager::Instance() {
    static auto* manager = new GameAIManager;
    return manager;
}

// --- The town and its owner

void GameAIManager::setCurrHome(PlayerBase* owner) {
    m_owner = owner;
    if (owner) setCurrMap();
}

void GameAIManager::setCurrMap() {
    endBattle();
    const int state = gameState();
    const bool mine = m_owner->GetOwnerKind() == OwnerKind::Main;
    m_walkers = mine ? &m_ownTown : &m_otherTown;
    SceneManager* scenes = SceneManager::GetInstance();
    IScene* scene = mine ? scenes->GetSelfScene() : nullptr;
    if (!mine && state != StateLayoutEdit)
        scene = scenes->FindScene(state == StateGuildDomain ? SceneKind::Guild : SceneKind::Battle);
    m_scene = dynamic_cast<BaseScene*>(scene);
    if (!m_scene || !m_scene->map()) {
        m_scene = nullptr;
        return;
    }
    m_paths.read(m_scene);
    m_walkers->setTown(m_owner, m_scene);
    if (!mine) initNPC();
    if (IsSceneBattle(state)) startBattle();
}

void GameAIManager::terminateAI() {
    endBattle();
    m_ownTown.clear();
    m_owner = nullptr;
    m_scene = nullptr;
    m_calls = 0;
    movedBuilding = None;
}

void GameAIManager::startBattle() {
    if (m_battle) return;
    m_battle = gameState();
    if (battles.start) battles.start(m_battle);
}

void GameAIManager::endBattle() {
    m_otherTown.clear();
    if (const int state = std::exchange(m_battle, 0); state && battles.end) battles.end(state);
}

void GameAIManager::initNPC() {
    if (m_owner && m_scene) m_walkers->begin();
}

// --- Updating

void GameAIManager::AI(float seconds) {
    const int state = gameState();
    if (!m_owner || !m_scene || isWithoutWalkers(state)) return;
    if (IsSceneBattle(state)) {
        if (m_owner->GetOwnerKind() != OwnerKind::Main) m_walkers->hide(m_paths);
        return;
    }
    if (++m_calls < CallsPerStep) return;
    m_calls = 0;
    m_paths.read(m_scene);
    autoWalkAI();
    m_walkers->step(m_paths, int(seconds * CallsPerStep * 1000), movedBuilding);
    autoHero_WalkAI();
    PetWalk();
    movedBuilding = None;
    npcGoblinWalk(seconds * CallsPerStep);
}

// --- Soldiers

void GameAIManager::barrackTouched(const Building* barracks) {
    constexpr int milliseconds = 2000;
    for (Soldier* soldier : GetMainPlayer()->GetSoldiersList(barracks->GetID()))
        if (INode* node = soldier->GetNode();
            node && !node->IsMoving() && ActionPlayer::GetActionType(node) == ActionStand)
            actions().PlayAction(node, ActionCheer, 0, milliseconds);
}

void GameAIManager::autoWalkAI() {
    const Building* moved = m_owner->GetBuilding(movedBuilding);
    const INode* movedNode = moved ? moved->GetNode() : nullptr;
    NormalMap* map = m_scene->map();
    for (const Building* barracks : m_owner->GetSoldierBuildings()) {
        const INode* home = barracks->GetNode();
        if (!home) continue;
        const auto& soldiers = m_owner->GetSoldiersList(barracks->GetID());
        for (const Soldier* soldier : soldiers) {
            INode* node = soldier->GetNode();
            if (!node) continue;
            const bool inside = map->NodesIsOverlapped(node, home);
            if (movedNode) {
                // Soldiers whose barracks was moved get a new path, unless they already stand in it. So do
                // soldiers who are outside of other barracks, since the moved building may block their path;
                // but not those on its cells.
                const bool own = moved == barracks;
                const bool staysThere =
                    own ? inside && !node->IsMoving() : inside || map->NodesIsOverlapped(node, movedNode);
                if (staysThere) continue;
                constexpr int moment = 30;
                actions().ClearPath(node);
                actions().Stop(node);
                actions().SetDelay(node, chance(own ? 10 : 3) * moment);
                strollSoldier(node, *home);
                continue;
            }
            constexpr int calm = 6;
            if (node->IsMoving() || ActionPlayer::GetActionType(node) == ActionCheer) continue;
            if (!inside || chance(int(soldiers.size()) + calm) == 0) strollSoldier(node, *home);
        }
    }
}

void GameAIManager::strollSoldier(INode* soldier, const INode& barracks) {
    const Point cell = m_scene->map()->GetRandomCellByNode(&barracks);
    if (cell.x < 0 || cell == m_paths.cellOf(soldier) || m_paths.walkToCell(soldier, cell)) return;
    const Point at = m_scene->map()->grid().GetRandomPositionByCell(MainArea, int(cell.x), int(cell.y));
    actions().AddMovePoint(soldier, at.x, at.y);
}

// --- Heroes and their pets

void GameAIManager::autoHero_WalkAI() {
    if (movedBuilding == None && chance(3) != 0) return;
    for (auto [id, hero] : m_owner->GetHeroList())
        if (hero->GetNode()) hero_walk(hero);
}

void GameAIManager::updateDeadHeroPos(const Hero& hero) {
    const Building* site = m_owner->GetBuilding(hero.site);
    if (!site || !site->GetNode() || hero.GetNode()->IsMoving()) return;
    const Point at = actions().GetNodeCenteerPosition(site->GetNode());
    if (hero.GetNode()->getPosition() != at) m_scene->SetNodePosiont(hero.GetNode(), at.x, at.y, 0);
}

void GameAIManager::hero_walk(Hero* hero) {
    constexpr int calm = 4, around = 4, tries = 5;
    if (hero->reviveTime > 0) return updateDeadHeroPos(*hero);
    const Building* site = m_owner->GetBuilding(hero->site);
    if (!site || !site->GetNode()) return;
    INode* node = hero->GetNode();
    const Point here = m_paths.cellOf(node), home{float(site->GetX()), float(site->GetY())};
    const int reach = int(float(site->GetBuildInfo()->Lattice1) * 0.5f + around);
    if (site->GetID() == movedBuilding) {
        actions().ClearPath(node);
        actions().Stop(node);
    } else {
        const int action = ActionPlayer::GetActionType(node);
        if (node->IsMoving() || (action != ActionStand && action != ActionNone)) return;
        if (wholeDistance(here, home) <= reach && chance(calm) != 0) return;
    }
    const DefenseInfo& ground = m_scene->GetDefenseInfo();
    const auto draw = [&](float from, int cells) {
        const int offset = chance(reach);
        return float(std::clamp(int(from) + (chance(2) ? offset : -offset), 1, cells - 2));
    };
    for (int i = 0; i < tries; ++i) {
        const Point cell{draw(home.x, ground.columns()), draw(home.y, ground.rows())};
        if (cell == here || ground.GetCellValue(int(cell.x), int(cell.y)) >= DefenseInfo::Wall) continue;
        m_paths.walkToCell(node, cell);
        return;
    }
}

void GameAIManager::PetWalk() {
    constexpr int near = 3;
    for (auto [id, hero] : m_owner->GetHeroList()) {
        INode* pet = hero->companion ? hero->companion->GetNode() : nullptr;
        if (!pet || !hero->GetNode()) continue;
        const Point master = m_paths.cellOf(hero->GetNode()), here = m_paths.cellOf(pet);
        if (pet->IsMoving()) {
            if (wholeDistance(here, master) >= wholeDistance(actions().GetMoveTargetCellId(pet), master))
                continue;
            actions().ClearPath(pet);
            actions().Stop(pet);
        } else if (chance(2) == 0 && wholeDistance(here, master) > near) {
            m_paths.goNear(pet, master, chance(3) + 1);
        }
    }
}

// --- The goblin

namespace {

// Returns one end of the goblin's path beside the town. When the town opens, the path should be visible:
// clear of the buttons, and of a camera cut-out at the left.
Point goblinsEnd(const MapGrid& grid, bool far) {
    constexpr int column = 8, nearRow = 38, farRow = 52;
    return grid.GetMapPositionByCell(MainArea, column, far ? farRow : nearRow, CellPoint::Centre);
}

}  // namespace

void GameAIManager::npcGoblinWalk(float seconds) {
    constexpr float rest = 1;
    if (gameState() != StateMainCity) return;
    const bool wanted = HomeNews::waits(News::Goblin);
    if (!m_goblin) {
        if (!wanted) return;
        m_goblin = m_scene->CreateNPC(TownWalkers::Figure, goblinsEnd(m_scene->map()->grid(), false));
        actions().RegisterRole(m_goblin);
        m_goblinGoesFar = false;  // sends him to the other end first
        SceneManager::GetInstance()->GetSelfScene()->UpdateNpcGoblin();
        nextGoblinPoint();
        return goblinArrived();
    }
    if (!wanted) {
        m_scene->DeleteNPC(m_goblin);
        m_goblin = nullptr;
        return;
    }
    if (Screens::isShown("GuideFrameGoblin") || m_goblin->IsMoving()) return;
    if (!m_goblinRests) {
        actions().PlayAction(m_goblin, ActionAttack, Facing::UpLeft);
        m_goblinRests = true;
        m_goblinRested = 0;
    } else if (m_goblinRested < rest) {
        m_goblinRested += seconds;
    } else {
        nextGoblinPoint();
    }
}

void GameAIManager::nextGoblinPoint() {
    m_goblinGoesFar = !m_goblinGoesFar;
    m_goblinRests = false;
    const Point at = goblinsEnd(m_scene->map()->grid(), m_goblinGoesFar);
    actions().AddMovePoint(m_goblin, at.x, at.y);
}

void GameAIManager::StopNpcGoblinMove() {
    if (!m_goblin || !m_goblin->IsMoving()) return;
    actions().ClearPath(m_goblin);
    actions().Stop(m_goblin);
    m_goblinRests = false;
}

void GameAIManager::ContinueNpcGoblinMove() {
    if (m_goblin && !m_goblin->IsMoving()) nextGoblinPoint();
}

void InstallLife() {
    StageHub::get().ai.listen([](float seconds) { GameAIManager::Instance()->AI(seconds); });
    onStateSwitch([](const GameStateInfo& from, const GameStateInfo& to) {
        GameAIManager* life = GameAIManager::Instance();
        if (to.state == StateGuildDomain) life->setCurrHome(nullptr);
        if (to.state != StateMainCity) return;
        GetMainPlayer()->ShowStationedHeroes();
        life->setCurrHome(GetMainPlayer());
        if (from.state == StateLoading) life->initNPC();
    });
}
