#include "Classes/Logic/scene/life/GameAIManager.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/Buildings.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"

using engine::Point;

namespace {

constexpr int CallsPerStep = 3;  // people are moved at each third call of `AI`

ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }
// Stops a unit, and clears the rest of its path.
void halt(INode* node) {
    actions().ClearPath(node);
    actions().Stop(node);
}

// Returns the distance between two cells, rounded down.
int wholeDistance(Point a, Point b) {
    const float x = std::trunc(a.x - b.x), y = std::trunc(a.y - b.y);
    return int(std::sqrt(x * x + y * y));
}

// Delays the animation of a standing figure by a random part of its length.
void breatheLater(INode* node) {
    NodePlayState* play = node ? node->GetPlayState() : nullptr;
    if (!play || !play->status) return;
    const float breath = play->delay * float(play->status->frameCount);  // seconds
    play->elapsed = -float(randomBelow(int(breath * 1000))) / 1000;
}

// Whether people don't move in this game state.
bool isWithoutWalkers(int state) {
    constexpr int quiet[] = {StateRaidReplay, StateArena, StateArenaReplay,      StateFriendRacing,
                             StateLayoutEdit, StateFlame, StateSandTableMonster, StateUnchartedMonster};
    return std::find(std::begin(quiet), std::end(quiet), state) != std::end(quiet);
}

bool IsSceneBattle(int state) { return gameState(state).battle == BattleKind::Scene; }

// Returns the scene that shows the player's own town or another one; null if there is none.
IScene* findScene(bool isOwnTown) {
    SceneManager* scenes = SceneManager::GetInstance();
    if (isOwnTown) return scenes->GetSelfScene();
    if (gameState() == StateLayoutEdit) return nullptr;
    return scenes->FindScene(gameState() == StateGuildDomain ? SceneKind::Guild : SceneKind::Battle);
}

// Returns one end of the goblin's path beside the town. When the town opens, the path should be visible:
// clear of the buttons, and of a camera cut-out at the left.
Point endOfGoblinsPath(const MapGrid& grid, bool isFarEnd) {
    constexpr int column = 8, nearRow = 38, farRow = 52;
    return grid.GetMapPositionByCell(MainArea, column, isFarEnd ? farRow : nearRow, CellPoint::Centre);
}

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
    const bool isOwnTown = m_owner->GetOwnerKind() == OwnerKind::Main;
    m_walkers = isOwnTown ? &m_ownTown : &m_otherTown;
    m_scene = dynamic_cast<BaseScene*>(findScene(isOwnTown));
    if (!m_scene || !m_scene->map()) {
        m_scene = nullptr;
        return;
    }
    m_paths.read(m_scene);
    m_walkers->setTown(m_owner, m_scene);
    if (!isOwnTown) initNPC();
    if (IsSceneBattle(gameState())) return startBattle();
    // All soldiers and heroes were placed at the same time. Without a delay, all would breathe in step.
    for (const Building* barracks : m_owner->GetSoldierBuildings())
        for (const Soldier* soldier : m_owner->GetSoldiersList(barracks->GetID()))
            breatheLater(soldier->GetNode());
    for (auto [id, hero] : m_owner->GetHeroList()) breatheLater(hero->GetNode());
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
    const float sinceLastStep = seconds * CallsPerStep;
    m_walkers->step(m_paths, int(sinceLastStep * 1000), movedBuilding);
    autoHero_WalkAI();
    PetWalk();
    movedBuilding = None;
    npcGoblinWalk(sinceLastStep);
}

// --- Soldiers

void GameAIManager::barrackTouched(const Building* barracks) {
    constexpr int duration = 2000;  // milliseconds
    for (const Soldier* soldier : GetMainPlayer()->GetSoldiersList(barracks->GetID())) {
        INode* node = soldier->GetNode();
        if (node && !node->IsMoving() && ActionPlayer::GetActionType(node) == ActionStand)
            actions().PlayAction(node, ActionCheer, Facing::Down, duration);
    }
}

void GameAIManager::autoWalkAI() {
    constexpr int calm = 6;  // the higher, the more seldom soldiers stroll
    const Building* moved = m_owner->GetBuilding(movedBuilding);
    for (const Building* barracks : m_owner->GetSoldierBuildings()) {
        const INode* home = barracks->GetNode();
        if (!home) continue;
        const auto& soldiers = m_owner->GetSoldiersList(barracks->GetID());
        for (const Soldier* soldier : soldiers) {
            INode* node = soldier->GetNode();
            if (!node) continue;
            if (moved && moved->GetNode()) {
                followBarracks(node, *barracks, *moved);
                continue;
            }
            if (node->IsMoving() || ActionPlayer::GetActionType(node) == ActionCheer) continue;
            const bool isInside = m_scene->map()->NodesIsOverlapped(node, home);
            if (!isInside || randomBelow(int(soldiers.size()) + calm) == 0) strollSoldier(node, *home);
        }
    }
}

// Called when the building `moved` was moved. Sends the soldier to a new cell around his barracks, since his
// path may be blocked. If his own barracks was moved, he stays only if he already stands in it. If another
// building was moved, he stays if he is in his barracks or on the cells of that building.
void GameAIManager::followBarracks(INode* soldier, const Building& barracks, const Building& moved) {
    const NormalMap* map = m_scene->map();
    const bool isInside = map->NodesIsOverlapped(soldier, barracks.GetNode());
    const bool isOwn = &moved == &barracks;
    const bool staysThere = isOwn ? isInside && !soldier->IsMoving()
                                  : isInside || map->NodesIsOverlapped(soldier, moved.GetNode());
    if (staysThere) return;
    halt(soldier);
    // So that the soldiers don't all start at the same time.
    constexpr int moment = 30;  // milliseconds
    actions().SetDelay(soldier, randomBelow(isOwn ? 10 : 3) * moment);
    strollSoldier(soldier, *barracks.GetNode());
}

