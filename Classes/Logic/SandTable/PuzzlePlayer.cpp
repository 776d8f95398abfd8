#include "Classes/Logic/SandTable/PuzzlePlayer.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/scene/Scheduler.h"

PuzzlePlayer* GetPuzzlePlayer() { return PuzzlePlayer::Instance(); }

PuzzlePlayer* PuzzlePlayer::Instance() {
    static auto* player = new PuzzlePlayer;
    return player;
}

PuzzlePlayer::PuzzlePlayer() : GridMapOwner(OwnerKind::SandTable, SceneKind::SandTable, TeamSandTable) {
    const auto loadsOrFree = [this] { return m_state == Loads || CanMsgExcute(); };
    m_cache.on<MSG_RESP_SP_INFO>(
        PlayerMsgCache::Last, [=, this] { return m_state == Idle || loadsOrFree(); },
        [this](auto& m) { Server_RespSandTableInfo(m); },
        [this](auto& m) { m_recovery = float(m.recovery); });
    m_cache.on<MSG_RESP_SANDTABLEBUILDINFO>(PlayerMsgCache::Last, loadsOrFree,
                                            [this](auto& m) { take(m_resources, m, Resources); });
    // Fields that have become free can now show a surprise or a chest.
    const auto showMarks = [this] {
        if (m_state == Runs) m_events.UpdateAdvancedEvent();
    };
    m_cache.on<MSG_RESP_SANDTABLEVENT>(PlayerMsgCache::Last, loadsOrFree, [=, this](auto& m) {
        take(m_finds, m, Events);
        showMarks();
    });
    m_cache.on<MSG_RESP_SANDTABLEECTYPE>(PlayerMsgCache::Last, loadsOrFree, [=, this](auto& m) {
        take(m_monsters, m, Monsters);
        showMarks();
    });
    listenForGathering();
    m_events.Clear();
    m_events.listen(m_cache);
}

// Declared in Player.h.
bool Player::GoToPuzzle() {
    constexpr uint16_t enterSound = 1052;
    if (!CheckName() || !CheckBattlePower(StaticDB_ST::Instance()->GetSTPowerLimit())) return false;
    if (GetBattleRequest()) return false;  // the player waits for a battle
    enterState(StateSandTable);
    RequesCompleteActiveTask(TaskToVisitSandTable);
    AudioManager::Instance()->PlayEffect(enterSound);
    // The smithy's fire would go on burning while the town's map falls apart. It is shown again when the
    // player comes home.
    SceneManager::GetInstance()->GetSelfScene()->SetBuilding78Visible(false);
    return true;
}

// --- Opening and closing the map

void PuzzlePlayer::OnEnterForeground() {
    if (m_state == Idle || (m_state == InBackground && m_cutOff)) {
        m_cutOff = false;
        m_state = Loads;
        m_toLoad.clear();
        for (int step = Tables; step < LoadEnds; ++step) m_toLoad.push_back(LoadSetup(step));
        engine::Scheduler::schedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    } else if (m_state == InBackground) {
        m_state = Runs;
        if (m_levelShow) PlayUpgradeSTL();  // continues with the fields that weren't shown yet
        for (auto& [cell, field] : m_fields) field->UpdateBubble();
        if (!m_levelShow) m_events.UpdateAdvancedEvent();
        load(Screen);
        areaChanged(AreaAtOnce);
        update(0);
    }
}

void PuzzlePlayer::OnEnterBackground() {
    if (m_state == Idle) return;
    if (m_state == Loads) m_cutOff = true;
    stopFrames();
    ClearMovePath();
    m_state = InBackground;
    for (const char* screen : {"STMainFrame", "STAlertFrame"}) Screens::close(screen, false);
}

void PuzzlePlayer::OnExit() {
    if (m_state == Idle) return;
    stopFrames();
    m_sweep = Rests;
    leaveMap();
    for (auto& [cell, field] : m_fields) field->OnExit();
    m_revealed.clear();
    m_levelShow = m_sharedRevealed = false;
    m_puzzlesComing = 0;
    m_table = 0;  // an update may bring other tables before the next visit
    m_state = Idle;
}

void PuzzlePlayer::stopFrames() {
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::showFrame));
}

