// Checks that units are drawn as the battle has them: where they are, how large and with which HP.
#include <fstream>
#include <optional>
#include <sstream>

#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"
#include "tools/show/Battlefield.h"

namespace {

struct BattlefieldTest : ScreenTest {
    // `described` has the format of raid.battle.
    void begin(std::istream& described) {
        constexpr uint32_t seed = 7;
        scenario.emplace(described);
        field = engine::Ptr<Battlefield>::adopt(new Battlefield(*scenario, seed));
        engine::Director::scene()->addChild(field, -1);
    }
    void begin(const std::string& described) {
        std::istringstream text(described);
        begin(text);
    }
    void fight(uint32_t untilFrame) {
        while (field->battle().GetCurrFPS() < untilFrame) {
            field->step();
            frames();
        }
    }
    static std::vector<const INode*> figuresOf(const auto& units) {
        std::vector<const INode*> figures;
        for (const CBaseSoldier* unit : units) figures.push_back(unit->gameObject->GetNode());
        return figures;
    }
    // How many frames fighters were drawn in each way.
    struct Steps {
        int ahead = 0, backwards = 0;    // walking, by whether they look where they go
        int attacking = 0, sliding = 0;  // during an attack, by whether they stay where they are
    };
    Steps watch(uint32_t untilFrame) {
        struct Frame {
            int action = ActionNone;
            engine::Point at;
        };
        std::map<const INode*, Frame> last;
        Steps steps;
        const Region& region = field->battle().region;
        while (field->battle().GetCurrFPS() < untilFrame) {
            fight(field->battle().GetCurrFPS() + 1);
            for (const auto* units : {&region.soldiers, &region.heroes})
                for (const INode* node : figuresOf(*units)) {
                    if (!node || node->hidden) continue;
                    const Frame now{UnitMoves::GetActionType(node), node->drawnAt()};
                    const Frame before = std::exchange(last[node], now);
                    const engine::Point way = now.at - before.at, facing = Facing::step(node->facing);
                    if (now.action != before.action) continue;
                    if (now.action == ActionWalk && way.length() > 1)
                        ++(way.x * facing.x + way.y * facing.y > 0 ? steps.ahead : steps.backwards);
                    if (now.action == ActionOnce)
                        ++(way == engine::Point() ? steps.attacking : steps.sliding);
                }
        }
        return steps;
    }
    void TearDown() override {
        field->remove();
        ScreenTest::TearDown();
    }
    std::optional<Scenario> scenario;
    engine::Ptr<Battlefield> field;
};

constexpr float Near = 15;  // map units between a unit and its figure, which moves smoothly

// Returns the HP that a unit's health bar shows; nothing for a unit without a bar, which was never hurt.
std::optional<int> shownHealth(const INode* node) {
    const auto* bars = node->findChild(HealthBar::GroupTag);
    if (!bars) return std::nullopt;
    return static_cast<D_ProgressEx*>(bars->findChild(HealthBar::HealthTag))->GetCurrentValue();
}

TEST_F(BattlefieldTest, units_are_drawn_where_the_battle_has_them_and_with_their_hp) {
    std::ifstream file("tests/Battle/raid.battle");
    begin(file);
    const Region& region = field->battle().region;
    const auto nodeOf = [](const CBaseObject& unit) {
        const bool isSetUp = unit.kind != -1;
        return unit.gameObject && isSetUp ? unit.gameObject->GetNode() : nullptr;
    };
    const auto name = [&](const CBaseObject& unit) {
        return "frame " + std::to_string(field->battle().GetCurrFPS()) + ", unit " +
               std::to_string(unit.staticId) + " no " + std::to_string(unit.primaryId);
    };

    constexpr int mostFrames = 2600;
    while (field->battle().GetCurrFPS() < mostFrames && !field->battle().IsEnd()) {
        field->step();
        frames();
        for (const auto* units : {&region.soldiers, &region.heroes})
            for (const CBaseSoldier* unit : *units) {
                const INode* node = nodeOf(*unit);
                if (!node || unit->hp < 1) continue;
                const float height = node->GetMoveState()->jumpOffset;
                const engine::Point at{float(unit->x), float(unit->y) + height};
                EXPECT_LT((node->getPosition() - at).length(), Near) << name(*unit);
            }
    }
    seconds(4);  // until the last hits are shown
    int seen = 0;
    const auto check = [&](const CBaseObject& unit) {
        const INode* node = nodeOf(unit);
        if (!node) return;
        ++seen;
        EXPECT_EQ(node->hidden, unit.hp < 1) << name(unit);
        if (unit.hp > 0) {
            EXPECT_EQ(shownHealth(node).value_or(unit.hp), unit.hp) << name(unit);
        }
    };
    for (const CBaseSoldier* unit : region.soldiers) check(*unit);
    for (const CBaseSoldier* unit : region.heroes) check(*unit);
    for (const CBaseBuilding* unit : region.buildings) check(*unit);
    EXPECT_GT(seen, 40) << "most units of the file have figures";
}

// In the battle the four heroes are all at one point. They are drawn beside each other, and not over the
// boss.
TEST_F(BattlefieldTest, heroes_are_drawn_around_a_boss) {
    begin(R"(mode 7
row building 1 Type=0 SubType=1 Lattice1=8 Lattice2=1
row building-level 1 1 Defense_Hp=4800
row hero 211 HP=9000 Attack=60 Range=1 Attack_Speed=1000 Attack_Target=1 Move_Type=1 Move_Speed=140 Attack_Favorite=2
row hero 571 HP=900000 Attack=1 Range=2 Attack_Speed=1500 Attack_Target=3 Move_Type=1 Move_Speed=70
building id=1 x=60 y=16
hero id=571 x=42 y=42
@5 hero id=211 x=36 y=42
@6 hero id=211 x=36 y=42
@7 hero id=211 x=36 y=42
@8 hero id=211 x=36 y=42)");
    fight(400);
    std::vector<const INode*> heroes;
    const INode* boss = nullptr;
    for (const CBaseSoldier* unit : field->battle().region.heroes) {
        const INode* node = unit->gameObject->GetNode();
        EXPECT_LT((node->getPosition() - engine::Point{float(unit->x), float(unit->y)}).length(), Near);
        if (unit->staticId == SoupGrumble)
            boss = node;
        else
            heroes.push_back(node);
    }
    ASSERT_EQ(heroes.size(), 4);
    ASSERT_TRUE(boss);
    // The distance on the ground, which is drawn half as high as it is wide.
    const auto apart = [](const INode* a, const INode* b) {
        const engine::Point way = a->drawnAt() - b->drawnAt();
        return engine::Point{way.x, 2 * way.y}.length();
    };
    constexpr float reach = 200, besideBoss = 170, besideHero = 85;  // map units
    for (size_t i = 0; i < heroes.size(); ++i) {
        EXPECT_LT((heroes[i]->getPosition() - boss->getPosition()).length(), reach) << "he fights him";
        EXPECT_GT(apart(heroes[i], boss), besideBoss);
        for (size_t k = 0; k < i; ++k) EXPECT_GT(apart(heroes[i], heroes[k]), besideHero);
    }
}

uint8_t opacityOf(INode* node) {
    const auto* parts = node->GetNodeList();
    return parts && !parts->empty() ? opacityOf(parts->front()) : node->GetTextureBase()->getOpacity();
}

// Tables and buildings for battles in which many units attack from the same side, where they share a few
// cells.
const std::string CrowdRows = R"(mode 7
row building 1 Type=0 SubType=1 Lattice1=8 Lattice2=1
row building 6 Type=0 SubType=6 Lattice1=8 Lattice2=1
row building-level 1 1 Defense_Hp=4800000
row building-level 6 1 Defense_Hp=4800000
row soldier 1 Range=1 Attack_Target=1 Move_Type=1 Move_Speed=120 Attack_Speed=1000
row soldier-level 1 1 HP=150 Attack=22
row hero 211 HP=9000 Attack=60 Range=1 Attack_Speed=1000 Attack_Target=1 Move_Type=1 Move_Speed=140
building id=1 x=38 y=38
building id=6 x=37 y=49
)";
// From frame `CrowdFights` on, all heroes of this crowd fight.
const std::string Crowd = CrowdRows + R"(
@5 hero id=211 x=32 y=32
@6 hero id=211 x=32 y=32
@7 hero id=211 x=32 y=32
@8 hero id=211 x=32 y=32
@10 soldier id=1 count=24 x=31 y=33)";
constexpr uint32_t CrowdFights = 460;

