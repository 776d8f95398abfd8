// What a whole battle looks like agrees with what it is.
#include <fstream>

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"
#include "tools/show/Battlefield.h"

namespace {

struct BattlefieldTest : ScreenTest {};

// -1: he has never been hurt.
int shownHealth(const INode* node) {
    const auto* bars = node->findChild(HealthBar::GroupTag);
    return bars ? static_cast<D_ProgressEx*>(bars->findChild(HealthBar::HealthTag))->GetCurrentValue() : -1;
}

TEST_F(BattlefieldTest, a_raid_is_seen_as_it_is) {
    std::ifstream file("tests/Battle/raid.battle");
    Scenario scenario(file);
    auto field = engine::Ptr<Battlefield>::adopt(new Battlefield(scenario, 7));
    engine::Director::scene()->addChild(field, -1);
    const Region& region = field->battle().region;
    const auto nodeOf = [](const CBaseObject& unit) {
        return unit.gameObject && unit.kind != -1 ? unit.gameObject->GetNode() : nullptr;
    };
    const auto name = [&](const CBaseObject& unit) {
        return "frame " + std::to_string(field->battle().GetCurrFPS()) + ", unit " +
               std::to_string(unit.staticId) + " no " + std::to_string(unit.primaryId);
    };

    while (field->battle().GetCurrFPS() < 2600 && !field->battle().IsEnd()) {
        field->step();
        frames();
        for (const auto* units : {&region.soldiers, &region.heroes})
            for (const CBaseSoldier* unit : *units) {
                const INode* node = nodeOf(*unit);
                if (!node || unit->hp < 1) continue;
                const float height = node->GetMoveState()->jumpOffset;
                const engine::Point at{float(unit->x), float(unit->y) + height};
                EXPECT_LT((node->getPosition() - at).length(), 15) << name(*unit);
            }
    }
    seconds(4);  // the last blows land
    int seen = 0;
    const auto check = [&](const CBaseObject& unit) {
        const INode* node = nodeOf(unit);
        if (!node) return;
        ++seen;
        EXPECT_EQ(node->hidden, unit.hp < 1) << name(unit);
        const int health = unit.hp > 0 ? shownHealth(node) : -1;
        if (health >= 0) {
            EXPECT_EQ(health, unit.hp) << name(unit);
        }
    };
    for (const CBaseSoldier* unit : region.soldiers) check(*unit);
    for (const CBaseSoldier* unit : region.heroes) check(*unit);
    for (const CBaseBuilding* unit : region.buildings) check(*unit);
    EXPECT_GT(seen, 40);
    field->remove();
}

}  // namespace
