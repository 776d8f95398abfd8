#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"

#include <algorithm>
#include <set>
#include <utility>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {

constexpr int MostSent = 6;  // heroes in `homeRequest`; the editor allows fewer

// Whether this is the number of a line-up: they count from 1.
bool isPreset(int index) { return index >= 1 && size_t(index) <= std::tuple_size_v<HeroLineups>; }
bool hasPresets(EType_Team kind) { return kind >= TeamSandTable && kind <= TeamUncharted; }

E_UserLocalDataType fileOf(EType_Team kind) {
    switch (kind) {
        case TeamSandTable: return LocalSandTable;
        case TeamInDungeon: return LocalTeamDungeon;
        case TeamUncharted:
        case TeamHome:
        case TeamAny: break;  // the last two have no presets
    }
    return LocalUncharted;
}

bool holds(const HeroLineup& team, int32_t hero) { return std::ranges::find(team, hero) != team.end(); }

void dropInvalidHeroes(HeroLineup& team) {
    for (int32_t& id : team) {
        const Hero* hero = id > 0 ? GetMainPlayer()->GetHeroById(uint32_t(id)) : nullptr;
        if (!hero || !hero->fights()) id = 0;
    }
}

}  // namespace

CHeroTeamMgr* CHeroTeamMgr::Instance() {
    static CHeroTeamMgr manager;
    return &manager;
}

// --- The line-up that the server stores

void CHeroTeamMgr::InitHeroTeam() {
    m_home = {};
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) {
        const auto cell = size_t(hero->GetHeroTeamPosId());
        if (hero->GetHeroTeamId() == HomeTeam && cell < m_home.size() && !m_home[cell])
            m_home[cell] = hero->GetID();
    }
}

int CHeroTeamMgr::GetEnableHeroTeamId() const {
    const bool hasHeroes = std::ranges::any_of(
        m_home, [](int32_t id) { return id > 0 && GetMainPlayer()->GetHeroById(uint32_t(id)); });
    return hasHeroes ? HomeTeam : 0;
}

MSG_REQUEST_SETHEROLINEUP CHeroTeamMgr::homeRequest(const HeroLineup& team) {
    MSG_REQUEST_SETHEROLINEUP m{};
    m.team = HomeTeam;
    for (size_t i = 0; i < team.size() && m.count < MostSent; ++i)
        if (team[i] > 0) m.places[m.count++] = {.hero = uint8_t(team[i]), .position = uint8_t(i)};
    return m;
}

void CHeroTeamMgr::RequestUpdateHeroTeam(int team, const MSG_REQUEST_SETHEROLINEUP& request,
                                         EReqWay_UpdateTeam way) {
    if (!isPreset(team)) return;
    m_waiting = Waiting{{.way = way, .team = team}, request};
    if (!m_asked.isTaken()) sendWaiting();
}

void CHeroTeamMgr::sendWaiting() {
    const std::optional<Waiting> next = std::exchange(m_waiting, std::nullopt);
    if (!next) return;
    m_asked.take();
    m_sent = *next;
    MSG_REQUEST_SETHEROLINEUP m = next->request;
    m.sequence = nextSequence();
    send(m);
}

void CHeroTeamMgr::ClearReqUpdateTeamWays() {
    m_sent = {};
    m_asked.release();
}

void CHeroTeamMgr::RequestActiveHeroTeam(int team, EReqWay_UpdateTeam way) {
    if (m_asked.isTaken() || !isPreset(team) || team == presets(TeamSandTable).active) return;
    RequestUpdateHeroTeam(team, homeRequest(*preset(TeamSandTable, team)), way);
}

void CHeroTeamMgr::Server_RespSetHeroLineup(const MSG_RESP_SETHEROLINEUP& m) {
    const ReqSetHeroTeam asked = std::exchange(m_sent, {});
    if (m.result != m.Saved) {
        say(Texts::PlanRefused);
    } else {
        if (asked.way == LineupSavedAloud) say(Texts::LineupInUse);
        if (m.team == HomeTeam) setHome(m);
    }
    // `release` sends the next line-up, if one is waiting. The screen already shows that one.
    const bool sendsNext = m_waiting.has_value();
    m_asked.release();
    if (sendsNext) return;
    activateHomeTeam(asked.team);
    changed(TeamSandTable);
}

