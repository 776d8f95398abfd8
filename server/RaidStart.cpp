// Starts the battles of the different modes, and tells the game which heroes may fight in them.
#include <algorithm>
#include <memory>
#include <set>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "engine/base/Random.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/Town.h"

namespace sample {

namespace {

// The heroes whom the player has chosen for his next battle.
struct ChosenHeroes {
    std::vector<uint8_t> ids;
    auto fields() { return std::tie(ids); }
};

void chooseHeroes(Account& me, const MSG_REQUEST_PROTECTOR_LINEUP& m) {
    auto& chosen = me.get<ChosenHeroes>().ids;
    chosen.clear();
    for (int32_t id : m.heroes)
        if (me.get<Heroes>().find(uint32_t(id)) && !std::ranges::count(chosen, id))
            chosen.push_back(uint8_t(id));
}

// For battles in which heroes fight by themselves.
void drawSeed(Account& me) { me.get<Raid>().seed = uint32_t(engine::randomInt()); }

}  // namespace

// --- Attacks on towns and bosses

void startBattle(Account& me, const DungeonTown& town, RaidKind kind) {
    std::vector<Building> houses;
    for (const DungeonTown::House& house : town.houses)
        houses.push_back({.stored = house.stored,
                          .x = house.x,
                          .y = house.y,
                          .id = house.id,
                          .baseId = house.kind,
                          .level = int8_t(house.level)});
    Fighters fighters;
    for (const DungeonTown::Hero& hero : town.heroes) fighters[hero.id] = {hero.kind, hero.level};
    startBattle(me, kind, std::move(houses), std::move(fighters));
}

void startBattle(Account& me, Account& enemy, RaidKind kind) {
    Fighters fighters;
    for (const Hero& hero : enemy.get<Heroes>().crew) fighters[hero.id] = {hero.kind, uint8_t(levelOf(hero))};
    startBattle(me, kind, enemy.get<Town>().buildings, std::move(fighters));
    me.get<Raid>().enemy = enemy.userId;
    sendPorchHeroes(me);
}

void attackTown(Account& me, const DungeonTown& town, E_Game_State mode) {
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, mode);
}

void attackTown(Account& me, Account& enemy, E_Game_State mode) {
    showTown(me, enemy);
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, enemy, mode);
}

void attackLair(Account& me, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells) {
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, lair, mode, spells);
}

// --- Battles that the player watches

void startWatchedBattle(Account& me) {
    drawSeed(me);
    startBattle(me, {.simulated = false});
}

void defendTown(Account& me, const OwnTown& town, E_Game_State mode, RaidKind kind) {
    drawSeed(me);
    startBattle(me, kind);
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, mode);
}

// --- The heroes that may fight

// Tells the game which heroes may land. The server refuses all others.
static void allow(Account& me, const std::vector<uint8_t>& heroes) {
    MSG_RESP_BATTLEBASEHERO m{};
    for (uint8_t id : heroes) m.heroes[m.count++] = id;
    me.get<Raid>().allowedHeroes = heroes;
    me.send(m, m.heroes, m.count);
}

std::vector<uint8_t> porchHeroes(Account& me) {
    std::vector<uint8_t> heroes;
    for (const Building& porch : me.get<Town>().buildings) {
        const auto hero = uint32_t(porch.stored);  // a porch stores the id of its hero
        if (isA(porch, HouseKind::HeroPorch) && me.get<Heroes>().find(hero)) heroes.push_back(uint8_t(hero));
    }
    return heroes;
}

void sendPorchHeroes(Account& me) { allow(me, porchHeroes(me)); }

void sendChosenHeroes(Account& me, Invited who) {
    std::vector<uint8_t> heroes;
    std::set<int> families;
    for (uint8_t id : me.get<ChosenHeroes>().ids) {
        const Hero* hero = me.get<Heroes>().find(id);
        const T_HeroInfo* row = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
        if (!row || row->UnFight || (who.race && row->Race != who.race)) continue;
        const bool isFirstOfFamily = families.insert(row->Mark).second;
        if (isFirstOfFamily || !who.oneOfAFamily) heroes.push_back(id);
    }
    if (heroes.size() > who.atMost) heroes.resize(who.atMost);
    allow(me, heroes);
}

void InstallRaidStart() { on(chooseHeroes); }

}  // namespace sample
