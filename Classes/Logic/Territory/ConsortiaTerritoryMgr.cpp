#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/PlayerHub.h"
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

namespace {

enum : uint32_t {
    TextTooLate = 101004,
    TextNotAllowed = 101018,
    TextEnrolled = 101019,
    TextArmyFell = 101028,
    TextArmyWon = 101029,
    TextArmyLeft = 101030
};

// Resets the war's data before each login.
struct TerritoryReset {
    void clear(bool) { ConsortiaTerritoryMgr::Instance()->Clear(); }
};
PerAccount<TerritoryReset> playerTerritory{PlayerHub::Clear::Territory};

}  // namespace

uint32_t ConsortiaTerritoryMgr::ownGuild() {
    return Guild::isMember() ? uint32_t(Guild::record().guildId) : 0;
}

ConsortiaTerritoryMgr* ConsortiaTerritoryMgr::Instance() {
    static auto manager = engine::Ptr<ConsortiaTerritoryMgr>::adopt(new ConsortiaTerritoryMgr);
    return manager;
}

void ConsortiaTerritoryMgr::Clear() {
    m_time = {};
    m_enrolled = false;
    m_phaseLeft = 0;
    m_rankKnown = false;
    m_ranked = 0;
    m_timeAsked.release();
    clearWorld();
    clearWatching();
    m_emptyPolls.clear();
}

// --- The timetable

bool ConsortiaTerritoryMgr::IsNeedReqTerritory() const {
    return !IsTerritoryInit() || m_phaseLeft <= 0 || m_time.phase == Enrols;
}

bool ConsortiaTerritoryMgr::IsHaveTyRallyQualification() { return Guild::isManager(); }

void ConsortiaTerritoryMgr::MyRequestTerritoryTime() {
    if (m_timeAsked.take()) RequestTerritoryTime();
}

void ConsortiaTerritoryMgr::Server_RespTerritoryTime(const MSG_RESP_TERRITORY_TIME& m) {
    m_timeAsked.release();
    m_time = m;
    m_phaseLeft = std::max(float(m_time.seconds), 1.f);
    m_enrolled &= m_time.phase == Enrols || m_time.phase == Closed;
}

void ConsortiaTerritoryMgr::MyRequestTerritoryEnroll(int slot) { RequestTerritoryEnroll(slot); }

void ConsortiaTerritoryMgr::Server_RespTerritoryEnroll(const MSG_RESP_TERRITORY_ENROLL& m) {
    using Answer = MSG_RESP_TERRITORY_ENROLL;
    m_enrolled |= m.result == Answer::Enrolled;
    switch (Answer::Result(m.result)) {
        case Answer::Enrolled: return say(TextEnrolled);
        case Answer::TooLate: return say(TextTooLate);
        case Answer::NotAllowed: return say(TextNotAllowed);
    }
}

void ConsortiaTerritoryMgr::MyRequestTerritoryReward() {
    if (m_time.reward) RequestTerritoryReward(m_time.reward);
}

void ConsortiaTerritoryMgr::Server_RespTerritoryReward(const MSG_RESP_TERRITORY_REWARD& m) {
    constexpr uint8_t lastKnown = 3;  // higher results show no message
    m_time.reward = 0;
    if (m.result <= lastKnown) say(m.result == m.Given ? Texts::PlaceHasPaid : Texts::NotNow);
}

void ConsortiaTerritoryMgr::CheckConsortiaRank() {
    if (!m_rankKnown) RequestTerritoryConsortiaRank(RankOpens, 0);
}

void ConsortiaTerritoryMgr::Server_RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& m) {
    m_rankKnown = true;
    if (m.result) return say(Texts::NotNow);
    m_ranked = m.total;
}

// --- Time