void CHeroTeamMgr::setHome(const MSG_RESP_SETHEROLINEUP& m) {
    constexpr int noTeam = 0, noPosition = 0;
    for (int32_t id : m_home)
        if (Hero* hero = id > 0 ? GetMainPlayer()->GetHeroById(uint32_t(id)) : nullptr)
            hero->SetHeroTeamId(noTeam, noPosition);
    m_home = {};
    for (const LineupPlace& place : Message::entries(m.places, m.count)) {
        Hero* hero = GetMainPlayer()->GetHeroById(place.hero);
        if (!hero || place.position >= m_home.size()) continue;
        hero->SetHeroTeamId(HomeTeam, place.position);
        m_home[place.position] = place.hero;
    }
}

void CHeroTeamMgr::activateHomeTeam(int32_t team) {
    if (!isPreset(team)) return;
    Presets& home = presets(TeamSandTable);
    home.teams[size_t(team) - 1] = GetEnableHeroTeamId() ? m_home : HeroLineup{};
    home.active = team;
}

// --- Line-ups that this device stores

CHeroTeamMgr::Presets& CHeroTeamMgr::presets(EType_Team kind) {
    Presets& presets = m_presets[kind];
    if (!std::exchange(presets.loaded, true)) load(kind, presets);
    return presets;
}

void CHeroTeamMgr::load(EType_Team kind, Presets& presets) {
    UserLocalData* data = UserLocalData::Instance();
    for (size_t i = 0; i < presets.teams.size(); ++i) {
        const LocalData_Lineup* saved = data->GetLocalLineup(fileOf(kind), int(i));
        HeroLineup& team = presets.teams[i];
        team = saved ? saved->heroes : HeroLineup{};
        dropInvalidHeroes(team);
    }
    if (kind == TeamInDungeon) {
        presets.active = data->GetIndex(LocalTeamDungeon) + 1;
        if (!isPreset(presets.active) || IsTeamEmpty(presets.teams[size_t(presets.active) - 1])) {
            const auto filled = std::ranges::find_if_not(presets.teams, IsTeamEmpty);
            presets.active = filled == presets.teams.end() ? 0 : int32_t(filled - presets.teams.begin()) + 1;
        }
        return;
    }
    // The line-up that the server stores is active. If this device doesn't have it, it replaces the first of
    // the device's line-ups.
    const HeroLineup inUse = kind == TeamSandTable ? m_home : unchartedLineup();
    auto active = std::ranges::find(presets.teams, inUse);
    if (active == presets.teams.end()) {
        active = presets.teams.begin();
        *active = inUse;
    }
    presets.active = int32_t(active - presets.teams.begin()) + 1;
}

void CHeroTeamMgr::savePresets(EType_Team kind) {
    if (!m_presets[kind].loaded) return;
    std::vector<LocalData_Lineup> lineups;
    // The heroes are already in the order of their cells.
    for (const HeroLineup& team : m_presets[kind].teams)
        lineups.push_back({.heroes = team, .positions = {0, 1, 2, 3, 4, 5, 6, 7, 8}});
    UserLocalData::Instance()->UpdateLocalLineup(fileOf(kind), lineups);
    UserLocalData::Instance()->FlushData(fileOf(kind));
}

const HeroLineup* CHeroTeamMgr::preset(EType_Team kind, int index) {
    return isPreset(index) ? &presets(kind).teams[size_t(index) - 1] : nullptr;
}

const HeroLineup* CHeroTeamMgr::GetUnchartedHeroTeam(int index) {
    if (!isPreset(index)) return nullptr;
    HeroLineup& team = presets(TeamUncharted).teams[size_t(index) - 1];
    dropInvalidHeroes(team);
    return &team;
}

