#include "Classes/Logic/GuildBattle/GuildBattle.h"

#include <algorithm>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/LostSoldiers.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Random.h"

PerAccount<GuildBattle> playerGuildBattle{PlayerHub::Clear::GuildBattle};

namespace {

using Refusal = GuildBattleRefusal;

enum : uint32_t {
    TextGuildIsGone = 34245,
    TextNotRunning = 34601,
    TextNotQualified = 34602,
    TextNotThere = 44009,
    TextIsFought = 44013
};

constexpr int MostNewReports = 10;  // further reports aren't counted

int64_t me() { return GetMainPlayer()->GetUserId(); }

// Closes the screens of the season.
void closeScreens() {
    for (const char* screen :
         {"ConsortiaActivityFrame", "ConsortiaBattleFrame", "ConsortiaBattleMemberFrame"})
        Screens::close(screen, true);
}

// Returns why the player can't attack. `None`: he can, or the reason is unknown.
Refusal::CB_ERROR reasonOf(MSG_RESP_CONSORTIA_BATTLE::Result result) {
    using Answer = MSG_RESP_CONSORTIA_BATTLE;
    switch (result) {
        case Answer::Begins: break;
        case Answer::NotRunning: return Refusal::NotRunning;
        case Answer::GuildIsGone: return Refusal::GuildIsGone;
        case Answer::NotQualified: return Refusal::NotQualified;
        case Answer::TargetIsGone: return Refusal::TargetIsGone;
        case Answer::TargetIsHome: return Refusal::TargetIsHome;
        case Answer::NoAttackLeft: return Refusal::NoAttackLeft;
        case Answer::TargetIsFought: return Refusal::TargetIsFought;
    }
    return Refusal::None;
}

// Keeps only the user and the result of a refused record.
template <class Record>
Record answerOf(const Record& m) {
    if (!m.result) return m;
    Record refused{};
    refused.userId = m.userId;
    refused.result = m.result;
    return refused;
}

}  // namespace

void GuildBattle::clear(bool) {
    m_time = {};
    m_info = {};
    forgetLastSeason();
    m_left = m_notifyAt = 0;
    m_storage = 0;
    m_reports.clear();
    m_reportsBegin = false;
    m_newReports = m_townsHeld = m_townsLost = 0;
    for (RequestLock* asked : {&m_timeAsked, &m_infoAsked, &m_reportsAsked}) asked->release();
}

void GuildBattle::forgetLastSeason() {
    m_last = {};
    m_lastRanks.clear();
}

// --- Times

bool GuildBattle::IsConsortiaBattleInit() const { return m_time.userId && m_time.userId == me(); }

void GuildBattle::tick(float seconds) {
    if (!IsConsortiaBattleInit() || m_left <= m_notifyAt) return;
    m_left = std::max(m_left - seconds, m_notifyAt);
    if (m_left > 0) return;
    m_info = {};  // from now on nobody can be attacked
    if (m_left > m_notifyAt) return;
    m_time = {};
    forgetLastSeason();
    periodEnded();
}

void GuildBattle::MyRequestConsortiaBattleTime() {
    if (m_timeAsked.take()) RequestConsortiaBattleTime();
}

void GuildBattle::Server_RespConsortiaBattleTime(const MSG_RESP_CONSORTIA_BATTLE_TIME& message) {
    m_timeAsked.release();
    m_time = message;
    m_left = float(m_time.seconds);
    // How many seconds after the end the next times are requested. It differs, so that not all players send
    // the request at once.
    constexpr float least = 6, spread = 5;
    m_notifyAt = -(least + spread * engine::random01());
    if (!IsConsortiaBattleNotStart()) return;
    forgetLastSeason();
    MyRequestConsortiaBattleInfoInactive();
}

// --- Guilds that take part

bool GuildBattle::IsHaveCBQualification() const { return m_info.userId == me() && !m_info.result; }
bool GuildBattle::IsLastSeasonNoRanking() const {
    return !m_last.userId || m_last.result == m_last.NoRanking;
}
bool GuildBattle::IsLastSeasonHaveCBQualification() const { return m_last.userId == me() && !m_last.result; }

void GuildBattle::MyRequestConsortiaBattleInfo() {
    if (m_infoAsked.take()) RequestConsortiaBattleInfo();
}

void GuildBattle::Server_RespConsortiaBattleInfo(const MSG_RESP_CONSORTIA_BATTLE_INFO& message) {
    m_infoAsked.release();
    m_info = answerOf(message);
    if (m_info.result == Refusal::GuildIsGone) _handleCBError(Refusal::GuildIsGone);
}

