#include "Classes/Logic/SandTable/PuzzlePlayer.h"

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Owner/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Base/Ways.h"
#include "engine/scene/Scheduler.h"

namespace {

constexpr float CameraSeconds = 0.5f;
constexpr int Narrator = 739;  // walks for a player without a line-up

struct MSG_REQUEST_SANDTABLEINFO {  // 2153
    MsgHead head;
    uint32_t sequence;
    int64_t user;
    uint16_t bossVersion;
    uint8_t spare[6];
};
static_assert(sizeof(MSG_REQUEST_SANDTABLEINFO) == 24);

struct MSG_REQUEST_SANDTABLEPVPFIELD {  // 2101
    MsgHead head;
    uint32_t sequence;
    uint8_t afterLevel, spare9[7];
    int64_t user;
    uint8_t spare24[128];
};
static_assert(sizeof(MSG_REQUEST_SANDTABLEPVPFIELD) == 152);

struct MSG_REQUEST_MOVEPLOTPOINT {  // 2127
    MsgHead head;
    uint32_t sequence;
    int32_t cell;
    uint32_t steps;
};

void RequestSandTableInfo() {
    auto m = request<MSG_REQUEST_SANDTABLEINFO>(2153);
    m.user = GetMainPlayer()->GetUserId();
    m.bossVersion = StaticDB_ST::Instance()->bossVersion();
    send(m);
}

void RequestSandTablePvpField(bool afterLevel) {
    auto m = request<MSG_REQUEST_SANDTABLEPVPFIELD>(2101);
    m.afterLevel = afterLevel;
    m.user = GetMainPlayer()->GetUserId();
    send(m);
}

// Whose look the figure has: one of the active line-up.
int figureOfTeam() {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    const HeroLineup* team = teams->GetTeam(TeamSandTable, teams->GetEnableTeamId(TeamSandTable));
    if (team)
        for (int32_t id : *team)
            if (const Hero* hero = id ? GetMainPlayer()->GetHeroById(uint32_t(id)) : nullptr)
                return hero->GetBaseID();
    return Narrator;
}

}  // namespace

PuzzlePlayer* GetPuzzlePlayer() { return PuzzlePlayer::Instance(); }

PuzzlePlayer* PuzzlePlayer::Instance() {
    static auto* player = new PuzzlePlayer;
    return player;
}

PuzzlePlayer::PuzzlePlayer() : GridMapOwner(OwnerKind::SandTable, SceneKind::SandTable) {
    const auto loadsOrFree = [this] { return m_state == Loads || CanMsgExcute(); };
    m_cache.on(
        2113, PlayerMsgCache::Last, [this] { return m_state == Idle || m_state == Loads || CanMsgExcute(); },
        [this](const Message& m) { Server_RespSandTableInfo(m); });
    m_cache.on(2116, PlayerMsgCache::Last, loadsOrFree,
               [this](const Message& m) { take(m_resources, m, Resources); });
    m_cache.on(2117, PlayerMsgCache::Last, loadsOrFree,
               [this](const Message& m) { take(m_events, m, Events); });
    m_cache.on(2118, PlayerMsgCache::Last, loadsOrFree,
               [this](const Message& m) { take(m_monsters, m, Monsters); });
    m_cache.on(2102, PlayerMsgCache::Last, loadsOrFree,
               [this](const Message& m) { take(m_shared, m, SharedFields); });
}

// --- The map comes and goes

void PuzzlePlayer::OnEnterForeground() {
    if (m_state == Idle || (m_state == InBackground && m_cutOff)) {
        m_cutOff = false;
        m_state = Loads;
        m_toLoad.clear();
        for (int step = Tables; step < LoadEnds; ++step) m_toLoad.push_back(LoadSetup(step));
        engine::Scheduler::schedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    } else if (m_state == InBackground) {
        m_state = Runs;
        areaChanged(AreaAtOnce);
        load(Screen);
        update(0);
    }
}

void PuzzlePlayer::OnEnterBackground() {
    if (m_state == Idle) return;
    m_cutOff = m_state != Runs;
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    ClearMovePath();
    m_state = InBackground;
    Screens::close("SandTableMainFrame", false);
}

void PuzzlePlayer::OnExit() {
    if (m_state == Idle) return;
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    ClearMovePath();
    stopArea();
    PlayerBase::PickUpGameObject(nullptr, false);
    removeFigure();
    for (auto& [cell, field] : m_fields) field->OnExit();
    m_fields.clear();
    m_toShow.clear();
    m_levelShow = false;
    m_puzzlesComing = 0;
    m_state = Idle;
}

void PuzzlePlayer::Clear() {
    OnExit();
    m_cache.Clear();
    static_cast<SandTableProgress&>(*this) = {};
    m_levelKnown = m_asked = false;
    m_recovery = 0;
    m_resources = {};
    m_events = {};
    m_monsters = {};
    m_shared = {};
    setHeroCell(0, false);
}