void PuzzlePlayer::ReturnHome() {
    Screens::close("STMainFrame", false);
    if (GameLogic::Instance()->GetState() != StateSandTable) return;
    OnExit();
    GameLogic::Instance()->SetGameState(StateMainCity);
    GameAIManager::Instance()->setCurrHome(GetMainPlayer());
}

void PuzzlePlayer::Clear() {
    OnExit();
    m_cache.Clear();
    m_fields.clear();
    static_cast<SandTableProgress&>(*this) = {};
    m_levelKnown = m_asked = m_figureChanged = false;
    m_recovery = m_sharedSeconds = 0;
    m_resources = {};
    m_finds = {};
    m_monsters = {};
    m_shared.clear();
    m_owners.clear();
    m_events.Clear();
    setHeroCell(0);
}

void PuzzlePlayer::passTime(float seconds) {
    countDown(m_recovery, seconds);
    m_events.update(seconds);
    m_sharedSeconds += seconds;
    const int whole = int(m_sharedSeconds);
    m_sharedSeconds -= float(whole);
    for (auto& [cell, record] : m_shared) record.seconds += whole;
    for (auto& [cell, field] : m_fields) field->Update(seconds);
}

void PuzzlePlayer::update(float seconds) {
    GridMapOwner::update(seconds);
    if (m_state == Runs) sweep();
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
            if (!std::exchange(m_asked, true)) askForProgress();
            RequestSandTablePvpField(TableOpens);
            return true;
        case FirstPuzzles: addPuzzles(0, firstLevel); return true;
        case MorePuzzles:
            if (m_levelKnown)
                addPuzzles(firstLevel + 1, level);
            else
                askForProgress();  // again if the answer is lost, since the player can't leave yet
            return m_levelKnown;
        case Resources:
            if (m_puzzlesComing) return false;
            sync(SandTableField::Resource, m_resources.fields, m_resources.count,
                 &SandTableField::SyncSandTableBuild);
            return true;
        case SharedFields: syncShared(); return true;
        case Events:
            sync(SandTableField::Event, m_finds.events, m_finds.count, &SandTableField::SyncSandTableEvent);
            return true;
        case Monsters:
            sync(SandTableField::Monster, m_monsters.teams, m_monsters.count,
                 &SandTableField::SyncSandTableEctype);
            return true;
        case Houses:
            for (auto& [cell, field] : m_fields)
                if (field->IsFunc()) field->SyncSandTableFunc();
            return true;
        case Figure: placeFigure(); return true;
        case Screen:
            if (!m_levelShow) Screens::show("STMainFrame");
            return true;
        case LoadEnds: return true;
    }
    return true;
}

void PuzzlePlayer::askForProgress() {
    if (m_progressAsked.take()) RequestSandTableInfo(StaticDB_ST::Instance()->bossVersion());
}

void PuzzlePlayer::loaded() {
    engine::Scheduler::unschedule(engine::bind(this, &PuzzlePlayer::loadFrame));
    enterMap();
    m_events.UpdateAdvancedEvent();
    areaChanged(AreaGrows);
    update(0);
}

void PuzzlePlayer::addPuzzles(int fromLevel, int toLevel) {
    std::vector<PuzzleScene::Puzzle> puzzles;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        const T_STL_PLOT* plot = StaticDB_ST::Instance()->GetSTLPlotInfo(cell);
        if (!plot || !plot->ImgId || plot->NeedLv < fromLevel || plot->NeedLv > toLevel) continue;
        openField(cell);
        puzzles.push_back({.block = cell, .pieces = plot->ImgId, .disabled = true});
    }
    PuzzleScene* map = scene();
    if (!map || puzzles.empty()) return;
    ++m_puzzlesComing;
    map->AddPuzzle_Batch(puzzles,
                         engine::bind(this, [this] { m_puzzlesComing = std::max(m_puzzlesComing - 1, 0); }));
}