TEST_F(BattlefieldTest, fighters_in_a_crowd_are_drawn_apart_and_do_not_tremble) {
    begin(Crowd);
    fight(CrowdFights);
    const std::vector<const INode*> heroes = figuresOf(field->battle().region.heroes),
                                    soldiers = figuresOf(field->battle().region.soldiers);
    ASSERT_EQ(heroes.size(), 4);
    ASSERT_EQ(soldiers.size(), 24);
    // Counts the pairs of fighters who are drawn at most `room` apart.
    const auto pairsWithin = [](const auto& fighters, engine::Size room) {
        int pairs = 0;
        for (size_t i = 0; i < fighters.size(); ++i)
            for (size_t k = 0; k < i; ++k) {
                const engine::Point way = fighters[i]->drawnAt() - fighters[k]->drawnAt();
                pairs += std::abs(way.x) <= room.width && std::abs(way.y) <= room.height;
            }
        return pairs;
    };
    EXPECT_EQ(pairsWithin(heroes, {140, 120}), 0);
    EXPECT_LE(pairsWithin(soldiers, {60, 40}), 3) << "some move up in the thickest crowd";
    EXPECT_EQ(pairsWithin(soldiers, {30, 22}), 0);

    std::vector<const INode*> all = heroes;
    all.insert(all.end(), soldiers.begin(), soldiers.end());
    std::vector<engine::Point> places;
    for (const INode* fighter : all) places.push_back(fighter->drawnAt());
    constexpr uint32_t interval = 10;
    for (uint32_t frame = CrowdFights + interval; frame < CrowdFights + 100; frame += interval) {
        fight(frame);
        for (size_t i = 0; i < all.size(); ++i) EXPECT_EQ(all[i]->drawnAt(), places[i]) << "he trembles";
    }
}

