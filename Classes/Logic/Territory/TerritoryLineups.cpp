// The player's line-ups in the war for territory: their status, marches over several forts, and dead heroes.
#include <algorithm>
#include <set>

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Time.h"

namespace {

enum : uint32_t { TextIsFighting = 101024 };

// Adds a hero to the dead ones. If their list is full, he replaces the last one.
void addDead(MSG_RESP_TERRITORY_LINEUP& lineups, uint8_t hero) {
    if (lineups.deadCount < std::size(lineups.dead)) ++lineups.deadCount;
    lineups.dead[lineups.deadCount - 1] = hero;
}

}  // namespace

const TerritoryLineup* ConsortiaTerritoryMgr::GetTerritoryLineup(int index) const {
    const bool there = index >= 0 && index < MostLineups && m_lineups.lineups[index].count;
    return there ? &m_lineups.lineups[index] : nullptr;
}

ConsortiaTerritoryMgr::STATUS_TY_LINEUP ConsortiaTerritoryMgr::GetLineupStatus(int index) const {
    return GetTerritoryLineup(index) ? m_status[size_t(index)] : Nowhere;
}

bool ConsortiaTerritoryMgr::IsTerritoryLineupMoving(int index) const {
    const STATUS_TY_LINEUP status = GetLineupStatus(index);
    return status == Marches || status == MarchesMarked;
}

