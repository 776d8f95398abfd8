#include "Classes/Logic/Uncharted/UnchartedPlayer.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "engine/scene/Scheduler.h"

namespace {

// Ids of the nodes on fields. Monsters have three looks, whose ids follow each other.
constexpr int MonsterLook = 1849, MonsterLooks = 3, BossLook = 1841, BossGlow = 20159, ExitLook = 20619;
constexpr int Waits = 11;  // the status in which monsters and bosses are shown

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
StaticDB_Uncharted& tables() { return *StaticDB_Uncharted::Instance(); }

// Return null if the map isn't loaded. `shownMap` also returns null while another map is shown.
PuzzleScene* loadedMap() { return SceneManager::GetInstance()->FindScene<PuzzleScene>(SceneKind::Uncharted); }
PuzzleScene* shownMap() {
    return GameLogic::Instance()->GetState() == StateUnchartedMap ? loadedMap() : nullptr;
}

}  // namespace

// --- Fields

UnchartedField::UnchartedField(int cell) : GridField(ObjectUnchartedField, cell) {
    const T_UNC_PLOT* plot = lands().GetPlotInfo(cell);
    if (!plot || !plot->Type || !plot->ImgId) return;
    m_kind = Plain;
    if (plot->Type == SpecialPlot) m_kind = Special;
    if (plot->Type == ExitPlot && !lands().isLastFloor()) m_kind = Exit;
}

void UnchartedField::SetCanReach(bool reachable) {
    const bool hasChanged = reachable != m_reachable;
    m_reachable = reachable;
    PuzzleScene* map = hasChanged ? shownMap() : nullptr;
    if (map) map->SetPuzzleStatus(cell(), !reachable);
}

void UnchartedField::show(int node, int status) {
    if (PuzzleScene* map = shownMap())
        map->AddBuilding({.block = cell(), .node = node, .status = status, .record = this},
                         PuzzleScene::AtOnce);
}

void UnchartedField::remove() {
    PuzzleScene* map = loadedMap();
    if (map && GetNode()) map->RemoveBuilding(this);
}

UnchartedField::Kind UnchartedField::currentKind() const {
    if (lands().GetMonster(cell())) return Monster;
    if (lands().hasBoss(cell())) return Boss;
    return m_kind == Monster || m_kind == Boss ? Plain : m_kind;
}

void UnchartedField::SyncUnchartedFieldMonster() {
    const Kind now = currentKind();
    const bool needsPicture = now == Monster || now == Boss;
    if (now == m_kind && (GetNode() || !needsPicture)) return;
    if (now == Plain) {
        for (const char* screen : {"UNC_MonsterFrame", "UNC_BossFrame"}) Screens::close(screen, false);
        if (UnchartedPlayer::Instance()->GetPickedObject() == this) UnchartedPlayer::foesGone();
    }
    remove();
    m_kind = now;
    if (now == Monster) show(MonsterLook + tables().GetPlotArea(uint16_t(cell())) % MonsterLooks, Waits);
    if (now == Boss) {
        show(BossLook, Waits);
        showGlow();
    }
}

// Shows a glow behind the boss. Its look changes with floors 4 and 7.
void UnchartedField::showGlow() {
    constexpr int floorsOfALook = 3, looks = 3, behind = -1;
    INode* glow = GetNode() && !g_bLowConfig ? NodeManager::GetInstance()->GetNode(BossGlow) : nullptr;
    if (!glow) return;
    glow->PlayWithoutMap();
    glow->Play(std::clamp((lands().floor() - 1) / floorsOfALook, 0, looks - 1));
    GetNode()->CustomAddNode(glow, behind, BossGlow);
}

void UnchartedField::SyncUnchartedFieldFunc() {
    if (m_kind == Exit && !GetNode()) show(ExitLook, 0);
}

void UnchartedField::open() const {
    if (m_kind == Monster) Screens::show("UNC_MonsterFrame", {.id = cell()});
    if (m_kind == Boss) Screens::show("UNC_BossFrame", {.id = cell()});
    if (m_kind == Exit) UnchartedPlayer::exitReached();
}

// --- The player

