// Computes battle power: it grows with a player's buildings, heroes and soldiers, and opens features.
#include "server/BattlePower.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "server/Barracks.h"
#include "server/Feature.h"
#include "server/Guide.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Runes.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr int64_t PowerOfBeginner = 100;
// Battle power that isn't in the tables: for each level of a hero, a skill and so on, for a relic, and for
// each point of attack that clothes add.
constexpr int HeroLevel = 40, SkillLevel = 10, VerseLevel = 5, RuneLevel = 10, PetLevel = 5,
              GuardianLevel = 5, Relic = 50, SoldierLevel = 20, AttackOfClothes = 5;
constexpr int LevelsInRune = 20;  // a rune is made of four lines of level 5, and then has levels of its own

// Returns the battle power that tables give for a hero's peak, fate and heirloom.
int64_t powerInTables(const HeroSpec& hero) {
    StaticDB& db = tables();
    int64_t sum = db.GetAddBattlePowerByTopLevel(hero.peakLevel);
    const T_HeroInfo* kind = db.GetHeroInfo(hero.kind);
    const auto* fates = kind ? db.GetHeroFateLvVec(kind->Mark) : nullptr;
    for (size_t i = 0; fates && i < fates->size(); ++i)
        if ((*fates)[i].Lv == hero.fateLevel) sum += (*fates)[i].power;
    const SoulArmsLVInfo* heirloom = hero.soulArms.id ? db.GetSoulArmsLVInfo(hero.soulArms.level) : nullptr;
    if (!heirloom) return sum;
    sum += heirloom->GS + db.GetSoulArmsSkillPower(hero.soulArms.skill);
    for (uint16_t refined : hero.soulArms.refines) sum += db.GetSoulArmsRefinePower(refined);
    return sum;
}

// Returns the battle power of a hero: of what he has learned and what he wears. It is 0 for heroes who only
// teach: they don't fight, and the player loses nothing when they are used up.
int64_t worthOf(const HeroSpec& hero) {
    StaticDB& db = tables();
    if (const T_HeroInfo* kind = db.GetHeroInfo(hero.kind); kind && kind->UnFight) return 0;
    // Half of the battle power in the tables counts.
    int64_t worth = HeroLevel * hero.level + powerInTables(hero) / 2;
    if (hero.skillExp) worth += SkillLevel * db.GetHeroSkillLevel(hero.kind, *hero.skillExp);
    worth += VerseLevel * hero.posyLevel + GuardianLevel * hero.protectorLevel + (hero.hallow ? Relic : 0);
    for (uint16_t item : hero.posys)  // lines of verse, or a rune
        if (const T_EquipmentLvlInfo* row = db.GetConsumeItemInfo(item)) {
            const bool isRune = item > LastLine;
            worth += RuneLevel * (isRune ? LevelsInRune + row->Lvl : row->Lvl);
        }
    worth += AttackOfClothes * hero.skin[BonusAttack];
    return worth + (hero.pet.kind ? PetLevel * hero.pet.level : 0);
}

int64_t worthOf(Account& owner, const Town& town, const Heroes& heroes, const Barracks& barracks) {
    int64_t worth = 0;
    for (const Building& building : town.buildings)
        if (const T_BuildLvlInfo* level = levelOf(building)) worth += level->Fighting_Power;
    for (const Hero& hero : heroes.crew) worth += worthOf(specOf(owner, hero));
    for (auto [soldier, level] : barracks.levels) worth += SoldierLevel * level;
    return worth;
}

struct Might {
    // `atStart` is the worth of the town, heroes and soldiers with which the account started. What those
    // heroes wear is stored elsewhere, and counts as it is now.
    explicit Might(Account& owner) : atStart(worthOf(owner, Town(owner), Heroes(owner), Barracks(owner))) {}
    int64_t atStart;
    int64_t latest = 0;  // the worth when battle power was last computed; 0: it has to be computed anew
    int64_t most = 0;    // the highest battle power so far
};

// The battle power that `unlockNextMode` has added.
struct Fame {
    int32_t power = 0;
};

struct Scales {
    double next = 0;  // when to compute it again: once a second, since it takes long
};