TEST_F(BattlefieldTest, fighters_in_a_mixed_battle_are_drawn_walking_ahead) {
    std::ifstream file("tests/Battle/raid.battle");
    begin(file);
    const Steps seen = watch(1500);
    EXPECT_GT(seen.ahead, 3000);
    EXPECT_LT(seen.backwards, seen.ahead / 100);
}

TEST_F(BattlefieldTest, fighters_do_not_slide_during_an_attack) {
    begin(Crowd);
    const Steps seen = watch(CrowdFights);
    EXPECT_GT(seen.attacking, 1000);
    EXPECT_EQ(seen.sliding, 0);
}

TEST_F(BattlefieldTest, the_bars_of_a_new_hero_are_at_their_place_at_once) {
    begin(CrowdRows + "@5 hero id=211 x=32 y=32");
    fight(6);
    const engine::Node* bars =
        figuresOf(field->battle().region.heroes).front()->findChild(HealthBar::GroupTag);
    const float height = bars->getPositionY();
    fight(12);
    EXPECT_EQ(bars->getPositionY(), height);
}

TEST_F(BattlefieldTest, bars_numbers_and_faces_of_heroes_in_a_crowd_do_not_overlap) {
    begin(Crowd);
    fight(CrowdFights + 90);
    constexpr int damage = 120, noSkill = 0;
    for (const CBaseSoldier* hero : field->battle().region.heroes)
        ActionPlayer::GetInstance()->HurtNode(hero->gameObject->GetNode(), damage, noSkill, HitNormal);
    fight(CrowdFights + 105);
    std::vector<engine::Point> numbers, bars, faces;  // middles of what is drawn
    for (engine::Node* child : field->map().GetContentNode()->children())
        if (dynamic_cast<D_Label*>(child)) numbers.push_back(child->getPosition());
    for (const INode* hero : figuresOf(field->battle().region.heroes)) {
        constexpr float halfBars = 38, face = 115;
        const float bar = hero->findChild(HealthBar::GroupTag)->getPositionY() * hero->getScale();
        bars.push_back(hero->drawnAt() + engine::Point{0, bar + halfBars});
        faces.push_back(hero->drawnAt() + engine::Point{0, face});
    }
    EXPECT_EQ(numbers.size(), 4);
    // Whether each point of `some` is further than `room` from each point of `others`.
    const auto areClear = [](const auto& some, const auto& others, engine::Size room) {
        for (const engine::Point a : some)
            for (const engine::Point b : others)
                if (a != b && std::abs(a.x - b.x) < room.width && std::abs(a.y - b.y) < room.height)
                    return false;
        return true;
    };
    EXPECT_TRUE(areClear(bars, bars, {290, 70}));
    EXPECT_TRUE(areClear(bars, faces, {190, 70}));
    EXPECT_TRUE(areClear(numbers, numbers, {140, 50}));
    constexpr float drift = 10;  // how far the numbers may have moved while they fade
    EXPECT_TRUE(areClear(numbers, bars, {150, 42 - drift}));
}

TEST_F(BattlefieldTest, a_building_that_hides_a_fight_is_translucent_until_the_end) {
    begin(CrowdRows + "@5 soldier id=1 count=140 x=32 y=32");
    fight(400);
    INode* house = field->battle().region.buildings.back()->gameObject->GetNode();
    constexpr int translucent = 178;
    EXPECT_NEAR(opacityOf(house), translucent, 2);
    ActionPlayer::GetInstance()->ClearActionList();
    EXPECT_EQ(opacityOf(house), 255);
}

TEST_F(BattlefieldTest, units_of_other_levels_and_shapes_have_the_same_size) {
    begin(CrowdRows + R"(
row soldier-level 1 2 HP=150 Attack=22
soldier id=1 x=50 y=50
@5 hero id=211 x=32 y=32
@6 soldier id=1 x=30 y=32
@7 soldier id=1 level=2 x=32 y=30)");
    fight(20);
    const auto sizes = [](const auto& units) {
        std::vector<float> all;
        for (const INode* figure : figuresOf(units)) all.push_back(figure->getScale());
        return all;
    };
    const Region& region = field->battle().region;
    const std::vector<float> soldiers = sizes(region.soldiers), heroes = sizes(region.heroes);
    ASSERT_EQ(soldiers.size(), 3);
    EXPECT_EQ(soldiers, std::vector<float>(3, soldiers[0]));
    ASSERT_EQ(heroes.size(), 1);
    ActionPlayer::GetInstance()->HeroShapeshift(region.heroes.front()->gameObject->GetNode(), GrannyThistle);
    EXPECT_EQ(sizes(region.heroes), heroes);
}

}  // namespace
