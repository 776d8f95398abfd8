// The player's line-ups in the war for territory: their status, marches over several forts, and dead heroes.
#include <algorithm>
#include <set>
#include <utility>

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Time.h"

namespace {

constexpr uint16_t DepartureSound = 1053, FightSound = 1054;

bool isMarch(ConsortiaTerritoryMgr::STATUS_TY_LINEUP status) {
    return status == ConsortiaTerritoryMgr::Marches || status == ConsortiaTerritoryMgr::MarchesInTransit;
}

// Adds a hero to the list of dead heroes. If the list is full, he replaces its last hero.
void addDead(MSG_RESP_TERRITORY_LINEUP& lineups, uint8_t hero) {
    if (lineups.deadCount < std::size(lineups.dead)) ++lineups.deadCount;
    lineups.dead[lineups.deadCount - 1] = hero;
}

// Adds a hero to a request, unless the request is full.
void place(MSG_REQUEST_TERRITORY_SET_LINEUP& m, uint8_t hero, uint8_t cell) {
    if (m.count == std::size(m.heroes)) return;
    TerritoryLineupHero& entry = m.heroes[m.count++];
    entry.hero = hero;
    entry.cell = cell;
}

// When a line-up that has just set out reaches its target, in ms of `Time::now`.
double arrivalOf(const TerritoryLineup& lineup) { return engine::Time::now() + lineup.moveTime * 1'000.0; }
float secondsUntil(double arrival) { return std::max(float(arrival - engine::Time::now()) / 1'000, 0.f); }

}  // namespace

const TerritoryLineup* ConsortiaTerritoryMgr::GetTerritoryLineup(int index) const {
    const bool hasHeroes = index >= 0 && index < MostLineups && m_war.lineups.lineups[index].count;
    return hasHeroes ? &m_war.lineups.lineups[index] : nullptr;
}

ConsortiaTerritoryMgr::STATUS_TY_LINEUP ConsortiaTerritoryMgr::GetLineupStatus(int index) const {
    return GetTerritoryLineup(index) ? m_war.status[size_t(index)] : Nowhere;
}

bool ConsortiaTerritoryMgr::IsTerritoryLineupMoving(int index) const {
    return isMarch(GetLineupStatus(index));
}

float ConsortiaTerritoryMgr::GetTeamMoveTime(int index) const {
    return IsTerritoryLineupMoving(index) ? secondsUntil(m_war.arrives[size_t(index)]) : 0;
}

std::vector<uint8_t> ConsortiaTerritoryMgr::deadHeroes() const {
    const auto dead = Message::entries(m_war.lineups.dead, m_war.lineups.deadCount);
    return {dead.begin(), dead.end()};
}

// Determines a line-up's status from the server's data.
void ConsortiaTerritoryMgr::updateStatus(int index) {
    const TerritoryLineup& lineup = m_war.lineups.lineups[index];
    STATUS_TY_LINEUP& status = m_war.status[size_t(index)];
    const STATUS_TY_LINEUP before = status;
    if (!lineup.count || !lineup.fort) {
        status = Nowhere;
    } else if (!lineup.moveTime) {
        status = statusAtFort(lineup);
        if (before == Marches && status == IsFighting) AudioManager::Instance()->PlayEffect(FightSound);
    } else if (!isMarch(before)) {  // a line-up that already marches keeps its time of arrival
        status = lineup.transit ? MarchesInTransit : Marches;
        m_war.arrives[size_t(index)] = arrivalOf(lineup);
        AudioManager::Instance()->PlayEffect(DepartureSound);
    }
}

// A line-up fights if another guild holds the fort, or if its own guild takes part in a battle there and the
// line-up doesn't only pass through.
ConsortiaTerritoryMgr::STATUS_TY_LINEUP ConsortiaTerritoryMgr::statusAtFort(
    const TerritoryLineup& lineup) const {
    const TerritoryFort* fort = GetTerritoryFort(lineup.fort);
    if (fort && fort->holder && fort->holder != ownGuild()) return IsFighting;
    if (lineup.transit == 1) return StandsInTransit;
    const bool takesPart = fort && (fort->holder == ownGuild() || fort->attacker == ownGuild());
    return takesPart && fort->isFought ? IsFighting : Stands;
}

// --- Orders

void ConsortiaTerritoryMgr::MyRequestTySetLineup(int index, const std::vector<Place>& heroes) {
    if (!isWarOn() || heroes.empty() || index < 0 || index >= Lineups) return;
    const std::vector<uint8_t> dead = deadHeroes();
    std::vector<Place>& sent = m_war.sent[size_t(index)];
    sent = heroes;
    std::erase_if(sent, [&](const Place& chosen) { return std::ranges::count(dead, chosen.hero) > 0; });
    if (sent.empty()) return say(Texts::PlanRefused);
    MSG_REQUEST_TERRITORY_SET_LINEUP m{};
    m.index = uint8_t(index);
    for (const Place& chosen : sent) place(m, chosen.hero, chosen.cell);
    RequestTerritorySetLineup(m);
    RequestLock& lock = m_lineupSent[size_t(index)];
    int& unanswered = m_war.unanswered[size_t(index)];
    unanswered = lock.isTaken() ? unanswered + 1 : 1;
    lock.release();  // begins its 15 seconds anew
    lock.take();
}

std::vector<ConsortiaTerritoryMgr::Place> ConsortiaTerritoryMgr::sentLineup(int index) const {
    return m_lineupSent[size_t(index)].isTaken() ? m_war.sent[size_t(index)] : std::vector<Place>();
}

void ConsortiaTerritoryMgr::MyRequestTySyncLineup(const TerritoryLineup& lineup) const {
    if (!isWarOn() || !lineup.count) return;
    MSG_REQUEST_TERRITORY_SET_LINEUP m{};
    m.index = lineup.index;
    for (const TerritoryLineupHero& entry : Message::entries(lineup.heroes, lineup.count))
        place(m, entry.hero, entry.cell);
    RequestTerritorySyncLineup(m);
}

void ConsortiaTerritoryMgr::MyRequestTerritoryMove(int index, int fort) {
    const TerritoryLineup* lineup = GetTerritoryLineup(index);
    const TerritoryFort* target = GetTerritoryFort(fort);
    if (!isWarOn() || !lineup || !target || !m_map.line(lineup->fort, fort) || !IsNeighbourFortCanGoTo(fort))
        return;
    // If the path goes on from `fort`, the line-up doesn't stay to defend it.
    const bool endsThere = GetReservePath(index).size() == 2;
    const bool transit = !endsThere && target->isFought && isOwn(fort);
    RequestTerritoryMove(uint8_t(index), uint8_t(fort), transit);
}

void ConsortiaTerritoryMgr::SetReservePath(int index, std::vector<uint8_t> path) {
    m_war.paths[size_t(index)] = std::move(path);
    ++m_changes;
}

void ConsortiaTerritoryMgr::requestLineup(int index) {
    if (index >= 0 && index < Lineups) RequestTerritoryUpdateLineup(uint8_t(index));
}

// --- Answers

void ConsortiaTerritoryMgr::RespTerritoryLineUp(const MSG_RESP_TERRITORY_LINEUP& m) {
    m_war.lineups = {};
    m_war.lineups.userId = m.userId;
    m_war.lineups.count = MostLineups;
    for (uint8_t i = 0; i < MostLineups; ++i) m_war.lineups.lineups[i].index = i;
    for (const TerritoryLineup& lineup : Message::entries(m.lineups, m.count))
        if (lineup.index < MostLineups) m_war.lineups.lineups[lineup.index] = lineup;
    m_war.status = {};
    m_war.lineups.deadCount = uint8_t(std::min<size_t>(m.deadCount, std::size(m.dead)));
    std::copy_n(m.dead, m_war.lineups.deadCount, m_war.lineups.dead);
    ++m_changes;
}

void ConsortiaTerritoryMgr::RespTerritoryLineupPetinfo(const MSG_RESP_TERRITORY_LINEUP_PETINFO& m) {
    for (const TerritoryPetLineup& pets : Message::entries(m.lineups, m.count))
        if (pets.index < MostLineups) m_war.pets.lineups[pets.index] = pets;
}

void ConsortiaTerritoryMgr::RespTerritorySetLineUp(const MSG_RESP_TERRITORY_SET_LINEUP& m) {
    if (!isMapLoaded() || m.index >= MostLineups) return;
    if (--m_war.unanswered[m.index] <= 0) m_lineupSent[m.index].release();
    if (m.isOutdated()) requestLineup(m.index);
    if (m.result == m.IsFighting) say(TextIsFighting);
    if (m.result) return;
    TerritoryLineup& lineup = m_war.lineups.lineups[m.index];
    if (!lineup.fort)
        if (const TerritoryConsortia* guild = GetTyConsortiaByID(ownGuild())) lineup.fort = guild->camp;
    lineup.count = uint8_t(std::min<size_t>(m.count, std::size(m.heroes)));
    std::copy(std::begin(m.heroes), std::end(m.heroes), lineup.heroes);
    updateStatus(m.index);
    say(Texts::LineupSaved);
    ++m_changes;
}

void ConsortiaTerritoryMgr::RespTerritoryMove(const MSG_RESP_TERRITORY_MOVE& m) {
    const int index = m.lineup, target = m.fort;
    if (!isMapLoaded() || index >= MostLineups) return;
    if (m.isOutdated()) {
        // With its old path, the answer to this request would make the line-up march there again.
        if (!IsTerritoryLineupMoving(index)) m_war.paths[size_t(index)].clear();
        requestLineup(index);
    }
    if (m.result) return;
    TerritoryLineup& lineup = m_war.lineups.lineups[index];
    lineup.target = uint8_t(target);
    lineup.moveTime = TerritoryRules::MarchSeconds;
    updateStatus(index);
    if (!m_map.line(lineup.fort, target)) return requestLineup(index);
    std::vector<uint8_t>& path = m_war.paths[size_t(index)];
    const bool goesOn = path.size() > 2 && path[0] == lineup.fort && path[1] == target;
    if (goesOn)
        path.erase(path.begin());  // removes the fort that the line-up leaves
    else
        path.clear();
    ++m_changes;
}

void ConsortiaTerritoryMgr::RespTerritoryUpdateLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m) {
    const int index = m.lineup.index;
    if (m.userId && m.userId != ownId()) return updateMemberLineup(m);
    if (!isMapLoaded() || index >= MostLineups) return;
    TerritoryLineup& lineup = m_war.lineups.lineups[index];
    // Heroes who are missing now have died.
    const auto alive = Message::entries(m.lineup.heroes, m.lineup.count);
    for (const TerritoryLineupHero& entry : Message::entries(lineup.heroes, lineup.count))
        if (!std::ranges::count(alive, entry.hero, &TerritoryLineupHero::hero))
            addDead(m_war.lineups, entry.hero);
    // A march to the same target goes on. If the target has changed, the march begins again: `Stands` makes
    // `updateStatus` start it.
    if (m.lineup.moveTime && m.lineup.target != lineup.target) m_war.status[size_t(index)] = Stands;
    lineup = m.lineup;
    updateStatus(index);
    marchOn(index);
    m_war.pets.lineups[index] = m.pets;
    CheckPets(index);
    ++m_changes;
}

float ConsortiaTerritoryMgr::MemberLineup::secondsLeft() const { return secondsUntil(arrives); }

void ConsortiaTerritoryMgr::updateMemberLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m) {
    std::erase_if(m_war.memberLineups, [&](const MemberLineup& known) {
        return known.userId == m.userId && known.lineup.index == m.lineup.index;
    });
    // The first line-ups arrive while the map is still loading.
    if (m_mapState == Outside || m_mapState == Over || !m.lineup.count || !m.lineup.fort) return;
    m_war.memberLineups.push_back({.userId = m.userId, .lineup = m.lineup, .arrives = arrivalOf(m.lineup)});
}

// Called when the server has sent a line-up's position: sends it on if it has reached the first fort of its
// path. If other guilds fight at the next fort, or at the fort where the line-up is, tells the player so.
void ConsortiaTerritoryMgr::marchOn(int index) {
    std::vector<uint8_t>& path = m_war.paths[size_t(index)];
    const STATUS_TY_LINEUP status = GetLineupStatus(index);
    if (status != Stands && status != StandsInTransit && status != IsFighting) return;
    const int fort = m_war.lineups.lineups[index].fort;
    const bool goesOn = status != IsFighting && path.size() >= 2 && path[0] == fort;
    const int next = goesOn ? path[1] : fort;
    const bool isOpen = IsNeighbourFortCanGoTo(next);
    if (!isOpen) say(TextOthersFight);
    if (goesOn && isOpen)
        MyRequestTerritoryMove(index, next);
    else
        path.clear();
}

// Sends a line-up again if a hero has another pet than in the server's last message about it.
void ConsortiaTerritoryMgr::CheckPets(int index) {
    const TerritoryLineup* lineup = GetTerritoryLineup(index);
    if (!lineup) return;
    // Pairs of a hero and his pet: as they are now, and as the server knows them.
    std::set<std::pair<int, int>> now, known;
    for (const TerritoryLineupHero& place : Message::entries(lineup->heroes, lineup->count)) {
        const Hero* hero = ownHero(place.hero);
        if (hero && hero->companion) now.emplace(place.hero, hero->companion->GetBaseID());
    }
    const TerritoryPetLineup& pets = m_war.pets.lineups[index];
    for (const auto& entry : Message::entries(pets.pets, pets.count)) known.emplace(entry.hero, entry.pet);
    if (now != known) MyRequestTySyncLineup(*lineup);
}