const HeroLineup* CHeroTeamMgr::GetTeam(EType_Team kind, int index) {
    if (kind == TeamUncharted) return GetUnchartedHeroTeam(index);
    return hasPresets(kind) ? preset(kind, index) : nullptr;
}

int CHeroTeamMgr::GetEnableTeamId(EType_Team kind) {
    if (kind == TeamHome) return GetEnableHeroTeamId();
    if (!hasPresets(kind)) return 0;
    int32_t& active = presets(kind).active;
    if (!isPreset(active)) active = 1;
    return active;
}

bool CHeroTeamMgr::IsTeamEmpty(const HeroLineup& team) {
    return std::ranges::none_of(team, [](int32_t id) { return id > 0; });
}

bool CHeroTeamMgr::IsUNCHomeTeamEmpty() {
    const HeroLineup* team = GetUnchartedHeroTeam(presets(TeamUncharted).active);
    return !team || IsTeamEmpty(*team);
}

bool CHeroTeamMgr::IsHeroInTeam(EType_Team kind, const Hero& hero) {
    const auto inPresets = [&](EType_Team presetKind) {
        return std::ranges::any_of(presets(presetKind).teams,
                                   [&](const HeroLineup& team) { return holds(team, hero.GetID()); });
    };
    switch (kind) {
        case TeamHome: return hero.GetHeroTeamId() > 0;
        case TeamSandTable: return inPresets(TeamSandTable);
        case TeamInDungeon: return presets(TeamInDungeon).active && inPresets(TeamInDungeon);
        case TeamAny:
            return IsHeroInTeam(TeamHome, hero) || IsHeroInTeam(TeamSandTable, hero) ||
                   IsHeroInTeam(TeamInDungeon, hero);
        case TeamUncharted: break;
    }
    return false;
}

void CHeroTeamMgr::SetTeamDungeonTeam(int team) {
    if (!isPreset(team)) return;
    presets(TeamInDungeon).active = team;
    UserLocalData::Instance()->SetIndex(LocalTeamDungeon, team - 1);
    UserLocalData::Instance()->FlushData(LocalTeamDungeon);
    changed(TeamInDungeon);
}

void CHeroTeamMgr::SetUNCHomeTeamActive(int team) {
    if (isPreset(team)) presets(TeamUncharted).active = team;
}

void CHeroTeamMgr::UpdateTeam(EType_Team kind, const HeroLineups& teams, bool save) {
    if (!hasPresets(kind)) return;
    presets(kind).teams = teams;
    if (save) savePresets(kind);
}

void CHeroTeamMgr::ForgetHero(int32_t hero) {
    UserLocalData::Instance()->ForgetHero(hero);
    std::replace(m_home.begin(), m_home.end(), hero, 0);
    for (Presets& presets : m_presets)
        for (HeroLineup& team : presets.teams) std::replace(team.begin(), team.end(), hero, 0);
    for (auto& place : m_uncharted.places)
        if (place.hero == hero) place.hero = 0;
}

void CHeroTeamMgr::Clear() {
    m_home = {};
    m_presets = {};
    m_sent = {};
    m_waiting.reset();
    m_asked.release();
    m_championship = {};
    m_uncharted = {};
}

// --- Uncharted lands

HeroLineup CHeroTeamMgr::unchartedLineup() const {
    HeroLineup team{};
    for (const auto& place : Message::entries(m_uncharted.places, m_uncharted.count))
        if (place.hero > 0 && place.position >= 1 && place.position <= team.size())
            team[place.position - 1u] = place.hero;
    return team;
}

MSG_REQUEST_UNCHARTED_SAVE_LINEUP CHeroTeamMgr::unchartedRequest(const HeroLineup& team) {
    MSG_REQUEST_UNCHARTED_SAVE_LINEUP m{};
    for (size_t i = 0; i < team.size(); ++i)
        if (team[i] > 0) m.places[m.count++] = {.hero = uint16_t(team[i]), .position = uint16_t(i + 1)};
    return m;
}