float ConsortiaTerritoryMgr::GetTeamMoveTime(int index) const {
    if (!IsTerritoryLineupMoving(index)) return 0;
    return std::max(float(m_arrives[size_t(index)] - engine::Time::now()) / 1'000, 0.f);
}

std::vector<uint8_t> ConsortiaTerritoryMgr::deadHeroes() const {
    const auto dead = Message::entries(m_lineups.dead, m_lineups.deadCount);
    return {dead.begin(), dead.end()};
}

// Determines a line-up's status from the server's data. If it was marching before and still marches, its
// status and time of arrival stay as they are. At a fort, it fights if another guild holds the fort, or if
// its own guild takes part in a fight there and the line-up doesn't only pass through.
void ConsortiaTerritoryMgr::updateStatus(int index) {
    constexpr int sets = 1053, meets = 1054;  // sounds
    const TerritoryLineup& lineup = m_lineups.lineups[index];
    STATUS_TY_LINEUP& status = m_status[size_t(index)];
    const STATUS_TY_LINEUP before = status;
    const bool marched = before == Marches || before == MarchesMarked;
    const TerritoryFort* fort = GetTerritoryFort(lineup.fort);
    if (!lineup.count || !lineup.fort) {
        status = Nowhere;
    } else if (lineup.moveTime) {
        if (marched) return;
        status = lineup.mark ? MarchesMarked : Marches;
        m_arrives[size_t(index)] = engine::Time::now() + lineup.moveTime * 1'000.0;
        AudioManager::Instance()->PlayEffect(sets);
    } else {
        const bool isEnemys = fort && fort->holder && fort->holder != ownGuild();
        const bool takesPart = fort && (fort->holder == ownGuild() || fort->attacker == ownGuild());
        status = isEnemys                      ? IsFighting
                 : lineup.mark == 1            ? StandsMarked
                 : takesPart && fort->isFought ? IsFighting
                                               : Stands;
        if (before == Marches && status == IsFighting) AudioManager::Instance()->PlayEffect(meets);
    }
}

// --- Orders

void ConsortiaTerritoryMgr::MyRequestTySetLineup(int index, const std::vector<Place>& heroes) {
    if (!fights() || heroes.empty() || index < 0 || index >= Lineups) return;
    const std::vector<uint8_t> dead = deadHeroes();
    MSG_REQUEST_TERRITORY_SET_LINEUP m{};
    m.index = uint8_t(index);
    for (const Place& place : heroes) {
        if (m.count == std::size(m.heroes)) break;
        if (std::ranges::count(dead, place.hero)) continue;
        TerritoryLineupHero& hero = m.heroes[m.count++];
        hero.hero = place.hero;
        hero.cell = place.cell;
    }
    if (m.count)
        RequestTerritorySetLineup(m);
    else
        say(Texts::PlanRefused);
}

void ConsortiaTerritoryMgr::MyRequestTySyncLineup(const TerritoryLineup& lineup) const {
    if (!fights() || !lineup.count) return;
    MSG_REQUEST_TERRITORY_SET_LINEUP m{};
    m.index = lineup.index;
    for (const TerritoryLineupHero& from : Message::entries(lineup.heroes, lineup.count)) {
        m.heroes[m.count].hero = from.hero;
        m.heroes[m.count++].cell = from.cell;
    }
    RequestTerritorySyncLineup(m);
}

void ConsortiaTerritoryMgr::MyRequestTerritoryMove(int index, int fort) {
    const TerritoryLineup* lineup = GetTerritoryLineup(index);
    const TerritoryFort* target = GetTerritoryFort(fort);
    if (!fights() || !lineup || !target || !m_map.line(lineup->fort, fort) || !IsNeighbourFortCanGoTo(fort))
        return;
    const bool endsThere = GetReservePath(index).size() == 2;
    const bool passes = !endsThere && target->isFought && isOwn(fort);
    RequestTerritoryMove(uint8_t(index), uint8_t(fort), passes);
}

void ConsortiaTerritoryMgr::SetReservePath(int index, std::vector<uint8_t> path) {
    m_paths[size_t(index)] = std::move(path);
    ++m_changes;
}

void ConsortiaTerritoryMgr::askAgain(int index) {
    if (index >= 0 && index < Lineups) RequestTerritoryUpdateLineup(uint8_t(index));
}

// --- Answers

void ConsortiaTerritoryMgr::RespTerritoryLineUp(const MSG_RESP_TERRITORY_LINEUP& m) {
    m_lineups = {};
    m_lineups.userId = m.userId;
    m_lineups.count = MostLineups;
    for (uint8_t i = 0; i < MostLineups; ++i) m_lineups.lineups[i].index = i;
    for (const TerritoryLineup& lineup : Message::entries(m.lineups, m.count))
        if (lineup.index < MostLineups) m_lineups.lineups[lineup.index] = lineup;
    m_status = {};
    m_lineups.deadCount = uint8_t(std::min<size_t>(m.deadCount, std::size(m.dead)));
    std::copy_n(m.dead, m_lineups.deadCount, m_lineups.dead);
    ++m_changes;
}

void ConsortiaTerritoryMgr::RespTerritoryLineupPetinfo(const MSG_RESP_TERRITORY_LINEUP_PETINFO& m) {
    for (const TerritoryPetLineup& pets : Message::entries(m.lineups, m.count))
        if (pets.index < MostLineups) m_pets.lineups[pets.index] = pets;
}

void ConsortiaTerritoryMgr::RespTerritorySetLineUp(const MSG_RESP_TERRITORY_SET_LINEUP& m) {
    if (!isOnMap() || m.index >= MostLineups) return;
    if (m.result >= m.Outdated && m.result <= m.LastOutdated) askAgain(m.index);
    if (m.result == m.IsFighting) say(TextIsFighting);
    if (m.result) return;
    TerritoryLineup& lineup = m_lineups.lineups[m.index];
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
    if (!isOnMap() || index >= MostLineups) return;
    if (m.isOutdated()) {
        // Clears the path, or the server's answer would make the line-up march there again.
        if (!IsTerritoryLineupMoving(index)) m_paths[size_t(index)].clear();
        askAgain(index);
    }
    if (m.result) return;
    TerritoryLineup& lineup = m_lineups.lineups[index];
    lineup.target = uint8_t(target);
    lineup.moveTime = TerritoryRules::MarchSeconds;
    updateStatus(index);
    if (!m_map.line(lineup.fort, target)) return askAgain(index);
    // Removes the fort that the line-up leaves.
    std::vector<uint8_t>& path = m_paths[size_t(index)];
    if (path.size() > 1 && path[0] == lineup.fort && path[1] == target)
        path.erase(path.begin());
    else
        path.clear();
    if (path.size() < 2) path.clear();
    ++m_changes;
}

void ConsortiaTerritoryMgr::RespTerritoryUpdateLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m) {
    const int index = m.lineup.index;
    if (m.userId && m.userId != ownId()) return updateMemberLineup(m);
    if (!isOnMap() || index >= MostLineups) return;
    TerritoryLineup& lineup = m_lineups.lineups[index];
    // Heroes who are missing now have died.
    const auto now = Message::entries(m.lineup.heroes, m.lineup.count);
    for (const TerritoryLineupHero& hero : Message::entries(lineup.heroes, lineup.count)) {
        const auto isHe = [&](const TerritoryLineupHero& there) { return there.hero == hero.hero; };
        if (std::ranges::none_of(now, isHe)) addDead(m_lineups, hero.hero);
    }
    // A march that is already shown goes on. If the target is a different one, the march begins again: `Stands`
    // makes `updateStatus` start it.
    if (m.lineup.moveTime && m.lineup.target != lineup.target) m_status[size_t(index)] = Stands;
    lineup = m.lineup;
    updateStatus(index);
    goOn(index);
    m_pets.lineups[index] = m.pets;
    CheckPets(index);
    ++m_changes;
}

