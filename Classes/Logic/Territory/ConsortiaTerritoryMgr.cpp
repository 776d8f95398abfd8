#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"

#include <algorithm>
#include <functional>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextTooLate = 101004, TextArmyFell = 101028, TextArmyWon = 101029, TextArmyLeft = 101030 };

// Resets the war's data before each login.
struct TerritoryReset {
    void clear(bool /*newUser*/) { ConsortiaTerritoryMgr::Instance()->Clear(); }
};
PerAccount<TerritoryReset> playerTerritory{PlayerHub::Clear::Territory};

// Returns the text about a line-up's battle; empty if `won` has an unknown value.
std::string newsOf(const MSG_RESP_TERRITORY_SELFARMYSTATUS& m) {
    const int lineup = m.lineup + 1;
    if (m.won == 1) return formatText(GetTextInfo(TextArmyWon), lineup);
    if (m.won) return "";
    if (m.left > m.MostLeft) return formatText(GetTextInfo(TextArmyFell), lineup);
    return formatText(GetTextInfo(TextArmyLeft), lineup, m.left);
}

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
    clearWar();
    clearWatching();
    m_missingBattles.clear();
}

// --- The timetable

bool ConsortiaTerritoryMgr::IsNeedReqTerritory() const {
    return !IsTerritoryInit() || m_phaseLeft <= 0 || m_time.phase == Enrols;
}

void ConsortiaTerritoryMgr::MyRequestTerritoryTime() {
    if (m_timeAsked.take()) RequestTerritoryTime();
}

void ConsortiaTerritoryMgr::Server_RespTerritoryTime(const MSG_RESP_TERRITORY_TIME& m) {
    m_timeAsked.release();
    m_time = m;
    // At least 1, so that `Update` notices the end of the phase.
    m_phaseLeft = std::max(float(m_time.seconds), 1.f);
    if (m_time.phase != Enrols && m_time.phase != Closed) m_enrolled = false;
}

void ConsortiaTerritoryMgr::MyRequestTerritoryEnroll(int slot) { RequestTerritoryEnroll(slot); }

void ConsortiaTerritoryMgr::Server_RespTerritoryEnroll(const MSG_RESP_TERRITORY_ENROLL& m) {
    using Answer = MSG_RESP_TERRITORY_ENROLL;
    switch (Answer::Result(m.result)) {
        case Answer::Enrolled: m_enrolled = true; return say(TextEnrolled);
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
    if (!m_rankKnown) RequestTerritoryConsortiaRank(TerritoryOpeningPage);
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
    if (!isWarOn()) return;
    countDownRound(seconds);
    forgetOldCounts(seconds);
    pollVideos(seconds);
}

void ConsortiaTerritoryMgr::countDownRound(float seconds) {
    if (m_war.roundLeft <= 0) {  // the player opened the map just between two rounds
        readRound();
    } else if (m_war.roundLeft > seconds) {
        m_war.roundLeft -= seconds;
    } else if (m_war.round < Rounds) {
        enterRound(m_war.round + 1, TerritoryRules::RoundSeconds);
    } else {
        m_phaseLeft = 0;
        endWar();
    }
}

// Each round lasts 20 minutes, and the phase as long as all of them.
void ConsortiaTerritoryMgr::readRound() {
    using TerritoryRules::RoundSeconds;
    const int phaseLeft = int(m_phaseLeft);
    const int round = std::clamp(Rounds - phaseLeft / RoundSeconds, 1, Rounds);
    const float roundLeft = float(phaseLeft % RoundSeconds);
    if (m_war.round && round > m_war.round) return enterRound(round, roundLeft);
    m_war.round = round;
    m_war.roundLeft = roundLeft;
}

// Begins a round while the player is on the map: the dead heroes live again.
void ConsortiaTerritoryMgr::enterRound(int round, float secondsLeft) {
    m_war.round = round;
    m_war.roundLeft = secondsLeft;
    m_war.lineups.deadCount = 0;
    ++m_changes;
}

// --- The end

void ConsortiaTerritoryMgr::endWar() {
    m_war.round = Rounds + 1;
    m_war.roundLeft = 0;
    m_mapState = Over;
}

std::vector<ConsortiaTerritoryMgr::Ranked> ConsortiaTerritoryMgr::SortBattleRank(
    std::span<const TerritoryConsortiaRanker> guilds) {
    const auto key = [](const Ranked& row) { return row.guild.rankKey(); };
    std::vector<Ranked> all;
    for (const TerritoryConsortiaRanker& guild : guilds) all.push_back({.guild = guild, .rank = 0});
    std::ranges::stable_sort(all, std::greater{}, key);
    for (size_t i = 1; i < all.size(); ++i)
        all[i].rank = key(all[i]) == key(all[i - 1]) ? all[i - 1].rank : int(i);
    return all;
}

void ConsortiaTerritoryMgr::RespTerritoryResult(const MSG_RESP_TERRITORY_RESULT& m) {
    const auto flags = m_war.flags;
    clearWatching();
    clearWar();
    endWar();
    // The list of results shows the flags that the guilds had on the map, if the player was there.
    m_war.flags = flags;
    if (m_war.flags.empty())
        for (const TerritoryConsortiaRanker& guild : Message::entries(m.guilds, m.count))
            giveFlag(guild.guildId);
    m_war.result = m;
}

void ConsortiaTerritoryMgr::RespTerritorySelfArmyStatus(const MSG_RESP_TERRITORY_SELFARMYSTATUS& m) {
    const std::string news = newsOf(m);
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
