// Who fights for a fort: the heroes of both line-ups, with all values that the battle needs.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/TerritoryWar.h"

namespace sample {

std::vector<PlacedHero> fightersOf(Account& player, int lineup) {
    std::vector<PlacedHero> found;
    Heroes& heroes = player.get<Heroes>();
    if (!isSimulated(player.userId)) {
        const TerritoryLineup& chosen = armyOf(player).lineups[lineup];
        for (const TerritoryLineupHero& place : Message::entries(chosen.heroes, chosen.count))
            if (const Hero* hero = heroes.find(place.hero))
                found.push_back({.hero = hero, .square = place.cell});
        return found;
    }
    // Simulated players send their first heroes who can fight.
    constexpr size_t most = 3;
    for (const Hero& hero : heroes.crew) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        if (kind && !kind->UnFight && found.size() < most)
            found.push_back({.hero = &hero, .square = uint8_t(found.size() + 1)});
    }
    return found;
}

namespace {

// Returns a hero's values with his pet and equipment. The bonuses of his skins are stored in `skin`, since
// the client gets them in a message of their own.
TerritoryBattleVideoEx::HeroEntry entryOf(Account& owner, const PlacedHero& fighter,
                                          uint32_t (&skin)[TerritoryBattleVideoHeroAddAttr::Bonuses]) {
    const HeroSpec spec = specOf(owner, *fighter.hero);
    std::ranges::copy(spec.skin, skin);
    return {.pet = spec.pet.kind,
            .petLevel = uint16_t(spec.pet.level),
            .id = fighter.hero->id,
            .kind = fighter.hero->kind,
            .level = uint8_t(spec.level),
            .skillLevel = uint8_t(spec.skillLevel),
            .talent = spec.talent,
            .posys = spec.posys,
            .posyLevel = spec.posyLevel,
            .position = fighter.square,
            .fateLevel = spec.fateLevel,
            .protectorLevel = spec.protectorLevel,
            .peakLevel = spec.peakLevel,
            .soulArms = spec.soulArms};
}

}  // namespace

FortBattle battleAt(World& world, int32_t id, const Fort& fort) {
    FortBattle battle;
    auto& [video, skins] = battle;
    video.number = skins.number = fort.fights;
    video.seed = uint32_t(int64_t(fort.began)) + uint32_t(id);
    if (Account* attacker = world.find(fort.attacks.userId)) {
        setText(video.attackerName, attacker->get<Profile>().name);
        for (const PlacedHero& fighter : fightersOf(*attacker, fort.attacks.lineup)) {
            const size_t i = video.attackerCount++;
            video.attackers[i] = entryOf(*attacker, fighter, skins.attackers[i]);
        }
    }
    if (Account* defender = world.find(fort.defends.userId)) {
        setText(video.defenderName, defender->get<Profile>().name);
        for (const PlacedHero& fighter : fightersOf(*defender, fort.defends.lineup)) {
            const size_t i = video.defenderCount++;
            video.setDefender(i, entryOf(*defender, fighter, skins.defenders[i]));
        }
    } else if (const TerritoryFortInfo* row = rowOf(id)) {
        video.lineup = uint8_t(std::max(row->NpcLineup, 1));
    }
    return battle;
}

}  // namespace sample
