// Battle power grows with all that makes a town and its heroes stronger, and opens what they have become
// strong enough for.
#include "server/BattlePower.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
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

constexpr uint8_t Power = 4;  // of what message 1006 counts
constexpr int64_t ALevel = 1'025, Beginner = 100;
// What a level more is worth, where the tables don't say.
constexpr int HeroLevel = 40, SkillLevel = 10, VerseLevel = 5, RuneLevel = 10, PetLevel = 5,
              GuardianLevel = 5, Relic = 50, SoldierLevel = 20, AttackOfClothes = 5,
              BestVerse = 20;  // four lines of level 5, of which a rune is made

// What the tables name themselves: peaks, fates and heirlooms.
int64_t figureOf(const HeroSpec& hero) {
    StaticDB& db = tables();
    int64_t sum = db.GetAddBattlePowerByTopLevel(hero.peakLevel);
    const T_HeroInfo* kind = db.GetHeroInfo(hero.kind);
    const auto* fates = kind ? db.GetHeroFateLvVec(kind->Mark) : nullptr;
    for (size_t i = 0; fates && i < fates->size(); ++i)
        if ((*fates)[i].Lv == hero.fateLevel) sum += (*fates)[i].power;
    if (const SoulArmsLVInfo* level =
            hero.soulArms.id ? db.GetSoulArmsLVInfo(hero.soulArms.level) : nullptr) {
        sum += level->GS + db.GetSoulArmsSkillPower(hero.soulArms.skill);
        for (uint16_t refined : hero.soulArms.refines) sum += db.GetSoulArmsRefinePower(refined);
    }
    return sum;
}

// What a hero has with him, and what he has learned. Those who only teach don't fight, and nothing is lost when
// they go.
int64_t worthOf(const HeroSpec& hero) {
    StaticDB& db = tables();
    if (const T_HeroInfo* kind = db.GetHeroInfo(hero.kind); kind && kind->UnFight) return 0;
    int64_t worth = HeroLevel * hero.level + figureOf(hero) / 2;  // made for heroes alone, without a town
    if (hero.skillExp) worth += SkillLevel * db.GetHeroSkillLevel(hero.kind, *hero.skillExp);
    worth += VerseLevel * hero.posyLevel + GuardianLevel * hero.protectorLevel + (hero.hallow ? Relic : 0);
    for (uint16_t rune : hero.posys)
        if (const T_EquipmentLvlInfo* row = db.GetConsumeItemInfo(rune))
            worth += RuneLevel * (rune > LastLine ? BestVerse + row->Lvl : row->Lvl);
    constexpr size_t attack = 1;
    worth += AttackOfClothes * hero.skin[attack];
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
    // As the player began; what he carries stands in many places, and is counted as it is now.
    explicit Might(Account& owner) : first(worthOf(owner, Town(owner), Heroes(owner), Barracks(owner))) {}
    int64_t first, last = 0;
    int64_t most = 0;  // battle power until now
};

// What others say of him, on top of what he has.
struct Fame {
    int32_t power = 0;
};

struct Scales {
    double next = 0;  // it is much to weigh: once a second is enough
};

bool hasGrown(Account& me) {
    me.get<Scales>().next = now() + 1'000;
    Might& might = me.get<Might>();
    const int64_t worth = worthOf(me, me.get<Town>(), me.get<Heroes>(), me.get<Barracks>());
    if (std::exchange(might.last, worth) == worth) return false;
    // Whoever is new begins with next to nothing: as long as that lasts, the game finds a place for each new
    // house by itself.
    const int64_t before = me.begins.level > 1 ? me.begins.level * ALevel : Beginner;
    const int64_t power = before + std::max<int64_t>(worth - might.first, 0) + me.get<Fame>().power;
    Profile& profile = me.get<Profile>();
    might.most = std::max(might.most, power);
    profile.level = uint8_t(std::clamp<int64_t>(power / ALevel, 1, 200));
    profile.more = int32_t(power - profile.level * ALevel);
    return true;
}

}  // namespace

// What opens for a newcomer, in the order in which guides lead there. The ticket is for one more try.
static const struct Opening {
    GameFeatureType feature;
    Guide guide;
    uint16_t ticket;
    const char* letter;
    uint8_t needs = 0;  // a house
} openings[] = {
    {FeatureDefensiveBattle, Guide::DefensiveBattle, 56,
     "The whole valley talks of your town, dear, and that makes it stronger. Even the Grumbles want to see "
     "your hedge tonight. — Aunt Sixpence"},
    {FeatureTeamDungeon, Guide::TeamDungeon, 67,
     "The whole valley talks of your town, dear, and that makes it stronger. Three neighbours want you "
     "along: they wait at the stone by the wood. — Aunt Sixpence"},
    {FeatureHeroBattle, Guide::HeroBattle, 57,
     "The whole valley talks of your town, dear, and that makes it stronger. Three show-offs don't believe a "
     "word, and come to see. — Aunt Sixpence"},
    {FeatureWorldBoss, Guide::WorldBoss, 47,
     "The whole valley talks of your town, dear, and that makes it stronger. The Great Grumble can't sleep "
     "for it, and asks for you. — Aunt Sixpence"},
    {FeatureLeague, Guide::League, 52,
     "The whole valley talks of your town, dear, and that makes it stronger. Ten towns of the League want to "
     "see for themselves. — Aunt Sixpence",
     Houses::ContestGreen},
    {FeatureMultiPve, Guide::MultiPve, 52,
     "The whole valley talks of your town, dear, and that makes it stronger. Somebody would like to fight at "
     "its side. — Aunt Sixpence"},
    {FeatureGoblin, Guide::Goblin, 52,
     "The whole valley talks of your town, dear, and that makes it stronger. Put the kettle on: somebody "
     "will come. — Aunt Sixpence"},
};

static int32_t opensAt(const Opening& opening) {
    return Player_Power::GetFeatureOpenBattlePower(opening.feature);
}

bool isBelowFirstMode(Account& newcomer) {
    return int32_t(newcomer.get<Profile>().battlePower()) < opensAt(openings[0]);
}

// He becomes strong enough for what is next, and the letter names what he is led to first: that may have waited for him
// since yesterday. Whoever knows everything hears that somebody will come, as on every day.
void unlockNextMode(Account& newcomer) {
    const auto power = int32_t(newcomer.get<Profile>().battlePower());
    const auto first = [&](auto isIt) {
        return std::ranges::find_if(openings, [&](const Opening& opening) {
            return (!opening.needs || highestLevel(newcomer, opening.needs)) && isIt(opening);
        });
    };
    const Opening* next = first([&](const Opening& o) { return opensAt(o) > power; });
    const int32_t reached = next == std::end(openings) ? power : opensAt(*next);
    newcomer.get<Fame>().power += reached - power;
    newcomer.get<Might>().last = 0;

    const Opening* named =
        first([&](const Opening& o) { return opensAt(o) <= reached && !wasGuided(newcomer, o.guide); });
    if (named == std::end(openings)) --named;
    constexpr int32_t tries = 2;
    sendParcels(newcomer, named->letter, {{RewardItem, named->ticket, tries}});
}

bool hasReached(Account& me, int64_t power) {
    return std::max<int64_t>(me.get<Might>().most, me.get<Profile>().battlePower()) >= power;
}

void InstallBattlePower() {
    whileAway([](Account& me) {
        me.get<Might>().last = 0;
        hasGrown(me);
    });
    eachStep([](Account& me) {
        if (now() >= me.get<Scales>().next && hasGrown(me))
            tellAmount(me, Power, int32_t(me.get<Profile>().battlePower()));
    });
}

}  // namespace sample