UnchartedPlayer* UnchartedPlayer::Instance() {
    static auto* player = new UnchartedPlayer;
    return player;
}

UnchartedPlayer::UnchartedPlayer() : GridMapOwner(OwnerKind::Uncharted, SceneKind::Uncharted, TeamUncharted) {
    const auto isFree = [this] { return CanMsgExcute(); };
    const auto isFreeOrAway = [this] { return m_state == Idle || CanMsgExcute(); };
    m_cache.on<MSG_RESP_UNCHARTED_SYNC_MAPINFO>(
        PlayerMsgCache::All, isFreeOrAway,
        [this](auto& m) {
            // A new floor is loaded as a whole, when the clouds have closed.
            if (lands().hasNewFloor()) return;
            if (m.kind == m.OnlySp)
                SetSp(lands().GetSp());
            else
                readFloor();
        },
        [](auto& m) { lands().Server_RespUnchartedSycnMapinfo(m); });
    m_cache.on<MSG_RESP_UNCHARTED_REFRESH>(
        PlayerMsgCache::Last, isFreeOrAway,
        [this](auto& m) {
            // The server has refused: the hero returns to his cell on the server.
            if (m.result != UnchartedDone) readFloor();
        },
        [](auto& m) { lands().Server_RespUnchartedRefresh(m); });
    m_cache.on<MSG_RESP_UNCHARTED_SEASON_REWARD>(
        PlayerMsgCache::Last, isFree,
        [](auto& m) {
            if (m.result == UnchartedDone) seasonRewarded();
        },
        [](auto& m) { lands().Server_RespUnchartedSeasonReward(m); });
    CHeroTeamMgr::Instance()->modes.unchartedSaved = [this](const auto&) { m_figureChanged = true; };
}

UnchartedField* UnchartedPlayer::GetField(int cell) const {
    const auto field = m_fields.find(cell);
    return field == m_fields.end() ? nullptr : field->second.get();
}

// --- Opening and closing the map

void UnchartedPlayer::OnEnterForeground() {
    if (m_state == Idle) return startLoading();
    if (m_state != InBackground) return;
    if (m_step < LoadEnds) return goOnLoading();
    m_state = Runs;
    readFloor();
    Screens::show("UNC_MainFrame");
    update(0);
}

void UnchartedPlayer::OnEnterBackground() {
    if (m_state == Idle) return;
    stopLoading();
    ClearMovePath();
    m_state = InBackground;
    Screens::close("UNC_MainFrame", false);
}

void UnchartedPlayer::ChangeFloor() {
    clearFloor();
    startLoading();
}

void UnchartedPlayer::clearFloor() {
    stopLoading();
    leaveMap();
    for (auto& [cell, field] : m_fields) {
        field->remove();
        if (scene()) scene()->RemovePuzzle(cell);
    }
    m_fields.clear();
    m_plotsCome = false;
    setHeroCell(0);
}

void UnchartedPlayer::ResetAll() {
    if (m_state == Idle) return;
    clearFloor();
    m_state = Idle;
    m_step = LoadEnds;
    m_table = 0;  // an update may bring other tables before the next visit
    m_sp = 0;
    m_cache.Clear();
}

void UnchartedPlayer::ReturnHome() {
    if (GameLogic::Instance()->GetState() != StateUnchartedMap) return;
    Screens::closeAll();
    GameLogic::Instance()->SetGameState(StateMainCity);
    GameAIManager::Instance()->setCurrHome(GetMainPlayer());
}

// --- Loading a floor, one step in each frame

void UnchartedPlayer::startLoading() {
    m_step = Tables;
    goOnLoading();
}

void UnchartedPlayer::goOnLoading() {
    m_state = Loads;
    engine::Scheduler::schedule(engine::bind(this, &UnchartedPlayer::loadFrame));
}

void UnchartedPlayer::stopLoading() {
    engine::Scheduler::unschedule(engine::bind(this, &UnchartedPlayer::loadFrame));
}

void UnchartedPlayer::loadFrame(float) {
    if (!load()) return;
    m_step = LoadSetup(m_step + 1);
    if (m_step == LoadEnds) loaded();
}