void ConsortiaTerritoryMgr::Update(float seconds) {
    if (!Guild::isMember() || !IsTerritoryInit()) return;
    if (m_phaseLeft > 0) {
        m_phaseLeft = std::max(m_phaseLeft - seconds, 0.f);
        if (m_phaseLeft <= 0 && Screens::isShown("ConsortiaActivityFrame")) MyRequestTerritoryTime();
    }
    if (!fights()) return;
    if (m_roundLeft <= 0)
        readRound();
    else if (m_roundLeft > seconds)
        m_roundLeft -= seconds;
    else if (m_round < Rounds)
        enterRound(m_round + 1, TerritoryRules::RoundSeconds);
    else {
        m_round = Rounds + 1;
        m_roundLeft = m_phaseLeft = 0;
        m_world = Over;
    }
    checkForts(seconds);
    poll(seconds);
}

// Computes the round: each lasts 20 minutes, and the phase as long as all of them.
void ConsortiaTerritoryMgr::readRound() {
    using TerritoryRules::RoundSeconds;
    const int seconds = int(m_phaseLeft);
    const int round = std::clamp(Rounds - seconds / RoundSeconds, 1, Rounds);
    const float left = float(seconds % RoundSeconds);
    if (m_round && round > m_round) return enterRound(round, left);
    m_round = round;
    m_roundLeft = left;
}

void ConsortiaTerritoryMgr::enterRound(int round, float seconds) {
    m_round = round;
    m_roundLeft = seconds;
    m_lineups.deadCount = 0;
    ++m_changes;
}

// --- Entering and leaving

void ConsortiaTerritoryMgr::GotoTerritoryWorld() {
    if (!m_enterAsked.take()) return;
    clearWorld();
    m_enterAsked.take();
    OnTYEnterForeground();
    RequestTerritoryEnter();
}

void ConsortiaTerritoryMgr::clearWorld() {
    // Ends loading, so that the loading screen can't stay open.
    if (m_world == Loading) {
        engine::Scheduler::unschedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
        Interlude::hide();
    }
    m_enterAsked.release();
    m_world = Outside;
    m_round = 0;
    m_roundLeft = 0;
    m_enter = {};
    m_lineups = {};
    m_pets = {};
    m_result = {};
    m_forts.clear();
    m_flags.clear();
    m_arrives = {};
    m_memberLineups.clear();
    m_paths = {};
    m_checked.clear();
    m_checkLeft = 0;
    ++m_changes;
}

void ConsortiaTerritoryMgr::OnTYEnterForeground() {
    if (m_world == Outside) {
        Interlude::show();
        m_world = Loading;
        m_step = m_tile = 0;
        engine::Scheduler::schedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
    } else if (m_world == InBackground) {
        m_world = OnMap;
        Screens::showAgain("TerritoryFrame");
    } else if (m_world == Over) {
        clearWorld();
        clearWatching();
    }
}

void ConsortiaTerritoryMgr::OnTYEnterBackground() {
    if (m_world == OnMap) m_world = InBackground;
}

void ConsortiaTerritoryMgr::GotoTerritoryFormation() {
    clearWatching();
    OnTYEnterBackground();
    GameStateMgr::Instance()->PushGameState(StateTerritory);
}

void ConsortiaTerritoryMgr::ExitTerritory() {
    if (m_world == OnMap) {
        // No battle may open over the next screen.
        clearWatching();
        return RequestTerritoryExit();
    }
    if (m_world != Over) return;
    clearWorld();
    clearWatching();
    m_world = Over;
    for (const char* screen : {"TerritoryRankFrame", "EventHelpFrame", "TerritoryFrame",
                               "TerritoryFormationFrame", "TerritoryBattleWatchFrame"})
        Screens::close(screen, false);
    const int state = GameLogic::Instance()->GetState();
    if (state == StateTerritory || state == StateTerritoryWatch)
        GameStateMgr::Instance()->PopGameState(state);
}

void ConsortiaTerritoryMgr::RespTerritoryEnter(const MSG_RESP_TERRITORY_ENTER& m) {
    m_enterAsked.release();
    if (!m.result) {
        m_enter = m;
        return;
    }
    clearWorld();
    say(Texts::NotNow);
    City::refreshBar();
}

