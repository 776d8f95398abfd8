// A player's heroes.
#pragma once

#include <set>
#include <span>

#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/HeroesRecords.h"
#include "server/Account.h"

namespace sample {

using Hero = MSG_RESP_HEROINFO_TEMPEX;

struct Heroes {
    explicit Heroes(Account& owner);
    std::vector<Hero> crew;
    uint8_t places = 20;
    int honorRecruits = 0;
    uint32_t newcomers = 0;                           // who comes next
    uint16_t drawn = 0;                               // a talent that isn't kept yet
    double freeRecruit = 0, freeTalent = 0;           // when the next one costs nothing
    std::map<uint8_t, double> recover;                // who has fallen, and when he is well again
    std::map<uint16_t, std::vector<uint8_t>> towers;  // and who lives in them
    auto fields() {
        return std::tie(crew, places, honorRecruits, newcomers, drawn, freeRecruit, freeTalent, recover,
                        towers);
    }

    Hero* find(uint32_t id);
};

// All that he has with him where he fights. Each feature adds its own.
HeroSpec specOf(Account& owner, const Hero& hero);
// He himself, as the game has him, with his pet; both go with this.
struct HeroDeleter {
    void operator()(::Hero* hero) const;
};
using OwnedHero = std::unique_ptr<::Hero, HeroDeleter>;
void inHeroSpec(void (*add)(Account& owner, const Hero& hero, HeroSpec& spec));
// The part of it that all records of such battles have.
template <class Record>
void describe(Record& record, const HeroSpec& hero) {
    record.kind = hero.kind;
    record.talent = hero.talent;
    record.posyLevel = hero.posyLevel;
    record.posys = hero.posys;
    record.hallow = hero.hallow;
    record.fateLevel = hero.fateLevel;
    record.protectorLevel = hero.protectorLevel;
    record.peakLevel = hero.peakLevel;
}

int levelOf(const Hero& hero);
int bestHero(Account& me);  // his level
int fighters(Account& me);  // without those who only teach
// Somebody new. Whoever asks for him looks first whether there is a place, and only then pays.
const Hero& addHero(Account& me, uint16_t kind);
int freePlaces(Account& me);
void addPlaces(Account& me, int count);  // for more of them
// On a porch, at a carved post or in a tower. Nobody can be in two of them.
bool hasPost(Account& me, uint32_t hero, int32_t besides = 0);
// What a request names for a price: his own, and nobody twice.
bool areOwn(Account& me, std::span<const uint8_t> heroes);
// One more of those whom a request sends out together: his own, and of each family one. Null: he stays at home.
const Hero* heroForTeam(Account& me, uint32_t hero, std::set<int>& families);
// He goes for good. The next newcomer gets his number, and nothing else of his: each feature forgets him.
void removeHero(Account& me, uint32_t id);
void whenHeroRemoved(void (*forget)(Account& me, uint8_t hero));
// A hero in other clothes is of another kind, so much further on.
constexpr uint16_t SkinOffset = 20'000;
constexpr int familyOf(uint16_t kind) { return (kind % SkinOffset - 1) / 10 * 10 + 1; }
// What he has left in the bag: with enough of them he can be called.
constexpr uint16_t keepsakeOf(int kind) { return uint16_t(6'000 + kind); }
// What the store sells with the offer of the season, and how many calling cards that are.
constexpr int SeasonProduct = 100, SeasonCards = 2;

// --- HeroGrowth.cpp

// What one of them teaches somebody of that family, or a pet; 0: nobody learns anything from it. Books are for growing,
// pages and keepsakes for skills.
enum Shelf { Books = 0, Pages = 1 };
int lessonIn(uint16_t item, Shelf shelf, int family = 0);
// Whose family a keepsake is of; 0: it isn't one.
int familyIn(uint16_t keepsake);

// --- HeroManual.cpp

bool ownsSkin(Account& me, const Hero& hero);  // not only lent ones

// --- HeroRecovery.cpp

// He has fallen in a battle, which was then; 0: just now.
void startRecovery(Account& me, const Hero& hero, double when = 0);
// He wants to set out. Of the fallen with a place in the town those get up who are as good as well, and with `all` as
// many of the others as he can pay for.
void reviveForBattle(Account& me, bool all);

}  // namespace sample
