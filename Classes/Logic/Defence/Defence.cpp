#include "Classes/Logic/Defence/Defence.h"

#include <algorithm>
#include <map>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"

PerAccount<Defence> playerDefence{PlayerHub::Clear::DefensiveBattle};

void Defence::clear(bool) {
    *this = {};
    GetMainPlayer()->defensiveAttempts = 0;
}

void Defence::tick(float seconds) { nextAttempt = std::max(nextAttempt - seconds, 0.f); }

uint16_t Defence::lastNight() { return uint16_t(defenceTables().defensiveBattleLimits().MaxBattleID); }

uint16_t Defence::firstNightOf(int battle) {
    return uint16_t((battle - 1) / NightsALevel * NightsALevel + 1);
}

bool Defence::isOpen(int battle) {
    return battle <= playerDefence->cleared() + 1 && battle <= lastNight() && battle <= LastOpen;
}

bool Defence::isPassed(int battle) {
    const int cleared = playerDefence->cleared();
    return (battle - 1) / NightsALevel < cleared / NightsALevel;
}

// --- Prizes of a level: the sum of its nights, with one entry for each kind of reward and each item

const std::vector<Goods>& Defence::rewards(uint16_t firstNight) {
    static const std::map<uint16_t, std::vector<Goods>> all = [] {
        std::map<uint16_t, std::vector<Goods>> levels;
        auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/MonsterAttack.xml");
        for (Row night : Row(document)) {
            std::vector<Goods>& level = levels[firstNightOf(night.u16("ID"))];
            for (const char* list : {"Reward", "Prize"})
                for (const Goods& reward : groups<3>(night.text(list), Count::AtLeast,
                                                     [](const auto& n) { return Goods::of(n); })) {
                    const auto same = std::find_if(level.begin(), level.end(), [&](const Goods& other) {
                        return other.type == reward.type &&
                               (other.type != NightThings || other.id == reward.id);
                    });
                    if (same == level.end())
                        level.push_back(reward);
                    else
                        same->amount += reward.amount;
                }
        }
        return levels;
    }();
    static const std::vector<Goods> none;
    const auto level = all.find(firstNight);
    return level == all.end() ? none : level->second;
}

// --- Battles

void ClearDefensiveHeroAddExpMap() { GetMainPlayer()->defensiveHeroExp.clear(); }

void Defence::AttackDefensiveBattle(uint16_t night) {
    if (!Battles::setOut({BattleNight, nullptr, {}})) return;
    battle = night;
    ClearDefensiveHeroAddExpMap();
    RequestInstanceStart(night);
}

void Defence::Server_RespInstanceInfo(const MSG_RESP_INSTANCE_INFO& m) {
    if (m.refused) return;
    nextAttempt = float(m.seconds);
    GetMainPlayer()->defensiveAttempts = m.attempts;
    held = m.cleared;
}
