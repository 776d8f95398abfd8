// The players' line-ups for the Unmapped Moor and for the Sand Table.
#include "server/HeroTeams.h"

#include <algorithm>
#include <set>

#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/League.h"
#include "server/Runes.h"

namespace sample {

namespace {

constexpr uint8_t MostHeroes = 5;  // the most heroes in a line-up

struct HeroTeams {
    LineupIds home{2, 0, 1, 0, 3}, uncharted{};
};

void setHome(Account& me, const MSG_REQUEST_SETHEROLINEUP& m) {
    MSG_RESP_SETHEROLINEUP answer{.team = HomeTeam};
    LineupIds& home = me.get<HeroTeams>().home;
    home = {};
    std::set<int> families;
    for (const LineupPlace& place : Message::entries(m.places, m.count)) {
        const bool fits = answer.count < MostHeroes && place.position < home.size();
        if (!fits || !heroForTeam(me, place.hero, families)) continue;
        home[place.position] = place.hero;
        answer.places[answer.count++] = place;
    }
    me.send(answer);
}

void setUncharted(Account& me, const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& m) {
    LineupIds& team = me.get<HeroTeams>().uncharted;
    team = {};
    std::set<int> families;
    for (const auto& place : Message::entries(m.places, std::min(m.count, MostHeroes)))
        if (place.position >= 1 && place.position <= team.size() && heroForTeam(me, place.hero, families))
            team[place.position - 1u] = uint8_t(place.hero);
}

void tellUncharted(Account& me) {
    const LineupIds& team = me.get<HeroTeams>().uncharted;
    MSG_RESP_UNCHARTED_SYNC_LINEUP m{};
    for (size_t i = 0; i < team.size(); ++i)
        if (team[i]) {
            auto& place = m.places[m.count++];
            place.hero = team[i];
            place.position = uint8_t(i + 1);
        }
    me.send(m);
}

}  // namespace

void sendHeroExtras(Account& me) {
    const LineupIds& home = me.get<HeroTeams>().home;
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
        const Verse verse = verseOf(me, hero.id);
        entry.inscriptionLevel = verse.level;
        std::ranges::copy(verse.places, entry.inscriptions);
        for (size_t i = 0; i < home.size(); ++i)
            if (home[i] == hero.id) entry.lineup = uint8_t(i + 1);
    }
    extras.withLineups = 1;
    me.send(extras);
}

const LineupIds& homeLineup(Account& owner) { return owner.get<HeroTeams>().home; }
const LineupIds& unchartedLineup(Account& owner) { return owner.get<HeroTeams>().uncharted; }

void InstallHeroTeams() {
    whenHeroRemoved([](Account& me, uint8_t hero) {
        HeroTeams& teams = me.get<HeroTeams>();
        std::ranges::replace(teams.home, hero, uint8_t(0));
        std::ranges::replace(teams.uncharted, hero, uint8_t(0));
    });
    on(setHome);
    on(setUncharted);
    atLogin([](Account& me) {
        sendHeroExtras(me);
        tellUncharted(me);
    });
}

}  // namespace sample
