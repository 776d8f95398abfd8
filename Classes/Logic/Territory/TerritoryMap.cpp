// The map of the war for territory: entering and leaving it, its forts, and the call to one of them.
#include <algorithm>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/FormatText.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scheduler.h"

using engine::formatText;

// --- Entering and leaving

void ConsortiaTerritoryMgr::GotoTerritoryWorld() {
    if (m_enterAsked.isTaken()) return;
    clearWar();
    m_enterAsked.take();
    OnTYEnterForeground();
    RequestTerritoryEnter();
}

void ConsortiaTerritoryMgr::clearWar() {
    // Ends loading, so that the loading screen can't stay open.
    if (m_mapState == Loading) {
        engine::Scheduler::unschedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
        Interlude::hide();
    }
    m_enterAsked.release();
    m_mapState = Outside;
    m_war = {};
    ++m_changes;
}

void ConsortiaTerritoryMgr::OnTYEnterForeground() {
    switch (m_mapState) {
        case Outside:
            Interlude::show();
            m_mapState = Loading;
            m_loadStep = ReadsMap;
            m_loadedTiles = 0;
            return engine::Scheduler::schedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
        case InBackground: m_mapState = OnMap; return Screens::showAgain("TerritoryFrame");
        case Over: clearWar(); return clearWatching();
        case Loading:
        case OnMap: return;
    }
}

void ConsortiaTerritoryMgr::OnTYEnterBackground() {
    if (m_mapState == OnMap) m_mapState = InBackground;
}

void ConsortiaTerritoryMgr::GotoTerritoryFormation() {
    clearWatching();
    OnTYEnterBackground();
    GameStateMgr::Instance()->PushGameState(StateTerritory);
}

void ConsortiaTerritoryMgr::ExitTerritory() {
    if (m_mapState == OnMap) {
        clearWatching();  // so that no battle opens over the next screen
        return RequestTerritoryExit();
    }
    if (m_mapState != Over) return;
    clearWar();
    clearWatching();
    m_mapState = Over;  // else `OnTYEnterForeground` would load the map again when the game state changes
    for (const char* screen : {"TerritoryRankFrame", "EventHelpFrame", "TerritoryFrame",
                               "TerritoryFormationFrame", "TerritoryBattleWatchFrame"})
        Screens::close(screen);
    const int state = GameLogic::Instance()->GetState();
    if (state == StateTerritory || state == StateTerritoryWatch)
        GameStateMgr::Instance()->PopGameState(state);
}

void ConsortiaTerritoryMgr::RespTerritoryEnter(const MSG_RESP_TERRITORY_ENTER& m) {
    m_enterAsked.release();
    if (!m.result) {
        m_war.enter = m;
        return;
    }
    clearWar();
    say(Texts::NotNow);
    City::refreshBar();
}

// --- Loading

// Does one step per frame, so that the loading screen keeps moving.
void ConsortiaTerritoryMgr::load(float) {
    // If the player has closed the loading screen, he doesn't enter the map any more.
    if (!Screens::isShown("InterludeFrame")) return clearWar();
    if (!loadStep()) return;
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
    m_mapState = OnMap;
    Interlude::hide();
    Screens::show("TerritoryFrame");
    for (int i = 0; i < MostLineups; ++i) CheckPets(i);
}

bool ConsortiaTerritoryMgr::loadStep() {
    switch (m_loadStep) {
        case ReadsMap:
            if (!m_war.enter.userId) return false;  // the server hasn't answered yet
            if (m_map.number != m_war.enter.map) m_map = Stronghold::read(m_war.enter.map);
            m_loadStep = LoadsTiles;
            return false;
        case LoadsTiles:
            if (m_loadedTiles < m_map.width * m_map.height) {
                engine::TextureCache::load(
                    m_map.tilePicture(m_loadedTiles / m_map.width, m_loadedTiles % m_map.width));
                ++m_loadedTiles;
            } else {
                m_loadStep = AwaitsLineups;
            }
            return false;
        case AwaitsLineups:
            if (!m_war.lineups.userId) return false;
            build();
            return true;
    }
    return false;
}

void ConsortiaTerritoryMgr::build() {
    m_phaseLeft = std::max(m_phaseLeft, 1.f);  // at least 1, so that `Update` notices the end of the phase
    m_war.round = 0;
    readRound();
    m_war.forts.clear();
    for (const T_Ty_FortData& fort : m_map.forts) m_war.forts[fort.id] = {.fort = fort.id};
    for (const TerritoryFort& fort : Message::entries(m_war.enter.forts, m_war.enter.fortCount))
        if (m_war.forts.contains(fort.fort)) m_war.forts[fort.fort] = fort;
    m_war.flags.clear();
    for (const TerritoryConsortia& guild : Message::entries(m_war.enter.guilds, m_war.enter.guildCount)) {
        if (m_war.forts.contains(guild.camp)) m_war.forts[guild.camp].holder = guild.guildId;
        giveFlag(guild.guildId);
    }
    m_war.flags[0] = Grey;  // guild 0 stands for forts without a holder
    for (int i = 0; i < MostLineups; ++i) updateStatus(i);
    ++m_changes;
}

