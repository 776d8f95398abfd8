// A player's heroes.
#pragma once

#include <set>
#include <span>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/HeroesRecords.h"
#include "server/Account.h"
#include "server/Clock.h"

namespace sample {

using Hero = MSG_RESP_HEROINFO_TEMPEX;

struct Heroes {
    explicit Heroes(Account& owner);
    std::vector<Hero> crew;                  // all heroes of the player
    uint8_t places = 20;                     // places for heroes, without those that the Calling Bell adds
    int honorRecruits = 0;                   // heroes recruited for ribbons, which set the next price
    uint32_t chances = 0;                    // rises with each draw, and decides the next hero or talent
    uint16_t drawn = 0;                      // a talent that was drawn, but isn't kept yet; 0: none
    double freeRecruit = 0, freeTalent = 0;  // when the next recruit and talent are free
    std::map<uint8_t, double> recover;       // dead heroes by id, and when they are revived
    std::map<uint16_t, std::vector<uint8_t>> towers;  // ids of heroes, by id of the tower
    auto fields() {
        return std::tie(crew, places, honorRecruits, chances, drawn, freeRecruit, freeTalent, recover,
                        towers);
    }

    // Null for an unknown id. The pointer is valid until a hero is added or removed.
    Hero* find(uint32_t id);
};
extern template Heroes& Account::get();

// --- Heroes in battles

// Returns a hero's values for a battle.
HeroSpec specOf(Account& owner, const Hero& hero);
// Lets a feature add to `specOf` what a hero wears or has learned.
void inHeroSpec(void (*add)(Account& owner, const Hero& hero, HeroSpec& spec));
// An `OwnedHero` is a hero as an object of the game. It is deleted together with its pet.
struct HeroDeleter {
    void operator()(::Hero* hero) const;
};
using OwnedHero = std::unique_ptr<::Hero, HeroDeleter>;
// Copies a hero's values to his record in a message. Only fields that all such records have are set.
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

// --- A player's heroes

int levelOf(const Hero& hero);
int bestHero(Account& me);  // the highest level of his heroes
int fighters(Account& me);  // number of his heroes, without those who only teach
// Adds a hero, even if no place is free: see `freePlaces`. The reference is valid until the next change.
const Hero& addHero(Account& me, uint16_t kind);
int freePlaces(Account& me);  // free places for further heroes; below 0 if he has more heroes than places
void addPlaces(Account& me, int count);  // adds places for heroes, and sends the game the new number
// Whether a hero is posted on a porch, at a carved post or in a tower, other than the building `besides`. He
// can't have two posts.
bool hasPost(Account& me, uint32_t hero, int32_t besides = 0);
// Whether these heroes are the player's own, and none is named twice.
bool areOwn(Account& me, std::span<const uint8_t> heroes);
// Checks a hero of a team that a request names, and adds his family to `families`. Returns null if the player
// doesn't have him, or if the team already has a hero of this family.
const Hero* heroForTeam(Account& me, uint32_t hero, std::set<int>& families);
// Deletes a hero. A new one may get his id, so each feature forgets what it has stored for him: see
// `whenHeroRemoved`.
void removeHero(Account& me, uint32_t id);
void whenHeroRemoved(void (*forget)(Account& me, uint8_t hero));

// --- Numbers of kinds, keepsakes and talents

// With a skin, a hero has another kind: his usual one plus this number.
constexpr uint16_t SkinOffset = 20'000;
// The families have ten kinds each; the family is named by the first of them.
constexpr int familyOf(uint16_t kind) { return (kind % SkinOffset - 1) / 10 * 10 + 1; }
// Returns the item that is a hero's keepsake. The player can turn it into the hero.
constexpr uint16_t keepsakeOf(int kind) { return uint16_t(6'000 + kind); }
// A talent's number: its kind, from 1 to `TalentKinds`, times ten, plus its level.
constexpr uint16_t talentOf(int kind, int level = 1) { return uint16_t(10 * kind + level); }
constexpr int talentKind(uint16_t talent) { return talent / 10; }
constexpr int TalentKinds = 8;

// --- Draws and offers

// The store's product for the season's offer, and how many calling cards it contains.
constexpr int SeasonProduct = 100, SeasonCards = 2;
constexpr int FreeDrawPause = 4 * Hour;  // seconds until the next free recruit or talent

// --- HeroGrowth.cpp

// Returns the experience that an item gives to a hero of a family, or to a pet; 0: none.
int lessonIn(uint16_t item, E_Lesson lesson, int family = 0);
// Returns the family of the hero to whom a keepsake belongs; 0: the item isn't a keepsake.
int familyIn(uint16_t keepsake);

// --- HeroManual.cpp

bool ownsSkin(Account& me, const Hero& hero);  // false for lent skins

// --- HeroRecovery.cpp

// Lets a dead hero recover. `when` is the time of his death; 0: now.
void startRecovery(Account& me, const Hero& hero, double when = 0);
// Revives the player's dead heroes who have a post and have nearly recovered. With `all`, it also revives as
// many of the others with a post as he can pay for.
void reviveForBattle(Account& me, bool all);

}  // namespace sample
