// Creates the heroes of both line-ups of a round from the match's messages.
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"

namespace {

// Leaves out heroes without a valid position.
std::vector<HeroSpec> fighters(const Best3Lineup& lineup, const Best3Pets& pets,
                               const Best3SoulArmsLineup& arms, const Best3HeroBonuses& bonuses,
                               int firstPlace, const SceneStage& stage) {
    std::vector<HeroSpec> heroes;
    for (const Best3Hero& entry : Message::entries(lineup.heroes, lineup.count)) {
        const T_Positon* place = arenaTables().GetBest3BattlePos(uint8_t(entry.position + firstPlace));
        if (!place) continue;
        const battle::Point at = stage.GetMapPositionByCell(int(place->PosX), int(place->PosY), true);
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
                                                      .x = uint16_t(at.x),
                                                      .y = uint16_t(at.y)});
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

std::vector<HeroSpec> BestOfThree::fightersIn(const Match& match, int round, bool own,
                                              const SceneStage& stage) {
    constexpr int ownPlaces = 0, otherPlaces = 10;
    const auto i = size_t(round - 1);
    return own ? fighters(match.own.lineups[i], match.own.pets[i], match.ownArms.arms[i],
                          match.ownSkins.heroes[i], ownPlaces, stage)
               : fighters(match.others.lineups[i], match.others.pets[i], match.otherArms.arms[i],
                          match.otherSkins.heroes[i], otherPlaces, stage);
}

void BestOfThree::showRound(int round) {
    if (round < 1 || round > int(m_lineups.size())) return;
    DungePlayer* enemy = DungePlayer::Instance();
    enemy->ShowBest3Round(
        round, [&](bool own, const SceneStage& stage) { return fightersIn(match, round, own, stage); });
    enemy->SetUserId(match.own.opponent);
}