// --- Guilds and forts

void ConsortiaTerritoryMgr::giveFlag(uint32_t guildId) {
    m_war.flags.emplace(guildId, TY_Flag(m_war.flags.size()));
}

const TerritoryConsortia* ConsortiaTerritoryMgr::GetTyConsortiaByID(uint32_t guildId) const {
    for (const auto& guild : Message::entries(m_war.enter.guilds, m_war.enter.guildCount))
        if (guild.guildId == guildId) return &guild;
    return nullptr;
}

const TerritoryConsortia* ConsortiaTerritoryMgr::GetTyConsortiaByCampFortID(int fort) const {
    for (const auto& guild : Message::entries(m_war.enter.guilds, m_war.enter.guildCount))
        if (guild.camp == fort) return &guild;
    return nullptr;
}

ConsortiaTerritoryMgr::TY_Flag ConsortiaTerritoryMgr::GetTyConsoritiaFlag(uint32_t guildId) const {
    const auto found = m_war.flags.find(guildId);
    return found == m_war.flags.end() ? Grey : found->second;
}

std::string ConsortiaTerritoryMgr::GetTyConsoritiaFlagRes(uint32_t guildId) const {
    constexpr const char* colours[] = {"green", "purple", "blue", "red", "gray"};  // by `TY_Flag`
    static_assert(std::size(colours) == Grey + 1);
    return formatText("ui/res/territory/flag_%s.png", colours[GetTyConsoritiaFlag(guildId)]);
}

const TerritoryFort* ConsortiaTerritoryMgr::GetTerritoryFort(int fort) const {
    const auto found = m_war.forts.find(fort);
    return found == m_war.forts.end() ? nullptr : &found->second;
}

bool ConsortiaTerritoryMgr::isOwn(int fort) const {
    const TerritoryFort* there = GetTerritoryFort(fort);
    return there && there->holder && there->holder == ownGuild();
}

// While a fort is fought over, only its holder and the attacking guild can go there.
bool ConsortiaTerritoryMgr::IsNeighbourFortCanGoTo(int fort) const {
    const TerritoryFort* there = GetTerritoryFort(fort);
    return there && (!there->isFought || isOwn(fort) || there->attacker == ownGuild());
}

void ConsortiaTerritoryMgr::RespTerritoryUpdateFort(const MSG_RESP_TERRITORY_UPDATE_FORT& m) {
    const TerritoryFort& fort = m.fort;
    if (!isMapLoaded() || !m_war.forts.contains(fort.fort)) return;
    m_war.forts[fort.fort] = fort;
    for (int i = 0; i < MostLineups; ++i)
        if (m_war.lineups.lineups[i].fort == fort.fort) updateStatus(i);
    if (!fort.isFought && fort.fort == m_watch.fort) noteWinner(fort.holder);
    ++m_changes;
    fortChanged(fort.fort);
}

// --- The call to a fort

bool ConsortiaTerritoryMgr::IsHaveTyRallyQualification() { return Guild::isManager(); }

void ConsortiaTerritoryMgr::MyRequestTerritoryRally(int fort) {
    constexpr uint8_t nowhere = 0;
    if (isWarOn() && fort) RequestTerritoryRally(fort == rally() ? nowhere : uint8_t(fort));
}

void ConsortiaTerritoryMgr::RespTerritoryRally(const MSG_RESP_TERRITORY_RALLY& m) {
    constexpr uint16_t callSound = 1049;
    if (!isMapLoaded() || m.result) return;
    if (m.fort && m.fort != m_war.enter.rally) AudioManager::Instance()->PlayEffect(callSound);
    m_war.enter.rally = m.fort;
    ++m_changes;
}

// --- The number of line-ups at the forts: shown for some seconds, or until a fight begins or ends there

const TerritoryFortLineups* ConsortiaTerritoryMgr::GetCheckFortInfo(int fort) const {
    const auto found = std::ranges::find(m_war.lineupCounts, fort, &TerritoryFortLineups::fort);
    return found == m_war.lineupCounts.end() ? nullptr : &*found;
}

void ConsortiaTerritoryMgr::RespTerritoryFortInfo(const MSG_RESP_TERRITORY_FORTINFO& m) {
    constexpr float shownFor = 5;  // seconds
    if (!isMapLoaded()) return;
    const auto forts = Message::entries(m.forts, m.count);
    m_war.lineupCounts.assign(forts.begin(), forts.end());
    m_war.countsLeft = shownFor;
    ++m_changes;
}

void ConsortiaTerritoryMgr::forgetOldCounts(float seconds) {
    if (m_war.countsLeft <= 0) return;
    m_war.countsLeft -= seconds;
    const size_t before = m_war.lineupCounts.size();
    if (m_war.countsLeft <= 0) m_war.lineupCounts.clear();
    std::erase_if(m_war.lineupCounts, [this](const TerritoryFortLineups& seen) {
        const TerritoryFort* fort = GetTerritoryFort(seen.fort);
        const bool wasFought = seen.attackers;
        return !fort || bool(fort->isFought) != wasFought;
    });
    if (m_war.lineupCounts.size() != before) ++m_changes;
}
