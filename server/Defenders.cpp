#include "server/Defenders.h"

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/TownField.h"

namespace sample {

namespace {
std::vector<bool (*)(Account&, const SiegeEnd&)>& sieges() {
    static std::vector<bool (*)(Account&, const SiegeEnd&)> all;
    return all;
}
}  // namespace

void onSiegeEnd(bool (*finish)(Account& me, const SiegeEnd& how)) { sieges().push_back(finish); }

bool finishSiege(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    const SiegeEnd how{finished.milliseconds, finished.why != 0};
    for (auto finish : sieges())
        if (finish(me, how)) return true;
    return false;
}

void loseAttacker(Account& me, bool hero, uint16_t id) {
    Siege& siege = me.get<Siege>();
    if (hero)
        std::erase(siege.heroes, id);
    else
        --siege.soldiers;
}

namespace {

// They come together, at some edge of the hill. True when nobody leads them any more at dawn.
bool holds(Account& me, uint32_t seed) {
    constexpr int dawn = 180 * 30;  // frames
    BattleOwner nobody;
    TownField field(nobody, seed);
    SceneBattleProcessor& battle = field.battle;
    field.defend(me);
    field.begin(StateDefence, {me, {}, {}}, int32_t(me.get<Profile>().battlePower()), 0);
    battle.SetBattleBegin();
    const battle::Point edge = battle.region.GetRandPos();
    for (const Siege::Foes& foes : me.get<Siege>().foes)
        for (int i = 0; i < (foes.count + 1) / 2; ++i) {
            const battle::Point cell = battle.region.GetRandPos2(edge),
                                at = battle.region.stage.GetRandomPositionByCell(int(cell.x), int(cell.y));
            const auto level = uint8_t((foes.level + 1) / 2);
            if (!foes.heroes) {
                field.land(foes.kind, level, at);
            } else if (CBaseSoldier* leader = battle.PushQZHero({.staticId = foes.kind, .level = level})) {
                leader->setPosition(at);
                battle.AddAttackerHero(*leader);
            }
        }
    const auto& leaders = battle.policy.sides[CampAttacker].heroes;
    bool areLed = true;
    for (int frame = 0; frame < dawn && areLed && !battle.IsEnd(); ++frame) {
        battle.Run();
        if (!battle.IsEnd())
            areLed = std::ranges::any_of(leaders, [](CBaseSoldier* leader) { return !leader->GetIsDead(); });
    }
    if (!battle.IsEnd()) battle.EndBattle();
    return !areLed;
}

}  // namespace

bool couldHold(Account& me) {
    constexpr uint32_t tries = 3;
    const uint32_t seed = me.get<Raid>().seed;
    for (uint32_t i = 0; i < tries; ++i)
        if (holds(me, seed + i)) return true;
    return false;
}

void teach(Account& me, std::span<const uint8_t> heroes, int experience) {
    MSG_RESP_MOSTERAWARDHEROEXP m{};
    for (uint8_t id : heroes)
        if (Hero* hero = me.get<Heroes>().find(id); hero && size_t(m.count) < std::size(m.heroes)) {
            hero->exp += uint32_t(experience / int(heroes.size()));
            m.heroes[m.count++] = {id, hero->exp, hero->peakExp};
        }
    if (m.count) me.send(m, m.heroes, m.count);
}

}  // namespace sample