const ConsortiaBattleOpponentConsortia* GuildBattle::opponent(uint32_t guildId) const {
    for (const auto& guild : m_info.opponents)
        if (guild.guildId && guild.guildId == guildId) return &guild;
    return nullptr;
}

bool GuildBattle::isBeaten(int64_t userId) const {
    return std::ranges::count(Message::entries(m_info.beaten, m_info.beatenCount), userId);
}

int GuildBattle::attacksMax() { return guildTables().guildBattlesMax(); }
int GuildBattle::attacksLeft() const { return std::max(attacksMax() - m_info.used, 0); }
bool GuildBattle::mayBuyAttacks() const {
    return IsConsortiaBattleValid() && m_info.used && playerItemUse->CanUseItem(ClubTicket);
}

uint32_t GuildBattle::refusal() const {
    if (!IsConsortiaBattleStart()) return TextNotRunning;
    if (!IsHaveCBQualification()) return TextNotQualified;
    return attacksLeft() ? 0 : Texts::OftenEnough;
}

std::vector<GuildBattle::Standing> GuildBattle::group() const {
    const bool runs = IsConsortiaBattleStart();
    if (!runs && !IsConsortiaBattleNotStart()) return {};
    std::vector<Standing> all;
    for (const auto& guild : runs ? m_info.opponents : m_last.opponents)
        if (guild.guildId) all.push_back({guild, 0});
    const MSG_RESP_CONSORTIAMYSELF& own = Guild::record();
    ConsortiaBattleOpponentConsortia mine{.guildId = uint32_t(own.guildId),
                                          .score = runs ? m_info.guildScore : m_last.guildScore,
                                          .battlePower = uint32_t(own.battlePower),
                                          .name = {},
                                          .banner = own.banner,
                                          .unused45 = {}};
    setText(mine.name, text(own.name));
    all.push_back({mine, 0});
    std::ranges::sort(all, std::greater{}, [](const Standing& s) {
        return std::tuple(s.guild.score, s.guild.battlePower, s.guild.guildId);
    });
    for (size_t i = 1; i < all.size(); ++i)
        all[i].place = all[i].guild.score == all[i - 1].guild.score ? all[i - 1].place : int(i);
    return all;
}

int GuildBattle::bonus() const {
    for (const Standing& standing : group())
        if (standing.guild.guildId == uint32_t(Guild::record().guildId))
            return standing.guild.score ? guildBattleBonus(size_t(standing.place)) : 0;
    return 0;
}

// --- The last season

void GuildBattle::MyRequestConsortiaBattleInfoInactive() {
    if (!Guild::isMember()) return;
    RequestConsortiaBattleInfoInactive();
    RequestConsortiaBattleRankInactive(uint32_t(Guild::record().guildId), OwnRankPage);
}

void GuildBattle::Server_RespConsortiaBattleInfoInactive(
    const MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE& message) {
    m_last = answerOf(message);
}

void GuildBattle::Server_RespConsortiaBattleRankInactive(const MSG_RESP_CONSORTIA_BATTLE_RANK& m) {
    if (m.result == Refusal::NotRunning) forgetLastSeason();
    if (m.result == Refusal::None && !GetLastSeasonRankInfo(m.guildId, m.page)) m_lastRanks.push_back(m);
}

std::span<const GuildBattleRank> GuildBattle::ranksOn(const MSG_RESP_CONSORTIA_BATTLE_RANK& page) {
    return Message::entries(page.ranks, page.total - page.page * page.RanksAPage);
}

const MSG_RESP_CONSORTIA_BATTLE_RANK* GuildBattle::GetSelfLastSeasonRankInfo() const {
    const MSG_RESP_CONSORTIA_BATTLE_RANK* first = nullptr;
    for (const auto& page : m_lastRanks) {
        if (page.guildId != uint32_t(Guild::record().guildId)) continue;
        if (!first) first = &page;
        for (const GuildBattleRank& rank : ranksOn(page))
            if (rank.userId == me()) return &page;
    }
    return first;
}

const MSG_RESP_CONSORTIA_BATTLE_RANK* GuildBattle::GetLastSeasonRankInfo(uint32_t guildId,
                                                                         uint8_t page) const {
    for (const auto& known : m_lastRanks)
        if (known.guildId == guildId && known.page == page) return &known;
    return nullptr;
}

