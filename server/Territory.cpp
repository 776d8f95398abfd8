// The timetable of the guilds' war for territory, and which guilds take part.
#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"
#include "server/TerritoryWar.h"

namespace sample {

namespace {

using TerritoryRules::WarsADay;
constexpr double Pause = ms(5 * Minute);   // how long the pause after a war lasts
constexpr double LastMinute = ms(Minute);  // how long before a war guilds can't enrol any more

// --- The timetable. A `slot` is the number of one of the day's wars, from 1 to `WarsADay`.

// Returns the first time later than `after` at which the war of this slot begins.
double nextBeginOf(int slot, double after) {
    const ConsortiaTerritorySchedule* row = tables().GetTerritorySchedule(uint16_t(slot));
    const double begins = std::floor(after / ms(Day)) * ms(Day) + (row ? ms(row->StartTime * Hour) : 0);
    return begins > after ? begins : begins + ms(Day);
}
double nextBegin(double after) {
    double next = nextBeginOf(1, after);
    for (int slot = 2; slot <= WarsADay; ++slot) next = std::min(next, nextBeginOf(slot, after));
    return next;
}
// Returns the slot of the war that begins at this time; 0: none.
int slotAt(double begin) {
    for (int slot = 1; slot <= WarsADay; ++slot)
        if (nextBeginOf(slot, begin - 1) == begin) return slot;
    return 0;
}

bool isRunning(int slot) { return nextBeginOf(slot, now() - WarLasts) <= now(); }

// Sends the phase of the war, and the seconds to the next one. A guild that isn't in this war waits for the
// next one, and an enrolled guild for the war that it has chosen.
void sendTime(Account& me) {
    const War& current = war(me.world);
    const Club* club = clubOf(me);
    Phase phase = current.phase;
    double ends = current.ends;
    if (phase == Fights && !fightsFor(me)) {
        phase = Waits;
        ends += Pause;
    }
    const auto enrolled = club ? current.enrolled.find(club->id) : current.enrolled.end();
    if (phase != Fights && enrolled != current.enrolled.end()) {
        phase = Closed;
        ends = nextBeginOf(enrolled->second, now());
    }
    auto m = reply<MSG_RESP_TERRITORY_TIME>(me);
    m.phase = phase;
    m.seconds = uint32_t(secondsUntil(ends));
    m.reward = armyOf(me).reward;
    constexpr uint16_t fromOtherValleys[] = {2, 3, 1};  // guilds that enrolled there, for each war of the day
    static_assert(std::size(fromOtherValleys) == std::size(m.enrolled));
    std::ranges::copy(fromOtherValleys, m.enrolled);
    for (const auto& [guild, slot] : current.enrolled) ++m.enrolled[slot - 1];
    me.send(m);
}

void requestTime(Account& me, const MSG_REQUEST_TERRITORY&) { sendTime(me); }  // message 3200

void enrol(Account& me, const MSG_REQUEST_TERRITORY_ENROLL& request) {  // message 3202
    using Answer = MSG_RESP_TERRITORY_ENROLL;
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId))) return me.send(Answer{.result = Answer::NotAllowed});
    const bool exists = request.slot >= 1 && request.slot <= WarsADay;
    if (war(me.world).phase != Enrols || !exists || isRunning(request.slot))
        return me.send(Answer{.result = Answer::TooLate});
    war(me.world).enrolled[club->id] = request.slot;
    for (Account* player : me.world.players()) {
        if (clubOf(*player) != club) continue;
        player->send(Answer{.result = Answer::Enrolled});
        sendTime(*player);
    }
}

// --- The guilds in a war

// Whether a guild can take part in a war. An enrolled guild can at the hour that it has chosen. Others can if
// a simulated player leads them, or if it is the first war, since they couldn't enrol before it.
bool canTakePart(const War& war, Club& club, int slot) {
    const auto chosen = war.enrolled.find(club.id);
    if (chosen != war.enrolled.end()) return chosen->second == slot;
    return war.turn == 1 || isSimulated(club.leader()->userId);
}

// Chooses the guilds for a war: first those that have enrolled for it, then others with players, then the
// rest.
std::vector<const Club*> chooseGuilds(World& world, int slot) {
    const War& current = war(world);
    std::vector<const Club*> all;
    for (Club& club : clubs(world).all)
        if (canTakePart(current, club, slot)) all.push_back(&club);
    std::ranges::stable_sort(all, std::greater{}, [&](const Club* club) {
        return std::pair(current.enrolled.contains(club->id), hasPlayers(*club));
    });
    all.resize(std::min(all.size(), MostGuilds));
    return all;
}

void beginWar(World& world, int slot) {
    War& current = war(world);
    ++current.turn;
    current.nextMove = now() + ms(Minute);
    const std::vector<const Club*> guilds = chooseGuilds(world, slot);
    current.clubs.clear();
    current.forts.clear();
    current.rally.clear();
    std::erase_if(current.enrolled, [=](const auto& chosen) { return chosen.second == slot; });
    for (const auto& [id, row] : tables().territoryForts()) current.forts[row->Id] = {};
    for (const Club* club : guilds) {
        current.clubs.push_back(club->id);
        const int32_t camp = campOf(current, club->id);
        current.forts[camp].holder = club->id;
        if (!hasPlayers(*club)) continue;
        // A guild with players also begins with the free forts next to its camp.
        for (const TerritoryFortLinkInfo& link : rowOf(camp)->links)
            if (int32_t& holder = current.forts[link.FortId].holder; !holder) holder = club->id;
    }
}

// --- Phases

// Starts the next phase. The first war begins as soon as a player is in a guild, later ones at the hours of
// the timetable. If no player was online during a war's hour, it isn't fought, and enrolled guilds fight on
// the next day.
void beginNextPhase(World& world) {
    War& current = war(world);
    const double ended = current.ends > 0 ? current.ends : now();
    switch (current.phase) {
        case Fights:
            endWar(world);
            current.phase = Waits;
            current.ends = now() + Pause;
            break;
        case Waits:
            current.phase = Enrols;
            current.ends = nextBegin(ended) - LastMinute;
            break;
        case Enrols:
            current.phase = Closed;
            current.ends = ended + LastMinute;
            break;
        case Closed:
            if (now() < ended + WarLasts) {
                current.phase = Fights;
                current.ends = ended + WarLasts;
                beginWar(world, slotAt(ended));
            } else {
                current.phase = Enrols;
                current.ends = nextBegin(now()) - LastMinute;
            }
            break;
    }
}

void advanceWar(Account& me) {
    if (!clubOf(me) || tables().territoryForts().empty()) return;
    World& world = me.world;
    if (now() >= war(world).ends) {
        beginNextPhase(world);
        for (Account* player : world.players()) {
            if (!clubOf(*player)) continue;
            sendTime(*player);
            sendWarResult(*player);
        }
    }
    sendWarResult(me);  // the player may have been offline when the war ended
    if (war(world).phase != Fights) return;
    march(world);
    expand(world);
}

}  // namespace

void InstallTerritory() {
    deleteWithGuild(&War::rally);
    deleteWithGuild(&War::won);
    deleteWithGuild(&War::enrolled);
    on(3200, requestTime);
    on(enrol);
    eachStep(advanceWar);
}

}  // namespace sample