void PuzzlePlayer::update(float seconds) {
    countDown(m_recovery, seconds);
    if (m_state != Runs) return;
    updateArea();
    while (!m_cache.IsEmpty() && CanMsgExcute()) m_cache.ProcessMsg();
}

// --- Loading

void PuzzlePlayer::loadFrame(float) {
    if (m_toLoad.empty()) return loaded();
    const LoadSetup step = m_toLoad.front();
    if (load(step)) std::erase(m_toLoad, step);
}

bool PuzzlePlayer::load(LoadSetup step) {
    constexpr int firstLevel = 1;
    switch (step) {
        case Tables:
            if (!StaticDB_ST::Instance()->InitData(m_table)) return false;
            if (!std::exchange(m_asked, true)) RequestSandTableInfo();
            RequestSandTablePvpField(false);
            return true;
        case FirstPuzzles: addPuzzles(0, firstLevel); return true;
        case MorePuzzles:
            if (m_levelKnown) addPuzzles(firstLevel + 1, level);
            return m_levelKnown;
        case Resources:
            if (m_puzzlesComing) return false;
            sync(SandTableField::Resource, m_resources.fields, m_resources.count,
                 &SandTableField::SyncSandTableBuild);
            return true;
        case SharedFields:
            sync(SandTableField::Shared, m_shared.fields, m_shared.count,
                 &SandTableField::SyncSandTablePvpField);
            return true;
        case Events:
            sync(SandTableField::Event, m_events.events, m_events.count, &SandTableField::SyncSandTableEvent);
            return true;
        case Monsters:
            sync(SandTableField::Monster, m_monsters.teams, m_monsters.count,
                 &SandTableField::SyncSandTableEctype);
            return true;
        case Houses:
            for (auto& [cell, field] : m_fields)
                if (field->IsFunc()) field->SyncSandTableFunc();
            return true;
        case Figure: placeFigure(figureOfTeam()); return true;
        case Screen:
            if (!m_levelShow) Screens::show("SandTableMainFrame");
            return true;
        case LoadEnds: return true;
    }
    return true;
}

void PuzzlePlayer::loaded() {
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    m_state = Runs;
    GameAIManager::Instance()->setCurrHome(nullptr);
    if (PuzzleScene* map = scene()) {
        const engine::Point hero = map->GetCellPosition(GetHeroCellID());
        map->GetMapLayer()->CameraMoveTo(int(hero.x), int(hero.y), CameraSeconds);
    }
    m_region.ClearRegionInfo();
    for (const auto& [cell, field] : m_fields) m_region.AddPuzzle(cell, true);
    areaChanged(AreaGrows);
    update(0);
}

bool PuzzlePlayer::addPuzzles(int fromLevel, int toLevel) {
    std::vector<PuzzleScene::Puzzle> puzzles;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        const T_STL_PLOT* plot = StaticDB_ST::Instance()->GetSTLPlotInfo(cell);
        if (!plot || !plot->ImgId || plot->NeedLv < fromLevel || plot->NeedLv > toLevel) continue;
        if (!m_fields[cell]) m_fields[cell] = std::make_unique<SandTableField>(cell);
        puzzles.push_back({cell, plot->ImgId, true});
    }
    PuzzleScene* map = scene();
    if (!map || puzzles.empty()) return false;
    ++m_puzzlesComing;
    map->AddPuzzle_Batch(puzzles,
                         engine::bind(this, [this] { m_puzzlesComing = std::max(m_puzzlesComing - 1, 0); }));
    return true;
}

template <class Entry, size_t N>
void PuzzlePlayer::sync(SandTableField::Kind kind, const Entry (&list)[N], int count,
                        void (SandTableField::*tell)(const Entry*)) {
    const auto entries = Message::entries(list, count);
    for (auto& [cell, field] : m_fields) {
        if (field->GetType() != kind) continue;
        const auto entry = std::find_if(entries.begin(), entries.end(),
                                        [cell = cell](const Entry& e) { return e.cell == cell; });
        (field.get()->*tell)(entry == entries.end() ? nullptr : &*entry);
    }
}

template <class List>
void PuzzlePlayer::take(List& list, const Message& message, LoadSetup step) {
    list = message.as<List>();
    if (m_state == Runs)
        load(step);
    else
        loadAgain(step);
}

// What came after its step had its turn is done next.
void PuzzlePlayer::loadAgain(LoadSetup step) {
    if (std::find(m_toLoad.begin(), m_toLoad.end(), step) == m_toLoad.end()) m_toLoad.push_front(step);
}

// --- What the server tells