// Sends a soldier to a random cell around his barracks. If no path leads to this cell, he goes straight to
// it.
void GameAIManager::strollSoldier(INode* soldier, const INode& barracks) {
    const Point cell = m_scene->map()->GetRandomCellByNode(&barracks);
    if (cell.x < 0 || cell == m_paths.cellOf(soldier)) return;
    if (m_paths.walkToCell(soldier, cell)) return;
    const Point at = m_scene->map()->grid().GetRandomPositionByCell(MainArea, int(cell.x), int(cell.y));
    actions().AddMovePoint(soldier, at.x, at.y);
}

// --- Heroes and their pets

void GameAIManager::autoHero_WalkAI() {
    const bool isTheirTurn = movedBuilding != None || randomBelow(3) == 0;
    if (!isTheirTurn) return;
    for (auto [id, hero] : m_owner->GetHeroList())
        if (hero->GetNode()) hero_walk(hero);
}

// Keeps a hero who hasn't recovered yet in the middle of his building.
void GameAIManager::updateDeadHeroPos(const Hero& hero) {
    const Building* site = m_owner->GetBuilding(hero.site);
    if (!site || !site->GetNode() || hero.GetNode()->IsMoving()) return;
    const Point at = actions().GetNodeCenteerPosition(site->GetNode());
    if (hero.GetNode()->getPosition() != at)
        m_scene->SetNodePosiont(hero.GetNode(), at.x, at.y, Facing::Down);
}

// Sends a hero to a free cell near his building if the building was moved, if he is too far from it, and
// otherwise now and then.
void GameAIManager::hero_walk(Hero* hero) {
    constexpr int calm = 4;    // three times out of four the hero stays where he is
    constexpr int around = 4;  // how far the hero goes from his building, in cells
    constexpr int tries = 5;
    if (hero->reviveTime > 0) return updateDeadHeroPos(*hero);
    const Building* site = m_owner->GetBuilding(hero->site);
    if (!site || !site->GetNode()) return;
    INode* node = hero->GetNode();
    const Point here = m_paths.cellOf(node), home{float(site->GetX()), float(site->GetY())};
    const int reach = int(float(site->GetBuildInfo()->Lattice1) * 0.5f + around);
    if (site->GetID() == movedBuilding) {
        halt(node);
    } else {
        const int action = ActionPlayer::GetActionType(node);
        if (node->IsMoving() || (action != ActionStand && action != ActionNone)) return;
        if (wholeDistance(here, home) <= reach && randomBelow(calm) != 0) return;
    }
    const DefenseInfo& ground = m_scene->GetDefenseInfo();
    // Returns a random column or row, but not the outermost ones.
    const auto drawNear = [&](float from, int count) {
        const int offset = randomBelow(reach);
        return float(std::clamp(int(from) + (randomBelow(2) ? offset : -offset), 1, count - 2));
    };
    for (int i = 0; i < tries; ++i) {
        const Point cell{drawNear(home.x, ground.columns()), drawNear(home.y, ground.rows())};
        if (cell == here || ground.GetCellValue(int(cell.x), int(cell.y)) >= DefenseInfo::Wall) continue;
        m_paths.walkToCell(node, cell);
        return;
    }
}

// Lets pets follow their heroes.
void GameAIManager::PetWalk() {
    constexpr int near = 3;  // cells
    for (auto [id, hero] : m_owner->GetHeroList()) {
        INode* pet = hero->companion ? hero->companion->GetNode() : nullptr;
        if (!pet || !hero->GetNode()) continue;
        const Point master = m_paths.cellOf(hero->GetNode()), here = m_paths.cellOf(pet);
        if (pet->IsMoving()) {
            const Point goal = actions().GetMoveTargetCellId(pet);
            const bool movesAway = wholeDistance(here, master) < wholeDistance(goal, master);
            if (!movesAway) continue;
            halt(pet);
        } else if (randomBelow(2) == 0 && wholeDistance(here, master) > near) {
            m_paths.goNear(pet, master, randomBelow(3) + 1);
        }
    }
}

// --- The goblin

void GameAIManager::npcGoblinWalk(float seconds) {
    constexpr float rest = 1;  // seconds
    if (gameState() != StateMainCity) return;
    const bool hasOffers = HomeNews::waits(News::Goblin);
    if (!m_goblin) {
        if (!hasOffers) return;
        // The goblin appears at the near end of his path, and then goes to the far end.
        m_goblinGoesFar = false;
        m_goblin = m_scene->CreateNPC(TownWalkers::Figure,
                                      endOfGoblinsPath(m_scene->map()->grid(), m_goblinGoesFar));
        actions().RegisterRole(m_goblin);
        SceneManager::GetInstance()->GetSelfScene()->UpdateNpcGoblin();
        nextGoblinPoint();
        return goblinArrived();
    }
    if (!hasOffers) {
        m_scene->DeleteNPC(m_goblin);
        m_goblin = nullptr;
        return;
    }
    if (Screens::isShown("GuideFrameGoblin") || m_goblin->IsMoving()) return;
    if (!m_goblinRests) {  // the goblin has just arrived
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
    const Point at = endOfGoblinsPath(m_scene->map()->grid(), m_goblinGoesFar);
    actions().AddMovePoint(m_goblin, at.x, at.y);
}

void GameAIManager::StopNpcGoblinMove() {
    if (!m_goblin || !m_goblin->IsMoving()) return;
    halt(m_goblin);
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
