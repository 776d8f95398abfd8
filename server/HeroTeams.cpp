// The players' line-ups for the Unmapped Moor and for the Sand Table.
#include <algorithm>
#include <array>

#include "Classes/Net/HeroTeamRecords.h"
#include "server/Feature.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/League.h"
#include "server/Runes.h"

namespace sample {

namespace {

constexpr uint8_t Most = 5;  // heroes in a line-up

struct HeroTeams {
    // Hero ids by cell; 0: empty.
    std::array<uint8_t, 9> home{2, 0, 1, 0, 3, 0, 0, 0, 0}, uncharted{};
};

void setHome(Account& me, const MSG_REQUEST_SETHEROLINEUP& m) {
    MSG_RESP_SETHEROLINEUP answer{.team = HomeTeam};
    std::array<uint8_t, 9>& home = me.get<HeroTeams>().home;
    home = {};
    std::set<int> families;
    for (const LineupPlace& place : Message::entries(m.places, m.count)) {
        if (answer.count == Most || place.position >= home.size() || !heroForTeam(me, place.hero, families))
            continue;
        home[place.position] = place.hero;
        answer.places[answer.count++] = place;
    }
    me.send(answer);
}

void setUncharted(Account& me, const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& m) {
    std::array<uint8_t, 9>& team = me.get<HeroTeams>().uncharted;
    team = {};
    std::set<int> families;
    for (const auto& place : Message::entries(m.places, std::min(m.count, Most)))
        if (place.position >= 1 && place.position <= team.size() && heroForTeam(me, place.hero, families))
            team[place.position - 1u] = uint8_t(place.hero);
}

void greet(Account& me) {
    sendHeroExtras(me);
    const HeroTeams& teams = me.get<HeroTeams>();
    MSG_RESP_UNCHARTED_SYNC_LINEUP uncharted{};
    for (size_t i = 0; i < teams.uncharted.size(); ++i)
        if (teams.uncharted[i]) {
            auto& place = uncharted.places[uncharted.count++];
            place.hero = teams.uncharted[i];
            place.position = uint8_t(i + 1);
        }
    me.send(uncharted);
}

}  // namespace

void sendHeroExtras(Account& me) {
    const HeroTeams& teams = me.get<HeroTeams>();
    MSG_RESP_EXTENDHEROINFOEX extras{};
    extras.head = {1560};
    extras.userId = me.userId;
    for (const Hero& hero : me.get<Heroes>().crew) {
        if (extras.count == std::size(extras.heroes)) {  // more follow
            me.send(extras);
            extras.count = 0;
        }
        auto& entry = extras.heroes[extras.count++];
        entry = {.hero = hero.id};
        entry.fallen = isDeadInLeague(me, hero.id);
        const Verse letters = verseOf(me, hero.id);
        entry.inscriptionLevel = letters.level;
        std::copy(letters.places.begin(), letters.places.end(), entry.inscriptions);
        for (size_t i = 0; i < teams.home.size(); ++i)
            if (teams.home[i] == hero.id) entry.lineup = uint8_t(i + 1);
    }
    extras.withLineups = 1;
    me.send(extras);
}

const std::array<uint8_t, 9>& homeLineup(Account& owner) { return owner.get<HeroTeams>().home; }
const std::array<uint8_t, 9>& unchartedLineup(Account& owner) { return owner.get<HeroTeams>().uncharted; }

void InstallHeroTeams() {
    whenHeroRemoved([](Account& me, uint8_t hero) {
        HeroTeams& teams = me.get<HeroTeams>();
        std::ranges::replace(teams.home, hero, uint8_t(0));
        std::ranges::replace(teams.uncharted, hero, uint8_t(0));
    });
    on(setHome);
    on(setUncharted);
    atLogin(greet);
}

}  // namespace sample