// Does one step per frame, so that the loading screen keeps moving.
void ConsortiaTerritoryMgr::load(float) {
    // If the player has closed the loading screen, he doesn't enter the map any more.
    if (!Screens::isShown("InterludeFrame")) return clearWorld();
    if (!loadStep()) return;
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaTerritoryMgr::load));
    m_world = OnMap;
    Interlude::hide();
    Screens::show("TerritoryFrame");
    for (int i = 0; i < std::ssize(m_status); ++i) CheckPets(i);
}

// True when everything is loaded.
bool ConsortiaTerritoryMgr::loadStep() {
    enum { Map, Tiles, Data };
    switch (m_step) {
        case Map:
            if (!m_enter.userId) return false;
            if (m_map.number != m_enter.map) m_map = Stronghold::read(m_enter.map);
            ++m_step;
            return false;
        case Tiles:
            if (m_tile >= m_map.width * m_map.height) {
                ++m_step;
                return false;
            }
            engine::TextureCache::load(
                formatText(m_map.tileFile, m_tile / m_map.width, m_tile % m_map.width));
            ++m_tile;
            return false;
        case Data:
            if (!m_lineups.userId) return false;
            build();
            ++m_step;
            return true;
        default: return false;
    }
}

void ConsortiaTerritoryMgr::build() {
    m_phaseLeft = std::max(m_phaseLeft, 1.f);
    m_round = 0;
    readRound();
    m_forts.clear();
    for (const T_Ty_FortData& fort : m_map.forts) m_forts[fort.id] = {.fort = fort.id};
    for (const TerritoryFort& fort : Message::entries(m_enter.forts, m_enter.fortCount))
        if (m_forts.contains(fort.fort)) m_forts[fort.fort] = fort;
    m_flags.clear();
    for (const TerritoryConsortia& guild : Message::entries(m_enter.guilds, m_enter.guildCount)) {
        if (m_forts.contains(guild.camp)) m_forts[guild.camp].holder = guild.guildId;
        m_flags.emplace(guild.guildId, TY_Flag(m_flags.size()));
    }
    m_flags[0] = Grey;
    for (int i = 0; i < std::ssize(m_status); ++i) updateStatus(i);
    ++m_changes;
}

// --- The map

const TerritoryFort* ConsortiaTerritoryMgr::GetTerritoryFort(int fort) const {
    const auto found = m_forts.find(fort);
    return found == m_forts.end() ? nullptr : &found->second;
}

const TerritoryConsortia* ConsortiaTerritoryMgr::GetTyConsortiaByID(uint32_t guildId) const {
    for (const auto& guild : Message::entries(m_enter.guilds, m_enter.guildCount))
        if (guild.guildId == guildId) return &guild;
    return nullptr;
}

const TerritoryConsortia* ConsortiaTerritoryMgr::GetTyConsortiaByCampFortID(int fort) const {
    for (const auto& guild : Message::entries(m_enter.guilds, m_enter.guildCount))
        if (guild.camp == fort) return &guild;
    return nullptr;
}

ConsortiaTerritoryMgr::TY_Flag ConsortiaTerritoryMgr::GetTyConsoritiaFlag(uint32_t guildId) const {
    const auto found = m_flags.find(guildId);
    return found == m_flags.end() ? Grey : found->second;
}

std::string ConsortiaTerritoryMgr::flagPicture(TY_Flag flag) {
    constexpr const char* colours[] = {"green", "purple", "blue", "red", "gray"};
    static_assert(std::size(colours) == Grey + 1);
    return formatText("ui/res/territory/flag_%s.png", colours[flag]);
}

bool ConsortiaTerritoryMgr::isOwn(int fort) const {
    const TerritoryFort* there = GetTerritoryFort(fort);
    return there && there->holder && there->holder == ownGuild();
}

