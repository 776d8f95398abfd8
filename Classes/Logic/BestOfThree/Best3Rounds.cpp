// Who fights in a round: the heroes of both line-ups with all that the match's messages say about them.
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"

namespace {

// Of each kind, the last entry for a hero counts. Without a place he stays away.
std::vector<HeroSpec> fighters(const Best3Lineup& lineup, const Best3Pets& pets,
                               const Best3SoulArmsLineup& arms, const Best3HeroBonuses& bonuses,
                               int firstPlace) {
    std::vector<HeroSpec> heroes;
    for (const Best3Hero& entry : Message::entries(lineup.heroes, lineup.count)) {
        const T_Positon* place = arenaTables().GetBest3BattlePos(uint8_t(entry.position + firstPlace));
        if (!place) continue;
        HeroSpec& hero = heroes.emplace_back(HeroSpec{.kind = entry.kind,
                                                      .id = entry.id,
                                                      .exp = entry.exp,
                                                      .skillExp = entry.skillExp,
                                                      .talent = entry.talent,
                                                      .posyLevel = entry.posyLevel,
                                                      .posys = entry.posys,
                                                      .hallow = entry.hallow,
                                                      .fateLevel = entry.fateLevel,
                                                      .protectorLevel = entry.protectorLevel,
                                                      .peakLevel = entry.peakLevel,
                                                      .x = uint16_t(place->PosX),
                                                      .y = uint16_t(place->PosY)});
        for (const auto& bonus : Message::entries(bonuses.heroes, bonuses.count))
            if (bonus.hero == entry.id) hero.skin = bonus.skin;
        for (const auto& pet : Message::entries(pets.pets, pets.count))
            if (pet.hero == entry.id && pet.kind)
                hero.pet = {.kind = pet.kind, .id = pet.kind, .level = pet.level, .skillExp = pet.skillExp};
        for (const EctypeSoulArms& one : Message::entries(arms.arms, arms.count))
            if (one.hero == entry.id && one.id) hero.soulArms = one;
    }
    return heroes;
}

}  // namespace

void BestOfThree::showRound(int round) {
    constexpr int ownPlaces = 0, otherPlaces = 10;
    if (round < 1 || round > int(m_lineups.size())) return;
    const auto i = size_t(round - 1);
    DungePlayer* enemy = DungePlayer::Instance();
    enemy->ShowBest3Round(round,
                          fighters(match.others.lineups[i], match.others.pets[i], match.otherArms.arms[i],
                                   match.otherSkins.heroes[i], otherPlaces),
                          fighters(match.own.lineups[i], match.own.pets[i], match.ownArms.arms[i],
                                   match.ownSkins.heroes[i], ownPlaces));
    enemy->SetUserId(match.own.opponent);
}