float ConsortiaTerritoryMgr::MemberLineup::secondsLeft() const {
    return std::max(float(arrives - engine::Time::now()) / 1'000, 0.f);
}

void ConsortiaTerritoryMgr::updateMemberLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m) {
    std::erase_if(m_memberLineups, [&](const MemberLineup& known) {
        return known.userId == m.userId && known.lineup.index == m.lineup.index;
    });
    if (m_world == Outside || m_world == Over || !m.lineup.count || !m.lineup.fort) return;
    m_memberLineups.push_back({m.userId, m.lineup, engine::Time::now() + m.lineup.moveTime * 1'000.0});
}

// Sends a line-up to the next fort on its path. If it passes through a fight for one of its own guild's
// forts, the server gives it a mark (`StandsMarked`), and it doesn't have to stay there.
void ConsortiaTerritoryMgr::goOn(int index) {
    std::vector<uint8_t>& path = m_paths[size_t(index)];
    const STATUS_TY_LINEUP status = GetLineupStatus(index);
    if (status != Stands && status != StandsMarked && status != IsFighting) return;
    const int fort = m_lineups.lineups[index].fort;
    const bool follows = status != IsFighting && path.size() >= 2 && path[0] == fort;
    const int next = follows ? path[1] : fort;
    const bool isOpen = IsNeighbourFortCanGoTo(next);
    if (!isOpen) say(TextOthersFight);
    if (follows && isOpen)
        MyRequestTerritoryMove(index, next);
    else
        path.clear();
}

// Sends a line-up again if a hero has another pet than in the server's last message about it.
void ConsortiaTerritoryMgr::CheckPets(int index) {
    const TerritoryLineup* lineup = GetTerritoryLineup(index);
    if (!lineup) return;
    std::set<std::pair<int, int>> now, known;
    for (const TerritoryLineupHero& place : Message::entries(lineup->heroes, lineup->count)) {
        const Hero* hero = ownHero(place.hero);
        if (hero && hero->companion) now.emplace(place.hero, hero->companion->GetBaseID());
    }
    const TerritoryPetLineup& pets = m_pets.lineups[index];
    for (const auto& entry : Message::entries(pets.pets, pets.count)) known.emplace(entry.hero, entry.pet);
    if (now != known) MyRequestTySyncLineup(*lineup);
}

// --- The number of line-ups at the forts: shown for some seconds, or until a fight begins or ends there

const TerritoryFortInfo3* ConsortiaTerritoryMgr::GetCheckFortInfo(int fort) const {
    const auto found = std::ranges::find(m_checked, fort, &TerritoryFortInfo3::fort);
    return found == m_checked.end() ? nullptr : &*found;
}

void ConsortiaTerritoryMgr::RespTerritoryFortInfo(const MSG_RESP_TERRITORY_FORTINFO& m) {
    constexpr float shownFor = 5;
    if (!isOnMap()) return;
    const auto forts = Message::entries(m.forts, m.count);
    m_checked.assign(forts.begin(), forts.end());
    m_checkLeft = shownFor;
    ++m_changes;
}

void ConsortiaTerritoryMgr::checkForts(float seconds) {
    if (m_checkLeft <= 0) return;
    m_checkLeft -= seconds;
    const size_t before = m_checked.size();
    if (m_checkLeft <= 0) m_checked.clear();
    std::erase_if(m_checked, [this](const TerritoryFortInfo3& seen) {
        const TerritoryFort* fort = GetTerritoryFort(seen.fort);
        return !fort || bool(fort->isFought) != bool(seen.attackers);
    });
    if (m_checked.size() != before) ++m_changes;
}