// While a fort is fought over, only its owner and the attacking guild can go there.
bool ConsortiaTerritoryMgr::IsNeighbourFortCanGoTo(int fort) const {
    const TerritoryFort* there = GetTerritoryFort(fort);
    return there && (!there->isFought || isOwn(fort) || there->attacker == ownGuild());
}

void ConsortiaTerritoryMgr::RespTerritoryUpdateFort(const MSG_RESP_TERRITORY_UPDATE_FORT& m) {
    const TerritoryFort fort = m.fort;
    if (!isOnMap() || !m_forts.contains(fort.fort)) return;
    m_forts[fort.fort] = fort;
    for (int i = 0; i < std::ssize(m_status); ++i)
        if (m_lineups.lineups[i].fort == fort.fort) updateStatus(i);
    if (!fort.isFought && fort.fort == m_watchedFort) {
        m_winner = fort.holder;
        if (m_nextIsAwaited) askForVideos();  // so that the player sees at once who has the fort
    }
    ++m_changes;
    fortChanged(fort.fort);
}

void ConsortiaTerritoryMgr::MyRequestTerritoryRally(int fort) {
    if (fights() && fort) RequestTerritoryRally(fort == rally() ? uint8_t(0) : uint8_t(fort));
}

void ConsortiaTerritoryMgr::RespTerritoryRally(const MSG_RESP_TERRITORY_RALLY& m) {
    if (!isOnMap() || m.result) return;
    constexpr int calls = 1049;  // sound
    if (m.fort && m.fort != m_enter.rally) AudioManager::Instance()->PlayEffect(calls);
    m_enter.rally = m.fort;
    ++m_changes;
}

// --- The end

std::vector<ConsortiaTerritoryMgr::Ranked> ConsortiaTerritoryMgr::SortBattleRank(
    std::span<const TerritoryConsortiaRanker> guilds) {
    const auto key = [](const Ranked& r) {
        return std::tuple(uint32_t(r.guild.forts), uint32_t(r.guild.score), uint32_t(r.guild.battlePower));
    };
    std::vector<Ranked> all;
    for (const TerritoryConsortiaRanker& guild : guilds) all.push_back({guild, 0});
    std::ranges::stable_sort(all, std::greater{}, key);
    for (size_t i = 1; i < all.size(); ++i)
        all[i].rank = key(all[i]) == key(all[i - 1]) ? all[i - 1].rank : int(i);
    return all;
}

// Keeps the guilds' flags, which the list of results shows.
void ConsortiaTerritoryMgr::RespTerritoryResult(const MSG_RESP_TERRITORY_RESULT& message) {
    auto flags = m_flags;
    if (flags.empty())  // the player wasn't on the map
        for (const TerritoryConsortiaRanker& guild : Message::entries(message.guilds, message.count))
            flags.emplace(guild.guildId, TY_Flag(flags.size()));
    clearWatching();
    clearWorld();
    m_round = Rounds + 1;
    m_world = Over;
    m_flags = flags;
    m_result = message;
}

void ConsortiaTerritoryMgr::RespTerritorySelfArmyStatus(const MSG_RESP_TERRITORY_SELFARMYSTATUS& m) {
    const int lineup = m.lineup + 1, left = m.left;
    std::string news;
    if (m.won == 1) news = formatText(GetTextInfo(TextArmyWon), lineup);
    if (!m.won)
        news = left > m.MostHeroes ? formatText(GetTextInfo(TextArmyFell), lineup)
                                   : formatText(GetTextInfo(TextArmyLeft), lineup, left);
    if (!news.empty()) armyNews(news);
}

void InstallTerritory() {
    ConsortiaTerritoryMgr* war = ConsortiaTerritoryMgr::Instance();
    GuildNews::left.listen([=] { war->Clear(); });
    GameStateMgr::onPop([=](int left, int entered) {
        const bool fromWar = left == StateTerritory || left == StateTerritoryWatch;
        if (fromWar && (entered == StateMainCity || entered == StateGuildDomain)) war->OnTYEnterForeground();
    });
}
