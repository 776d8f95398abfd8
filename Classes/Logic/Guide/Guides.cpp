#include "Classes/Logic/Guide/Guides.h"

// Returns what follows "GuideFrame" in the name of the guide's screen; empty for values that aren't guides.
static std::string nameOf(Guide guide) {
    switch (guide) {
        case Guide::Training: return "Training";
        case Guide::Magic: return "Magic";
        case Guide::HeroAltar: return "HeroAltar";
        case Guide::HeroSite: return "HeroSite";
        case Guide::DungenSub: return "DungenSub";
        case Guide::CampActive: return "CampActive";
        case Guide::BuildingConsortia: return "BuildingConsortia";
        case Guide::MyConsortia: return "MyConsortia";
        case Guide::ConsortiaBuff: return "ConsortiaBuff";
        case Guide::ConsortiaBoss: return "ConsortiaBoss";
        case Guide::RewardTask: return "RewardTask";
        case Guide::CampDungeon: return "CampDungeon";
        case Guide::BuildingCamp: return "BuildingCamp";
        case Guide::HeroClip: return "HeroClip";
        case Guide::Battle: return "Battle";
        case Guide::MainTask: return "MainTask";
        case Guide::DefensiveBattle: return "DefensiveBattle";
        case Guide::HeroDevour: return "HeroDevour";
        case Guide::HeroTower: return "HeroTower";
        case Guide::TowerEvolution: return "TowerEvolution";
        case Guide::BuildingPet: return "BuildingPet";
        case Guide::SoulArms: return "SoulArms";
        case Guide::SevenDay: return "SevenDay";
        case Guide::HeroFate: return "HeroFate";
        case Guide::Goblin: return "Goblin";
        case Guide::MultiPve: return "MultiPve";
        case Guide::Festival: return "Festival";
        case Guide::Cartoon: return "Cartoon";
        case Guide::FirstBattle: return "FirstBattle";
        case Guide::FirstBattleEnd: return "FirstBattleEnd";
        case Guide::Barracks: return "Barracks";
        case Guide::Name: return "Name";
        case Guide::PetEgg: return "PetEgg";
        case Guide::Pet: return "Pet";
        case Guide::JoinConsortia: return "JoinConsortia";
        case Guide::ConsortiaActivity: return "ConsortiaActivity";
        case Guide::Nobility: return "Nobility";
        case Guide::Racing: return "Racing";
        case Guide::TeamDungeon: return "TeamDungeon";
        case Guide::HeroBattle: return "HeroBattle";
        case Guide::WorldBoss: return "WorldBoss";
        case Guide::League: return "League";
        case Guide::HeroChampionship: return "HeroChampionship";
        case Guide::Best3Start: return "Best3Start";
        case Guide::Best3Team: return "Best3Team";
        case Guide::Best3: return "Best3";
        case Guide::SandTable: return "SandTable";
        case Guide::HeroPosy: return "HeroPosy";
        case Guide::BuildingTotem: return "BuildingTotem";
        case Guide::HeroTotem: return "HeroTotem";
        case Guide::HeroPromotion: return "HeroPromotion";
        case Guide::HeroAwake: return "HeroAwake";
        case Guide::HeroTopLevel: return "HeroTopLevel";
        case Guide::SpellFirecracker:
        case Guide::SpellHail:
        case Guide::SpellKettle:
        case Guide::Count:
        case Guide::None: return "";
    }
    return std::to_string(int(guide));  // a later guide, which its feature declares
}

std::string Guides::screenName(Guide guide) {
    const std::string name = guide < Guide::Count ? nameOf(guide) : "";
    return name.empty() ? "" : "GuideFrame" + name;
}
