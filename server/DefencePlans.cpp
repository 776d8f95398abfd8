#include "server/DefencePlans.h"

#include <algorithm>
#include <set>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Town.h"

namespace sample {

namespace {

struct DefenceHouses {
    std::map<uint8_t, uint8_t> levels;  // by kind of building; the others have level 1
    uint8_t learns = 0;                 // kind that is being upgraded; 0: none
    double ends = 0;                    // when the upgrade ends, by now()
    auto fields() { return std::tie(levels, learns, ends); }
    uint8_t levelOf(uint8_t kind) const {
        const auto known = levels.find(kind);
        return known == levels.end() ? uint8_t(1) : known->second;
    }
};

void fill(TeamDefendBuilding::PorchHero& porch, Account& owner, const Hero& hero) {
    const HeroSpec spec = specOf(owner, hero);
    porch.id = uint8_t(hero.id);
    porch.skin = spec.skin;
    porch.level = uint8_t(std::min<uint32_t>(spec.level, UINT8_MAX));
    porch.skillLevel = tables().GetHeroSkillLevel(hero.kind, hero.skillExp);
    describe(porch, spec);
}

// The level of the bonus that a hero gives to his tower.
uint8_t bonusLevel(const Hero& hero) {
    constexpr int heroLevels = 20, highest = 7;  // the bonus rises every 20 levels of the hero
    return uint8_t(std::min(1 + levelOf(hero) / heroLevels, highest));
}

// Completes a layout with what games don't send: the values of the heroes, and the levels of the buildings.
TeamDefendBuilding complete(Account& owner, TeamDefendBuilding plan) {
    plan.count = std::min<uint8_t>(plan.count, TeamDefendBuilding::Buildings);
    std::set<const Hero*> posted;
    // Returns the hero; null if the player doesn't have him, or if he already has a post in this layout.
    const auto post = [&](uint8_t id) -> const Hero* {
        const Hero* hero = owner.get<Heroes>().find(id);
        return hero && posted.insert(hero).second ? hero : nullptr;
    };
    for (TeamDefendBuilding::PorchHero& porch : plan.porches) {
        const Hero* hero = post(porch.id);
        porch = {};
        if (hero) fill(porch, owner, *hero);
    }
    for (TeamDefendBuilding::Crew& crew : plan.towers) {
        std::ranges::fill(crew.levels, uint8_t(0));
        for (uint8_t id : Message::entries(crew.heroes, crew.count)) {
            const Hero* hero = post(id);
            const T_HeroInfo* kind = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
            if (kind && kind->Quality < std::size(crew.levels))
                crew.levels[kind->Quality] = bonusLevel(*hero);
        }
    }
    size_t next = 0;
    for (const auto& [kind, row] : tables().teamDefendBuildings())
        if (next < std::size(plan.levels))
            plan.levels[next++] = {.kind = uint8_t(kind),
                                   .level = owner.get<DefenceHouses>().levelOf(uint8_t(kind))};
    return plan;
}

// Whether a building is inside the layout, and doesn't overlap those that are already in `plan`.
bool fits(const TeamDefendBuilding& plan, const TeamDefendBuilding::House& wanted) {
    // The layout's width and height in cells, including the path on one side.
    constexpr int garden = 22;
    const T_BuildInfo* row = tables().GetBuildInfo(wanted.kind);
    if (!row || std::max(wanted.x, wanted.y) + row->Lattice1 > garden) return false;
    // `overlaps` needs two different ids.
    const auto inTown = [](const TeamDefendBuilding::House& house, uint16_t id) {
        return Building{.x = house.x, .y = house.y, .id = id, .baseId = house.kind};
    };
    return std::ranges::none_of(Message::entries(plan.houses, plan.count), [&](const auto& house) {
        return overlaps(inTown(wanted, 1), inTown(house, 2));
    });
}

}  // namespace

// Simulated players have three towers and a porch.
TeamDefendBuilding planOf(Account& owner) {
    TeamDefendBuilding plan = owner.get<DefencePlan>().layout;
    if (!owner.get<DefencePlan>().brought) {
        const TeamDefendBuilding::House houses[] = {{.x = 1, .y = 1, .kind = Houses::BoltTower},
                                                    {.x = 13, .y = 1, .kind = Houses::SoupTower},
                                                    {.x = 1, .y = 13, .kind = Houses::ChimeTower},
                                                    {.x = 7, .y = 7, .kind = Houses::HeroPorch}};
        for (const auto& house : houses) plan.houses[plan.count++] = house;
        const auto& crew = owner.get<Heroes>().crew;
        if (!crew.empty()) plan.porches[0].id = crew[size_t(owner.userId) % crew.size()].id;
    }
    return complete(owner, plan);
}

TeamDefendHelpers helpersOf(Account& owner, const TeamDefendBuilding& plan) {
    TeamDefendHelpers helpers{};
    for (size_t porch = 0; porch < std::size(plan.porches); ++porch) {
        const Hero* hero = owner.get<Heroes>().find(plan.porches[porch].id);
        if (!hero) continue;
        const HeroSpec spec = specOf(owner, *hero);
        helpers.arms[porch].arms = spec.soulArms;
        if (const HeroSpec::Pet& pet = spec.pet; pet.kind)
            helpers.pets[porch] = {.skillExp = pet.skillExp.value_or(0),
                                   .kind = pet.kind,
                                   .level = uint16_t(pet.level),
                                   .hero = hero->id};
    }
    return helpers;
}

void bring(Account& me, const TeamDefendBuilding& plan) {
    TeamDefendBuilding kept = plan;
    kept.count = 0;
    std::map<uint8_t, int> counts;
    for (const auto& house : Message::entries(plan.houses, plan.count)) {
        const T_TeamDefendBuilding* kind = tables().teamDefendBuildings().find(house.kind);
        if (!kind || !fits(kept, house)) continue;
        if (kind->LimitNumber && counts[house.kind] >= kind->LimitNumber) continue;
        ++counts[house.kind];
        kept.houses[kept.count++] = house;
    }
    me.get<DefencePlan>() = {.brought = true, .layout = kept};
}

bool hasHouse(const TeamDefendBuilding& plan) {
    // In such layouts only hedges have this subtype.
    constexpr int hedge = int(HouseKind::HedgeWall) % 100;
    return std::ranges::any_of(Message::entries(plan.houses, plan.count), [](const auto& house) {
        const T_BuildInfo* kind = tables().GetBuildInfo(house.kind);
        return kind && kind->SubType != hedge;
    });
}

// --- Upgrades of buildings

namespace {

// Raises the level of the building that is being upgraded, and returns its kind.
uint8_t finishLearning(DefenceHouses& houses) {
    const uint8_t kind = std::exchange(houses.learns, uint8_t(0));
    houses.levels[kind] = uint8_t(houses.levelOf(kind) + 1);
    return kind;
}

void learn(Account& me, const MSG_REQUEST_TEAMDEFEND_VALUE& request) {  // message 2734
    DefenceHouses& houses = me.get<DefenceHouses>();
    const int level = houses.levelOf(request.value) + 1;
    const T_TeamDefendBuildingLvlUp* next = tables().GetTeamDefendBuildingLvlUp(request.value, level);
    const T_BuildLvlInfo* row = tables().GetBuildLvlInfo(request.value, uint8_t(level));
    MSG_RESP_TEAMDEFEND_LEVELUP m{.result = m.Refused, .kind = request.value};
    if (next && row && !houses.learns) {
        const Goods price[] = {{.type = CostMoney, .amount = next->coins},
                               {.type = CostCrystal, .amount = next->dew},
                               {.type = CostHonor, .amount = next->ribbons}};
        if (payAll(me, price)) {
            houses.learns = request.value;
            houses.ends = now() + seconds(row->Upgrade_Time * habitFactor(me, PetsBuildTime));
            m.result = m.Begun;
            m.seconds = uint32_t(secondsUntil(houses.ends));
        }
    }
    me.send(m);
}

void learnNow(Account& me) {  // message 2736
    using Answer = MSG_RESP_TEAMDEFEND_LEVELBOUGHT;
    DefenceHouses& houses = me.get<DefenceHouses>();
    if (!houses.learns || !pay(me, Sparks, Player::TimeExchange(secondsUntil(houses.ends))))
        return me.send(Answer{.result = Answer::Refused});
    const uint8_t kind = finishLearning(houses);
    me.send(Answer{.result = Answer::Reached, .kind = kind, .level = houses.levelOf(kind)});
}

void finishInTime(Account& me) {
    DefenceHouses& houses = me.get<DefenceHouses>();
    if (!houses.learns || now() < houses.ends) return;
    const uint8_t kind = finishLearning(houses);
    me.send(MSG_RESP_TEAMDEFEND_LEVELREACHED{.kind = kind, .level = houses.levelOf(kind)});
}

}  // namespace

void InstallDefencePlans() {
    on(2734, learn);
    on(2736, learnNow);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const DefenceHouses& houses = owner.get<DefenceHouses>();
        m.teamDefendUpgrade = houses.learns;
        m.teamDefendUpgradeTime = houses.learns ? uint32_t(secondsUntil(houses.ends)) : 0;
        size_t next = 0;
        for (auto [kind, level] : houses.levels)
            if (next < std::size(m.teamDefendLevels)) m.teamDefendLevels[next++] = {kind, level};
    });
    eachStep(finishInTime);
}

}  // namespace sample