bool UnchartedPlayer::load() {
    switch (m_step) {
        case Tables: return tables().InitData(m_table);
        case Plots: addPlots(); return true;
        case Monsters:
            if (m_plotsCome) return false;
            syncMonsters();
            return true;
        case Figure:
            setHeroCell(lands().info().map.heroCell);
            m_sp = lands().GetSp();
            placeFigure();
            return true;
        case Screen: Screens::show("UNC_MainFrame"); return true;
        case LoadEnds: break;
    }
    return true;
}

void UnchartedPlayer::addPlots() {
    std::vector<PuzzleScene::Puzzle> puzzles;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        auto field = std::make_unique<UnchartedField>(cell);
        if (!field->IsActive()) continue;
        puzzles.push_back({.block = cell, .pieces = lands().GetPlotInfo(cell)->ImgId, .disabled = true});
        m_fields[cell] = std::move(field);
    }
    if (!scene() || puzzles.empty()) return;
    m_plotsCome = true;
    scene()->AddPuzzle_Batch(puzzles, engine::bind(this, [this] { m_plotsCome = false; }));
}

void UnchartedPlayer::syncMonsters() {
    for (auto& [cell, field] : m_fields) {
        field->SyncUnchartedFieldMonster();
        field->SyncUnchartedFieldFunc();
    }
}

void UnchartedPlayer::loaded() {
    stopLoading();
    enterMap();
    areaChanged(AreaAtOnce);
    Clouds::open();
    update(0);
}

// --- Data from `Player_Uncharted`

void UnchartedPlayer::readFloor() {
    if (m_state != Runs) return;
    SetSp(lands().GetSp());
    setHeroCell(lands().info().map.heroCell);
    moveFigure();
    areaChanged(AreaAtOnce);
    syncMonsters();
    infoChanged();
}

void UnchartedPlayer::SetSp(int sp) {
    if (m_state != Runs || sp == m_sp) return;
    areaChanged(sp > m_sp ? AreaGrows : AreaAtOnce);
    m_sp = sp;
    infoChanged();
}

// --- Walking

int UnchartedPlayer::stepsLeft() const { return m_sp / std::max(tables().GetMightLim()->MovAf, 1); }

void UnchartedPlayer::spendStamina() {
    m_sp = std::max(m_sp - tables().GetMightLim()->MovAf, 0);
    infoChanged();
}

void UnchartedPlayer::selectionChanged(GameObject*, GameObject*) { offersChanged(); }

void UnchartedPlayer::tellMove(int cell, int steps) { RequestUnchartedMove(cell, steps); }

void UnchartedPlayer::arrived(GameObject* field) {
    PlayerBase::PickUpGameObject(field);  // selects the field without drawing a path
    offersChanged();
    static_cast<UnchartedField*>(field)->open();
}

// --- Installation

// Declared in Expeditions.h.
UnchartedProgress unchartedProgress() { return {.isActive = lands().IsActive(), .stamina = lands().GetSp()}; }

void InstallUncharted() {
    UnchartedPlayer* player = UnchartedPlayer::Instance();
    Owners::on(OwnerKind::Uncharted, player);
    PlayerHub::on(PlayerHub::Clear::Uncharted, [player] {
        player->ResetAll();
        lands().Clear();
    });
    PlayerHub::on(PlayerHub::Tick::Uncharted, [](float seconds) { lands().Update(seconds); });
    Messages::on<MSG_RESP_UNCHARTED_INFO>([](auto& m) { lands().Server_RespUnchartedInfo(m); });
    Messages::on<UnchartedMonsters>([](auto& m) { lands().Server_RespUnchartedMonsterLineup(m); });
    InstallUnchartedBattles();
    Shortcuts::on("Player_Uncharted::GoToUncharted",
                  [](const ScreenTarget&) { return lands().GoToUncharted(); });
    SceneHub::get().fields[StateUnchartedMap] = [player](int cell) { player->PickUpMapCell(cell); };
    GameLogic::onSwitch([player](const GameStateInfo& from, const GameStateInfo& to) {
        if (to.state == StateUnchartedMap) player->OnEnterForeground();
        if (from.state == StateUnchartedMap && to.state != StateMainCity) player->OnEnterBackground();
    });
}
