#include "Classes/Logic/Defence/Defence.h"

#include <algorithm>
#include <map>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/OwnTable.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Player/BattleRequest.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"

PerAccount<Defence> playerDefence{PlayerHub::Clear::DefensiveBattle};

void Defence::clear(bool) {
    *this = {};
    player().defensiveAttempts = 0;
}

void Defence::tick(float seconds) { nextAttempt = std::max(nextAttempt - seconds, 0.f); }

bool Defence::isOpen(int night) const {
    return night <= cleared() + 1 && night <= lastNight() && night <= LastOpen;
}

bool Defence::isPassed(int night) const { return firstNightOf(night) + NightsALevel - 1 <= cleared(); }

uint16_t Defence::lastNight() { return uint16_t(defenceTables().defensiveBattleLimits().MaxBattleID); }

uint16_t Defence::firstNightOf(int night) { return uint16_t((night - 1) / NightsALevel * NightsALevel + 1); }

// --- Prizes

namespace {

// Adds a reward to the rewards of a level. Rewards of the same type share an entry, but each item has its
// own.
void addTo(std::vector<Goods>& level, const Goods& reward) {
    const auto same = std::ranges::find_if(level, [&](const Goods& other) {
        return other.type == reward.type && (other.type != NightThings || other.id == reward.id);
    });
    if (same == level.end())
        level.push_back(reward);
    else
        same->amount += reward.amount;
}

// Returns the sums of the nights' rewards for each level, by its first night.
using Rewards = std::map<uint16_t, std::vector<Goods>>;
void readRewards(const Row& root, Rewards& levels) {
    for (Row night : root)
        for (const char* list : {"Reward", "Prize"})
            for (const Goods& reward :
                 groups<3>(night.text(list), Count::AtLeast, [](const auto& n) { return Goods::of(n); }))
                addTo(levels[Defence::firstNightOf(night.u16("ID"))], reward);
}
OwnTable<Rewards> table("qz_data/MonsterAttack.xml", readRewards);

}  // namespace

const std::vector<Goods>& Defence::rewards(uint16_t firstNight) {
    static const std::vector<Goods> none;
    const Rewards& levels = *table;
    const auto level = levels.find(firstNight);
    return level == levels.end() ? none : level->second;
}

// --- Battles

void ClearDefensiveHeroAddExpMap() { player().defensiveHeroExp.clear(); }

bool Defence::AttackDefensiveBattle(uint16_t night) {
    if (!Battles::setOut({.type = BattleNight, .enemy = nullptr, .backSeconds = {}})) return false;
    currentNight = night;
    ClearDefensiveHeroAddExpMap();
    if (RequestInstanceStart(night)) return true;
    Battles::giveUp();
    return false;
}

void Defence::Server_RespInstanceInfo(const MSG_RESP_INSTANCE_INFO& m) {
    if (m.refused) return;
    nextAttempt = float(m.seconds);
    player().defensiveAttempts = m.attempts;
    highestWon = m.cleared;
}
