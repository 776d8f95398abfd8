#include "server/TownFight.h"

#include <algorithm>

#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "server/Barracks.h"
#include "server/Heroes.h"
#include "server/Town.h"
#include "server/TownField.h"

namespace sample {

namespace {

constexpr int FramesASecond = 30, LastFrame = 180 * FramesASecond;

// Collects the losses and the damage of a battle.
struct LossCounter : BattleOwner {
    Fight& result;
    Account* sides[2];
    std::map<int32_t, int> lost[2];  // for each side, by kind: how many soldiers, or a hero's level
    bool over = false;
    LossCounter(Fight& fight, Account& attacker, Account& defender) : result(fight) {
        sides[CampAttacker] = &attacker;
        sides[CampDefender] = &defender;
    }

    void BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t yard) override {
        ++lost[camp][id];
        if (camp == CampDefender) result.fallen.emplace_back(yard, id);
    }
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override {
        if (const Hero* hero = sides[camp]->get<Heroes>().find(id)) lost[camp][hero->kind] = levelOf(*hero);
        if (camp == CampDefender) result.fallenHeroes.push_back(id);
    }
    void BattleLosingBuilding(E_Game_Camp_State, uint16_t id, int32_t, uint8_t) override {
        const Building* house = sides[CampDefender]->get<Town>().find(id);
        result.lampFell |= house && isA(*house, HouseKind::GreatLamp);
    }
    void SetDamageStar(uint8_t percent, uint8_t) override {
        result.percent = std::max<int>(result.percent, percent);
    }
    void FinishAttack() override { over = true; }
};

// Lands the attacker's army at one edge of the map: the heroes on his porches, then all soldiers.
void attack(TownField& field, Account& owner, int edge) {
    auto next = [&, place = 0]() mutable {
        constexpr int abreast = 48, far = 79;
        const int along = (far - abreast) / 2 + place % abreast, depth = 4 + place / abreast;
        ++place;
        const int x[] = {along, far - depth, along, depth}, y[] = {depth, along, far - depth, along};
        return field.battle.region.stage.GetMapPositionByCell(x[edge], y[edge], true);
    };
    for (uint8_t hero : porchHeroes(owner)) field.land(hero, next());
    const Barracks& barracks = owner.get<Barracks>();
    for (const auto& [yard, soldiers] : barracks.soldiers)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i) field.land(soldier, barracks.soldierLevel(soldier), next());
}

}  // namespace

struct TownFight::Ground {
    Ground(Account& attacker, Account& defender, uint32_t seed, uint16_t loot)
        : attacker(attacker),
          seed(seed),
          counter(result, attacker, defender),
          field(counter, seed),
          recorder(field.battle, &record) {
        const video::Head head{.kind = video::Head::OfRaid, .form = video::Head::Raw};
        record.assign(reinterpret_cast<const char*>(&head), sizeof head);
        battle.views.add(&recorder);
        field.defend(defender);
        const std::vector<uint8_t> heroes = porchHeroes(attacker);
        field.begin(StateRaid, {attacker, heroes, heroes}, int32_t(defender.get<Profile>().battlePower()),
                    loot);
    }
    ~Ground() { stop(); }
    Ground(const Ground&) = delete;

    bool isOver() const { return frame >= last || counter.over || battle.IsEnd(); }
    void stop() {
        if (!battle.IsEnd()) battle.EndBattle();
    }
    void step() {
        // The attackers land at frame `landing`. `lastLook`: frames after the last attacker's death.
        constexpr int landing = 10, lastLook = 60;
        if (frame == landing) {
            battle.SetBattleBegin();
            attack(field, attacker, int(seed % 4));
        }
        battle.Run();
        const auto robbed = battle.TakeRobbed();
        for (const auto& kind : {robbed.money, robbed.crystal})
            for (auto [house, amount] : kind) result.robbed[int32_t(house)] += amount;
        if (frame > landing && !battle.policy.GetObjectNum(CampAttacker))
            last = std::min(last, frame + lastLook);
        ++frame;
    }

    Account& attacker;
    const uint32_t seed;
    Fight result;
    LossCounter counter;
    TownField field;
    SceneBattleProcessor& battle = field.battle;
    std::string record;
    BattleRecorder recorder;
    int frame = 1, last = LastFrame;
};

TownFight::TownFight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot)
    : m_ground(std::make_unique<Ground>(attacker, defender, seed, loot)) {}
TownFight::~TownFight() = default;

bool TownFight::run(int frames) {
    for (; frames > 0 && !m_ground->isOver(); --frames) m_ground->step();
    return !m_ground->isOver();
}

Fight TownFight::end() {
    m_ground->stop();
    Fight& result = m_ground->result;
    const LossCounter& counter = m_ground->counter;
    // Attackers who have destroyed nothing keep no loot.
    if (!result.percent) result.robbed.clear();
    result.units = listOf(counter.lost[CampDefender]) + ";" + listOf(counter.lost[CampAttacker]) + ";;";
    result.video = VideoFileManager::packVideo(m_ground->record);
    return std::move(result);
}

Fight fight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot) {
    TownFight all(attacker, defender, seed, loot);
    all.run(LastFrame);
    return all.end();
}

}  // namespace sample