bool CHeroTeamMgr::IsValid(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request) {
    if (request.count > StaticDB_Uncharted::Instance()->GetMightLim()->NumHero) return false;
    std::set<int> families;
    for (const auto& place : Message::entries(request.places, request.count)) {
        const Hero* hero = GetMainPlayer()->GetHeroById(place.hero);
        if (hero && hero->GetHeroInfo() && !families.insert(hero->GetHeroInfo()->Mark).second) return false;
    }
    return true;
}

void CHeroTeamMgr::RequestActiveUNCTeam(int team) {
    if (!isPreset(team) || team == presets(TeamUncharted).active) return;
    const auto m = unchartedRequest(*GetUnchartedHeroTeam(team));
    if (!IsValid(m)) return;
    SetUNCHomeTeamActive(team);
    RequestUNCSaveLineup(m, LineupSavedAloud);
}

void CHeroTeamMgr::RequestUNCSaveLineup(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request,
                                        EReqWay_UpdateTeam way) {
    if (!IsValid(request)) return;
    if (way == LineupSavedAloud) say(Texts::LineupInUse);
    MSG_REQUEST_UNCHARTED_SAVE_LINEUP m = request;
    m.sequence = nextSequence();
    m.userId = GetMainPlayer()->GetUserId();
    send(m);
    if (modes.unchartedSaved) modes.unchartedSaved(m);
    changed(TeamUncharted);
}

void CHeroTeamMgr::Server_RespUnchartedSycnLineup(const MSG_RESP_UNCHARTED_SYNC_LINEUP& message) {
    m_uncharted = message;
}

// --- Championship

void CHeroTeamMgr::GotoHeroChampionshipEdit() {
    if (modes.editChampionship) modes.editChampionship();
}

void CHeroTeamMgr::EmptyHeroChampionshipEdit() {
    m_championship = {.userId = GetMainPlayer()->GetUserId(), .version = modes.championshipVersion()};
}

const T_ChampionshipTeamInfo& CHeroTeamMgr::GetHeroChampionshipEdit() {
    // The line-up isn't for this account and the current championship.
    if (m_championship.userId != GetMainPlayer()->GetUserId() ||
        m_championship.version != modes.championshipVersion()) {
        EmptyHeroChampionshipEdit();
        const LocalData_HeroChampionship& saved = UserLocalData::Instance()->GetHeroChampionship();
        if (saved.version == m_championship.version) {
            const size_t count = std::min(saved.fighters.size(), m_championship.entries.size());
            std::copy_n(saved.fighters.begin(), count, m_championship.entries.begin());
            m_championship.count = int32_t(count);
        }
    }
    return m_championship;
}

void CHeroTeamMgr::SaveHeroChampionshipEdit(const T_ChampionshipTeamInfo& team) {
    m_championship = team;
    m_championship.userId = GetMainPlayer()->GetUserId();
    m_championship.version = modes.championshipVersion();
    m_championship.count = std::clamp(team.count, 0, int32_t(team.entries.size()));
    UserLocalData::Instance()->UpdateHeroChampionship(
        {m_championship.version, {team.entries.begin(), team.entries.begin() + m_championship.count}});
    UserLocalData::Instance()->FlushData(LocalChampionship);
    say(Texts::Saved);
}

void InstallHeroTeams() {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    PlayerHub::on(PlayerHub::Clear::HeroTeams, [=] { teams->Clear(); });
    HeroNews::leaves.listen([=](int32_t hero) { teams->ForgetHero(hero); });
    Messages::on(*teams, &CHeroTeamMgr::Server_RespSetHeroLineup);
    Messages::on(*teams, &CHeroTeamMgr::Server_RespUnchartedSycnLineup);
    Messages::on<MSG_RESP_EXTENDHEROINFOEX>(1560, [=](auto& m) {
        if (m.userId != GetMainPlayer()->GetUserId()) return;
        fillHeroExtras(*GetMainPlayer(), m);
        if (m.withLineups == 1) teams->InitHeroTeam();
    });
}
