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

constexpr int FramesASecond = 30, LastFrame = RaidSeconds * FramesASecond;

// Collects the losses and the damage of a battle.
struct LossCounter : BattleOwner {
    Fight& result;
    Account* sides[2];               // attacker and defender, by `E_Game_Camp_State`
    std::map<int32_t, int> lost[2];  // for each side, by kind: how many soldiers, or a hero's level
    bool over = false;               // the attack has ended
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

constexpr int Edges = 4;

// Lands the attacker's army in rows at one edge of the map: the heroes on his porches, then all soldiers.
void attack(TownField& field, Account& owner, int edge) {
    int landed = 0;
    const auto nextPlace = [&] {
        constexpr int abreast = 48, first = 4;
        constexpr int far = 79;  // column or row from which `depth` is subtracted at the far edges
        const int along = (far - abreast) / 2 + landed % abreast, depth = first + landed / abreast;
        ++landed;
        const struct {
            int column, row;
        } byEdge[Edges] = {{along, depth}, {far - depth, along}, {along, far - depth}, {depth, along}};
        const auto [column, row] = byEdge[edge];
        return field.battle.region.stage.GetMapPositionByCell(column, row, SceneStage::Centre);
    };
    for (uint8_t hero : porchHeroes(owner)) field.land(hero, nextPlace());
    const Barracks& barracks = owner.get<Barracks>();
    for (const auto& [yard, soldiers] : barracks.soldiers)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i) field.land(soldier, barracks.soldierLevel(soldier), nextPlace());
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
        constexpr int landing = 10;   // the frame in which the attackers land
        constexpr int lastLook = 60;  // frames that still run after the last attacker's death
        if (frame == landing) {
            battle.SetBattleBegin();
            attack(field, attacker, int(seed % Edges));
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
    std::string record;  // the video, which `recorder` writes
    BattleRecorder recorder;
    int frame = 1, last = LastFrame;  // the next frame, and the one with which the battle ends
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
    // The format of `lossesIn`, without spells and buffs.
    result.units = listOf(counter.lost[CampDefender]) + ";" + listOf(counter.lost[CampAttacker]) + ";;";
    result.video = VideoFileManager::packVideo(m_ground->record);
    return std::move(result);
}

Fight fight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot) {
    TownFight whole(attacker, defender, seed, loot);
    whole.run(LastFrame);
    return whole.end();
}

}  // namespace sample