// Computes the player's battle power, if his town, heroes or soldiers have changed. Returns whether they have.
bool update(Account& me) {
    me.get<Scales>().next = now() + 1'000;
    Might& might = me.get<Might>();
    const int64_t worth = worthOf(me, me.get<Town>(), me.get<Heroes>(), me.get<Barracks>());
    if (std::exchange(might.latest, worth) == worth) return false;
    // Newcomers begin with little battle power: as long as it is low, the client chooses a free place for
    // new buildings.
    constexpr int64_t aLevel = Profile::PowerALevel, lastLevel = 200;
    const int64_t atStart = me.begins.level > 1 ? me.begins.level * aLevel : PowerOfBeginner;
    const int64_t power = atStart + std::max<int64_t>(worth - might.atStart, 0) + me.get<Fame>().power;
    Profile& profile = me.get<Profile>();
    might.most = std::max(might.most, power);
    profile.level = uint8_t(std::clamp<int64_t>(power / aLevel, 1, lastLevel));
    profile.extraPower = int32_t(power - profile.level * aLevel);
    return true;
}

}  // namespace

// Modes that open for a newcomer, in the order of the battle power that they need. The letter about a
// mode comes with tickets for more attempts in it. If the mode has none, the tickets are for the Fog Road.
// Letters are translated as a whole, so each repeats the first sentence.
static const struct Opening {
    GameFeatureType feature;
    Guide guide;
    uint16_t ticket;
    const char* letter;
    uint8_t needs = 0;  // a building that the mode needs
} openings[] = {
    {FeatureDefensiveBattle, Guide::DefensiveBattle, DefenceTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Even the Grumbles want to see "
     "your hedge tonight. — Aunt Sixpence"},
    {FeatureTeamDungeon, Guide::TeamDungeon, TeamTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Three neighbours want you "
     "along: they wait at the stone by the wood. — Aunt Sixpence"},
    {FeatureHeroBattle, Guide::HeroBattle, HeroBattleTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Three show-offs don't believe a "
     "word, and come to see. — Aunt Sixpence"},
    {FeatureWorldBoss, Guide::WorldBoss, GrumbleTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. The Great Grumble can't sleep "
     "for it, and asks for you. — Aunt Sixpence"},
    {FeatureLeague, Guide::League, SweepTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Ten towns of the League want to "
     "see for themselves. — Aunt Sixpence",
     Houses::ContestGreen},
    {FeatureMultiPve, Guide::MultiPve, SweepTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Somebody would like to fight at "
     "its side. — Aunt Sixpence"},
    {FeatureGoblin, Guide::Goblin, SweepTicket,
     "The whole valley talks of your town, dear, and that makes it stronger. Put the kettle on: somebody "
     "will come. — Aunt Sixpence"},
};

static int32_t opensAt(const Opening& opening) {
    return Player_Power::GetFeatureOpenBattlePower(opening.feature);
}

bool isBelowFirstMode(Account& newcomer) {
    return int32_t(newcomer.get<Profile>().battlePower()) < opensAt(openings[0]);
}

// The letter names the first open mode whose guide the player hasn't seen; it may have been open for some
// time. If he has seen all guides, it announces the goblin, who comes every day.
void unlockNextMode(Account& newcomer) {
    const auto power = int32_t(newcomer.get<Profile>().battlePower());
    // Finds the first mode that `fits` and whose building the player has, if the mode needs one. Returns the
    // end if there is no such mode.
    const auto first = [&](auto fits) {
        return std::ranges::find_if(openings, [&](const Opening& opening) {
            return (!opening.needs || highestLevel(newcomer, opening.needs)) && fits(opening);
        });
    };
    const Opening* next = first([&](const Opening& o) { return opensAt(o) > power; });
    const int32_t reached = next == std::end(openings) ? power : opensAt(*next);
    newcomer.get<Fame>().power += reached - power;
    newcomer.get<Might>().latest = 0;  // so that his battle power is computed anew

    const Opening* named =
        first([&](const Opening& o) { return opensAt(o) <= reached && !wasGuided(newcomer, o.guide); });
    if (named == std::end(openings)) --named;  // the last entry: the goblin
    constexpr int32_t tries = 2;
    sendParcels(newcomer, named->letter, {{RewardItem, named->ticket, tries}});
}

bool hasReached(Account& me, int64_t power) {
    return std::max<int64_t>(me.get<Might>().most, me.get<Profile>().battlePower()) >= power;
}

void InstallBattlePower() {
    whileAway([](Account& me) {
        me.get<Might>().latest = 0;  // so that it is computed in any case
        update(me);
    });
    eachStep([](Account& me) {
        if (now() >= me.get<Scales>().next && update(me))
            tellAmount(me, AmountOfPower, int32_t(me.get<Profile>().battlePower()));
    });
}

}  // namespace sample