// --- Rewards and reports

// Requests the player's prize. A prize has both honor and score: if one of them is 0, nothing is requested.
void GuildBattle::MyRequestConsortiaBattleReward() {
    if (!m_time.honor || !m_time.score)
        m_time.honor = m_time.score = 0;
    else
        RequestConsortiaBattleReward();
}

bool GuildBattle::Server_RespConsortiaBattleReward(const MSG_RESP_CONSORTIA_BATTLE_REWARD& message) {
    if (message.result == message.Nothing) _handleCBError(Refusal::NoReward);
    m_time.honor = m_time.score = 0;  // also after a refusal: there is nothing to collect
    return message.result == message.Given;
}

void GuildBattle::MyRequestConsortiaBattleReport() {
    if (IsCBClientCoolTime() || !m_reportsAsked.take()) return;
    m_reportsBegin = true;
    RequestConsortiaBattleReport();
}

void GuildBattle::Server_RespConsortiaBattleReport(const MSG_RESP_CONSORTIA_BATTLE_REPORT& m) {
    if (std::exchange(m_reportsBegin, false)) m_reports.clear();
    for (const ConsortiaBattleReport& report : Message::entries(m.reports, m.count)) {
        m_newReports += !report.read;
        m_reports.push_back(report);
    }
    m_newReports = IsConsortiaBattleValid() ? std::min(m_newReports, MostNewReports) : 0;
    if (!m.last) return;
    m_townsHeld = m.held;
    m_townsLost = m.fallen;
    m_reportsAsked.release();
}

const std::vector<ConsortiaBattleReport>& GuildBattle::WatchConsortiaBattleReport() {
    m_newReports = 0;
    return m_reports;
}

// --- An attack

void GuildBattle::AttackConsortiaBattle(int64_t userId, bool revives) {
    if (userId == me() || !Battles::setOut({BattleGuild, ChoosePlayer::Instance(), Battles::SearchSeconds}))
        return;
    RequestConsortiaBattle(userId, revives);
}

// If the attack is allowed, other messages with the town's data follow.
void GuildBattle::Server_RespConsortiaBattle(const MSG_RESP_CONSORTIA_BATTLE& m) {
    if (!Battles::answered(BattleGuild)) return;
    if (m.result != m.Begins) {
        if (const auto why = reasonOf(MSG_RESP_CONSORTIA_BATTLE::Result(m.result))) _handleCBError(why);
        return Battles::giveUp();
    }
    GetMainPlayer()->ClearLostSoldier();
    Interlude::show();
    ChoosePlayer::Instance()->forBattle = true;
    ChoosePlayer::Instance()->SetUserId(m.target);
    m_storage = m.storage;
}

// Without a star, the attack doesn't count, and the player's losses are undone.
void GuildBattle::Server_RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& m,
                                                   const Battles::Fought& attack) {
    if (m.counted) m_info.ownScore += uint32_t(m.points);
    if (m.stars) {
        m_info.used = uint8_t(std::min(m_info.used + 1, attacksMax()));
        if (m_info.beatenCount < std::size(m_info.beaten)) m_info.beaten[m_info.beatenCount++] = attack.place;
        GetMainPlayer()->DeadBattleRecordLostHero(attack.undecided.heroes);
        DeadBattleRecordLostSoldier(attack.undecided.soldiers);
    } else {
        ReviveBattleRecordLostSoldier(attack.undecided.soldiers);
    }
    if (!attack.isLeft) GameAIManager::Instance()->endBattle();
}

void GuildBattle::_handleCBError(int code) {
    switch (Refusal::CB_ERROR(code)) {
        case Refusal::None: break;
        case Refusal::NotRunning: return say(TextNotRunning);
        case Refusal::GuildIsGone: closeScreens(); return say(TextGuildIsGone);
        case Refusal::NotQualified: return say(TextNotQualified);
        case Refusal::NoMembers:
        case Refusal::NoRanks:
        case Refusal::NoReward: return say(Texts::NotNow);
        case Refusal::TargetIsGone:
        case Refusal::TargetIsHome: return say(TextNotThere);
        case Refusal::NoAttackLeft: m_info.used = uint8_t(attacksMax()); return say(Texts::OftenEnough);
        case Refusal::TargetIsFought: return say(TextIsFought);
    }
    // The reason is unknown: this device's data about the season may be wrong.
    closeScreens();
    MyRequestConsortiaBattleTime();
}