void PuzzlePlayer::Server_RespSandTableInfo(const Message& message) {
    const auto m = message.as<MSG_RESP_SP_INFO>();
    m_recovery = float(m.recovery);
    exp = m.exp;
    staminaPurchases = m.purchases;
    SetSp(m.stamina);
    GetMainPlayer()->SetBlueEssence(m.blueEssence);
    GetMainPlayer()->SetRedEssence(m.redEssence);
    setHeroCell(m.cell, m_state != Idle);
    const auto reached = uint8_t(StaticDB_ST::Instance()->GetSandTableLvl(exp));
    if (m_state == Runs && m_levelKnown)
        raiseLevel(reached);
    else
        level = reached;
    m_levelKnown = true;
}

void PuzzlePlayer::SetSp(int value) {
    const auto before = std::exchange(stamina, uint16_t(std::clamp(value, 0, 0xffff)));
    if (stamina != before) areaChanged(stamina < before ? AreaAtOnce : AreaGrows);
}

// --- A level higher

void PuzzlePlayer::raiseLevel(uint8_t to) {
    if (to <= level || !StaticDB_ST::Instance()->GetSTLvlInfo(to)) return;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
        if (const T_STL_PLOT* plot = StaticDB_ST::Instance()->GetSTLPlotInfo(cell);
            plot && plot->ImgId && plot->NeedLv > level && plot->NeedLv <= to)
            m_toShow.push_back(cell);
    level = to;
    m_levelShow = true;
    stopArea();
    // Without the news nobody would close it.
    if (Screens::get("STAlertFrame"))
        Screens::show("STAlertFrame", {.tab = to});
    else
        PlayUpgradeSTL();
}

void PuzzlePlayer::PlayUpgradeSTL() {
    if (!m_levelShow) return;
    Screens::close("SandTableMainFrame", false);
    showNext();
}

// The camera goes there, and the field appears.
void PuzzlePlayer::showNext() {
    PuzzleScene* map = scene();
    if (m_toShow.empty() || !map) {
        m_levelShow = false;
        m_toShow.clear();
        for (LoadSetup step : {Houses, Screen}) load(step);
        RequestSandTablePvpField(true);
        return areaChanged(AreaAtOnce);
    }
    constexpr float seconds = 0.4f;
    const int cell = m_toShow.front();
    m_toShow.pop_front();
    const engine::Point at = map->GetCellPosition(cell);
    map->GetMapLayer()->CameraMoveTo(int(at.x), int(at.y), seconds);
    m_fields[cell] = std::make_unique<SandTableField>(cell);
    m_region.AddPuzzle(cell, true);
    map->AddPuzzle_Batch({{cell, StaticDB_ST::Instance()->GetSTLPlotInfo(cell)->ImgId, true}},
                         engine::bind(this, &PuzzlePlayer::showNext));
}

// --- The hero

SandTableField* PuzzlePlayer::GetField(int cell) const {
    auto field = m_fields.find(cell);
    return field == m_fields.end() ? nullptr : field->second.get();
}

int PuzzlePlayer::cellOf(const GameObject* field) const { return field->GetBaseID(); }

void PuzzlePlayer::selectionChanged(GameObject* from, GameObject* to) {
    if (from) static_cast<SandTableField*>(from)->ClearSelected();
    if (to) static_cast<SandTableField*>(to)->SetSelected();
}

void PuzzlePlayer::tellMove(int cell, int steps) {
    auto m = request<MSG_REQUEST_MOVEPLOTPOINT>(2127);
    m.cell = cell;
    m.steps = uint32_t(steps);
    send(m);
}

void PuzzlePlayer::arrived(GameObject* field) { static_cast<SandTableField*>(field)->OnArrived(); }

void PuzzlePlayer::areaFound(const std::vector<int>& cells, bool complete) {
    for (auto& [cell, field] : m_fields) {
        const bool found = std::find(cells.begin(), cells.end(), cell) != cells.end();
        if (found || complete) field->SetCanReach(found);
    }
}

// --- The front door

void InstallSandTable() {
    PuzzlePlayer* player = PuzzlePlayer::Instance();
    Owners::on(OwnerKind::SandTable, player);
    PlayerHub::on(PlayerHub::Clear::SandTable, [player] { player->Clear(); });
    PlayerHub::on(PlayerHub::Daily::SandTable, [player] { player->staminaPurchases = 0; });
    Ways::on("Player::GoToPuzzle", [](const ScreenTarget&) {
        // Without the table's screen nobody would find the way back.
        const char* screen = "SandTableMainFrame";
        if (!Screens::get(screen)) return Screens::sayNotYet(screen), false;
        return GetMainPlayer()->GoToPuzzle();
    });
    SceneHub::get().fields[StateSandTable] = [player](int block) { player->PickUpMapCell(block); };
    // For a battle the map waits; whoever goes home or elsewhere closes it.
    GameLogic::onSwitch([player](const GameStateInfo& from, const GameStateInfo& to) {
        if (from.state != StateSandTable) return;
        constexpr int places[] = {StateMainCity, StateGuildDomain, StateUnchartedMap, StateTeamDefend};
        if (std::find(std::begin(places), std::end(places), to.state) == std::end(places))
            player->OnEnterBackground();
    });
}
