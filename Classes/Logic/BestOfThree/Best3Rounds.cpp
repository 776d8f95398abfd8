// Creates the heroes of both sides for a round of a match from its messages.
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Object/HeroSpec.h"

namespace {

// What the messages contain about one side in one round.
struct Side {
    const Best3Lineup& lineup;
    const Best3Pets& pets;
    const Best3SoulArmsLineup& arms;
    const Best3Skins& skins;
    int firstRow;  // the row of position 1 in the table of positions
};

// Leaves out heroes without a valid position.
std::vector<HeroSpec> fighters(const Side& side, const SceneStage& stage) {
    std::vector<HeroSpec> heroes;
    for (const Best3Hero& entry : Message::entries(side.lineup.heroes, side.lineup.count)) {
        const T_Positon* place = arenaTables().GetBest3BattlePos(uint8_t(side.firstRow + entry.position - 1));
        if (!place) continue;
        const battle::Point at =
            stage.GetMapPositionByCell(int(place->PosX), int(place->PosY), SceneStage::Centre);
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
        for (const auto& skins : Message::entries(side.skins.heroes, side.skins.count))
            if (skins.hero == entry.id) hero.skin = skins.skin;
        for (const auto& pet : Message::entries(side.pets.pets, side.pets.count))
            if (pet.hero == entry.id && pet.kind)
                hero.pet = {.kind = pet.kind, .id = pet.kind, .level = pet.level, .skillExp = pet.skillExp};
        for (const EctypeSoulArms& arms : Message::entries(side.arms.arms, side.arms.count))
            if (arms.hero == entry.id && arms.id) hero.soulArms = arms;
    }
    return heroes;
}

}  // namespace

std::vector<HeroSpec> BestOfThree::fightersIn(const Match& match, int round, bool own,
                                              const SceneStage& stage) {
    constexpr int ownFirstRow = 1, otherFirstRow = 11;
    const auto i = size_t(round - 1);
    const Side side = own ? Side{.lineup = match.own.lineups[i],
                                 .pets = match.own.pets[i],
                                 .arms = match.ownArms.arms[i],
                                 .skins = match.ownSkins.skins[i],
                                 .firstRow = ownFirstRow}
                          : Side{.lineup = match.other.lineups[i],
                                 .pets = match.other.pets[i],
                                 .arms = match.otherArms.arms[i],
                                 .skins = match.otherSkins.skins[i],
                                 .firstRow = otherFirstRow};
    return fighters(side, stage);
}

void BestOfThree::showRound(int round) {
    if (round < 1 || round > Best3Rounds) return;
    DungePlayer* enemy = DungePlayer::Instance();
    enemy->ShowBest3Round(
        round, [&](bool own, const SceneStage& stage) { return fightersIn(match, round, own, stage); });
    enemy->SetUserId(match.own.opponent);  // `ShowBest3Round` has reset the enemy
}