SandTableField& PuzzlePlayer::openField(int cell) {
    std::unique_ptr<SandTableField>& field = m_fields[cell];
    if (!field) field = std::make_unique<SandTableField>(cell);
    return *field;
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
void PuzzlePlayer::take(List& list, const List& news, LoadSetup step) {
    list = news;
    if (m_state == Runs)
        load(step);
    else
        loadAgain(step);
}

void PuzzlePlayer::loadAgain(LoadSetup step) {
    if (std::find(m_toLoad.begin(), m_toLoad.end(), step) == m_toLoad.end()) m_toLoad.push_front(step);
}

// --- Messages of the server

void PuzzlePlayer::Server_RespSandTableInfo(const MSG_RESP_SP_INFO& m) {
    exp = std::max(m.exp, 0);
    staminaPurchases = m.purchases;
    SetSp(m.stamina);
    GetMainPlayer()->SetBlueEssence(m.blueEssence);
    GetMainPlayer()->SetRedEssence(m.redEssence);
    setHeroCell(m.cell);
    moveFigure();
    const auto reached = uint8_t(StaticDB_ST::Instance()->GetSandTableLvl(exp));
    if (m_state == Runs && m_levelKnown)
        raiseLevel(reached);
    else
        level = reached;
    m_levelKnown = true;
    m_progressAsked.release();
    infoChanged();
}

void PuzzlePlayer::Server_RespSetHeroLineup() {
    m_figureChanged = m_state != Idle;
    update(0);
}

// --- Stamina

void PuzzlePlayer::SetSp(int value) {
    const auto before = std::exchange(stamina, uint16_t(std::clamp(value, 0, 0xffff)));
    if (stamina != before) areaChanged(stamina < before ? AreaAtOnce : AreaGrows);
}

void PuzzlePlayer::spendStamina() {
    SetSp(stamina - 1);
    infoChanged();
}

void PuzzlePlayer::BuySp() {
    constexpr int most = 3999;  // with more stamina the player can't buy any
    constexpr uint32_t textNotToday = 34355;
    const T_STL_LevelExp* row = StaticDB_ST::Instance()->GetSTLvlInfo(level);
    if (!IsOperateable() || !row) return;
    if (stamina > most) return say(Texts::StaminaFull);
    if (!playerItemUse->CanUseItem(StaminaItem) && staminaPurchases >= row->BuySP) return say(textNotToday);
    constexpr FormBase* noScreen = nullptr;
    FunctionHelp::WantToDo(HelpSandTable, noScreen);
}

// --- Fields

SandTableField* PuzzlePlayer::GetField(int cell) const {
    auto field = m_fields.find(cell);
    return field == m_fields.end() ? nullptr : field->second.get();
}

void PuzzlePlayer::selectionChanged(GameObject* from, GameObject* to) {
    if (from) static_cast<SandTableField*>(from)->ClearSelected();
    if (to) static_cast<SandTableField*>(to)->SetSelected();
    SandTableField::offersChanged();
}

// --- Installation

const SandTableProgress& sandTableProgress() { return *PuzzlePlayer::Instance(); }

void InstallSandTable() {
    PuzzlePlayer* player = PuzzlePlayer::Instance();
    Owners::on(OwnerKind::SandTable, player);
    PlayerHub::on(PlayerHub::Clear::SandTable, [player] { player->Clear(); });
    PlayerHub::on(PlayerHub::Daily::SandTable, [player] { player->staminaPurchases = 0; });
    PlayerHub::onRefreshUI([player](float seconds) { player->passTime(seconds); });
    CHeroTeamMgr::changed.listen([player](EType_Team kind) {
        if (kind == TeamSandTable) player->Server_RespSetHeroLineup();
    });
    Shortcuts::on("Player::GoToPuzzle", [](const ScreenTarget&) { return GetMainPlayer()->GoToPuzzle(); });
    InstallSandTableBattles();
    SceneHub::get().fields[StateSandTable] = [player](int block) { player->PickUpMapCell(block); };
    GameLogic::sandTableShown.listen([player] {
        // A new login may have begun during the transition to this map.
        if (GameLogic::Instance()->GetState() >= StateMainCity) player->OnEnterForeground();
    });
    // In other states, such as battles, the map waits, but not in those of `goesOn`. When the player comes
    // home, `ResetAll` closes it.
    GameLogic::onSwitch([player](const GameStateInfo& from, const GameStateInfo& to) {
        constexpr E_Game_State goesOn[] = {StateMainCity, StateGuildDomain, StateUnchartedMap,
                                           StateTeamDefend};
        if (from.state == StateSandTable && !std::ranges::count(goesOn, to.state))
            player->OnEnterBackground();
    });
}
