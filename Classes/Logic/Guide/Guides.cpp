#include "Classes/Logic/Guide/Guides.h"

namespace {

constexpr const char* names[] = {
    "Training",
    "Magic",
    "HeroAltar",
    "HeroSite",
    "DungenSub",
    "CampActive",
    "BuildingConsortia",
    "MyConsortia",
    "ConsortiaBuff",
    "ConsortiaBoss",
    "RewardTask",
    "CampDungeon",
    "BuildingCamp",
    "HeroClip",
    "Battle",
    "",
    "",
    "",
    "MainTask",
    "DefensiveBattle",
    "HeroDevour",
    "HeroTower",
    "TowerEvolution",
    "BuildingPet",
    "SoulArms",
    "SevenDay",
    "HeroFate",
    "Goblin",
    "MultiPve",
    "Festival",
    "Cartoon",
    "FirstBattle",
    "FirstBattleEnd",
    "Barracks",
    "Name",
    "PetEgg",
    "Pet",
    "JoinConsortia",
    "ConsortiaActivity",
    "Nobility",
    "Racing",
    "TeamDungeon",
    "HeroBattle",
    "WorldBoss",
    "League",
    "HeroChampionship",
    "Best3Start",
    "Best3Team",
    "Best3",
    "SandTable",
    "HeroPosy",
    "BuildingTotem",
    "HeroTotem",
    "HeroPromotion",
    "HeroAwake",
    "HeroTopLevel",
};
static_assert(std::size(names) == size_t(Guide::HeroTopLevel) + 1);

}  // namespace

std::string Guides::screenName(Guide guide) {
    if (guide >= Guide::Count) return "";
    const auto bit = size_t(guide);
    const std::string name = bit < std::size(names) ? names[bit] : std::to_string(bit);
    return name.empty() ? "" : "GuideFrame" + name;
}
