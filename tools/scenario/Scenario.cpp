#include "tools/scenario/Scenario.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {

// A field of a row that a file may set.
template <class Row>
struct Field {
    const char* name;
    void (*set)(Row& row, int value);
};
template <auto Member, class Row>
void put(Row& row, int value) {
    row.*Member = std::remove_reference_t<decltype(row.*Member)>(value);
}
template <auto Member, size_t Place, class Row>
void putAt(Row& row, int value) {
    (row.*Member)[Place] = std::remove_reference_t<decltype((row.*Member)[0])>(value);
}
#define FIELD(Row, Name) \
    { #Name, put < &Row::Name, Row> }

const std::vector<Field<T_BuildInfo>> buildFields = {FIELD(T_BuildInfo, Type), FIELD(T_BuildInfo, SubType),
                                                     FIELD(T_BuildInfo, Lattice1),
                                                     FIELD(T_BuildInfo, Lattice2)};
using B = T_BuildLvlInfo;
const std::vector<Field<B>> buildLevelFields = {
    FIELD(B, Defense_Hp),      FIELD(B, Defense_Attack), FIELD(B, Defense_Attack_Speed),
    FIELD(B, Defense_Range),   FIELD(B, Defense_Range2), FIELD(B, Defense_Numerical),
    FIELD(B, WarAoeType),      FIELD(B, AOE_Range),      FIELD(B, AOE_Number),
    FIELD(B, Attack_Favorite), FIELD(B, Attack_Target),  FIELD(B, HeroAddin),
    FIELD(B, SkillID)};
using S = T_SoldierInfo;
const std::vector<Field<S>> soldierFields = {
    FIELD(S, Range),     FIELD(S, Attack_Favorite), FIELD(S, Attack_Target), FIELD(S, Range_Target),
    FIELD(S, Move_Type), FIELD(S, Move_Speed),      FIELD(S, Attack_Speed),  FIELD(S, Damage_Reduce)};
using L = T_SoldierLvlInfo;
const std::vector<Field<L>> soldierLevelFields = {FIELD(L, HP), FIELD(L, Attack), FIELD(L, Crit),
                                                  FIELD(L, Dodge)};
using H = T_HeroInfo;
const std::vector<Field<H>> heroFields = {FIELD(H, HP),
                                          FIELD(H, HP_Grow),
                                          FIELD(H, Attack),
                                          FIELD(H, Attack_Grow),
                                          FIELD(H, Range),
                                          FIELD(H, Attack_Speed),
                                          FIELD(H, Attack_Favorite),
                                          FIELD(H, Attack_Target),
                                          FIELD(H, Move_Type),
                                          FIELD(H, Move_Speed),
                                          FIELD(H, Skill1),
                                          FIELD(H, Crit),
                                          FIELD(H, Dodge),
                                          FIELD(H, Race),
                                          {"Talent", putAt<&H::Natural, 0, H>}};
using K = T_SkillInfo;
const std::vector<Field<K>> skillFields = {FIELD(K, Mark),
                                           FIELD(K, Lvl),
                                           FIELD(K, Condition),
                                           FIELD(K, Chance),
                                           FIELD(K, Target_Type),
                                           FIELD(K, Limit2),
                                           FIELD(K, GameObjectType),
                                           FIELD(K, Attack_Target),
                                           FIELD(K, Attack_Favorite),
                                           FIELD(K, Cast_Type),
                                           FIELD(K, cast_distance),
                                           FIELD(K, Cast_Range),
                                           FIELD(K, Cast_MaxEffectNum),
                                           FIELD(K, Cast_cooldownTime),
                                           FIELD(K, FormulaID),
                                           FIELD(K, Enhance),
                                           FIELD(K, DamageValue),
                                           FIELD(K, MagicLastTime),
                                           FIELD(K, MagicHeartbeatTime),
                                           FIELD(K, MagicChance),
                                           FIELD(K, LastTime),
                                           FIELD(K, Speed),
                                           FIELD(K, Azimuth),
                                           FIELD(K, HalfWidth),
                                           {"Summons", putAt<&K::Summons, 0, K>},
                                           {"BufferType", putAt<&K::BufferType, 0, K>},
                                           {"BufferValue", putAt<&K::BufferValue, 0, K>}};
using M = T_SummonInfo;
const std::vector<Field<M>> summonFields = {FIELD(M, HeroID), FIELD(M, HeroLvl), FIELD(M, LastTime)};
#undef FIELD

template <class Row>
void read(Row& row, const std::vector<Field<Row>>& fields, std::istream& words) {
    for (std::string word; words >> word;) {
        const size_t equals = word.find('=');
        const std::string name = word.substr(0, equals);
        const auto field =
            std::find_if(fields.begin(), fields.end(), [&](const auto& f) { return f.name == name; });
        if (equals == std::string::npos || field == fields.end())
            throw std::runtime_error("what is " + word + "?");
        field->set(row, std::stoi(word.substr(equals + 1)));
    }
}

// Returns the row of a level. Levels that are missing before it are copies of the one before.
template <class Level>
Level& levelOf(std::vector<Level>& levels, int level) {
    if (level < 1 || level > 100) throw std::runtime_error("no such level");
    while (int(levels.size()) < level) levels.push_back(levels.empty() ? Level{} : levels.back());
    return levels[size_t(level) - 1];
}

}  // namespace

Scenario::Scenario(std::istream& text) {
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        std::string first;
        if (!(words >> first)) continue;
        try {
            if (first == "mode") {
                int mode = 0;
                words >> mode;
                m_mode = gameState(mode).state;
            } else if (first == "row") {
                words >> first;
                readRow(first, words);
            } else if (first[0] == '@') {
                const int frame = std::stoi(first.substr(1));
                words >> first;
                m_orders.push_back(readOrder(first, words, frame));
            } else {
                m_orders.push_back(readOrder(first, words, 0));
            }
        } catch (const std::exception& error) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
        }
    }
}

void Scenario::readRow(const std::string& kind, std::istream& words) {
    int id = 0, level = 0;
    if (!(words >> id) || (kind.ends_with("-level") && !(words >> level)))
        throw std::runtime_error("numbers of the row are missing");
    if (kind == "building") {
        read(rows.buildings[uint16_t(id)], buildFields, words);
    } else if (kind == "building-level") {
        read(levelOf(rows.buildings[uint16_t(id)].Levels, level), buildLevelFields, words);
    } else if (kind == "soldier") {
        read(rows.soldiers[uint16_t(id)], soldierFields, words);
    } else if (kind == "soldier-level") {
        read(levelOf(rows.soldiers[uint16_t(id)].levels, level), soldierLevelFields, words);
    } else if (kind == "hero") {
        read(rows.heroes[uint16_t(id)], heroFields, words);
    } else if (kind == "skill") {
        read(rows.skill(uint16_t(id), {}), skillFields, words);
    } else if (kind == "summon") {
        read(rows.summons[uint16_t(id)], summonFields, words);
    } else {
        throw std::runtime_error("no table of " + kind);
    }
}

Scenario::Order Scenario::readOrder(const std::string& what, std::istream& words, int frame) {
    static const std::vector<Field<Order>> fields = {
        {"id", put<&Order::id, Order>},       {"level", put<&Order::level, Order>},
        {"count", put<&Order::count, Order>}, {"x", put<&Order::x, Order>},
        {"y", put<&Order::y, Order>},         {"home", put<&Order::home, Order>},
        {"skill", put<&Order::skill, Order>},
    };
    if (what != "building" && what != "soldier" && what != "hero" && what != "spell")
        throw std::runtime_error("who is " + what + "?");
    Order order;
    order.what = what;
    order.frame = frame;
    read(order, fields, words);
    return order;
}

void Scenario::start(SceneBattleProcessor& battle, uint32_t seed) const {
    battle.InitRegionInfo({});
    battle.SetRandomSeed(seed);
    battle.SetPlunderScale(1000);
    uint16_t buildings = 0;
    for (const Order& order : m_orders)
        if (order.what == "building")
            for (int i = 0; i < order.count; ++i) {
                CBaseBuilding* building = battle.PushDungeonBuilding({.value = 5000,
                                                                      .id = ++buildings,
                                                                      .x = int16_t(order.x + i * 2),
                                                                      .y = int16_t(order.y),
                                                                      .level = uint8_t(order.level - 1),
                                                                      .staticId = uint8_t(order.id)});
                if (building && figure) building->gameObject = figure(*building);
            }
    for (const Order& order : m_orders)
        if (order.what != "building" && order.frame == 0) send(battle, order);
    battle.StartBattle(m_mode);
}

void Scenario::step(SceneBattleProcessor& battle) const {
    for (const Order& order : m_orders)
        if (order.frame && order.frame == battle.GetCurrFPS()) send(battle, order);
    battle.Run();
}

void Scenario::send(SceneBattleProcessor& battle, const Order& order) const {
    const battle::Point at = battle.region.stage.GetMapPositionByCell(order.x, order.y, true);
    const bool attacks = order.frame > 0;
    for (int i = 0; i < order.count; ++i) {
        CBaseSoldier* unit = nullptr;
        if (order.what == "spell" && spell) {
            spell(order.id, at);
        } else if (order.what == "spell") {
            battle.PlayerOperationInit();
            battle.magic.CastMagicFromPlayer(nullptr, uint16_t(order.id), at);
        } else if (order.what == "soldier") {
            unit = battle.PushSoldier(uint16_t(order.home), uint16_t(order.id), uint8_t(order.level));
        } else {
            QZ_Hero_Data data;
            data.ownerId = attacks ? 1 : -1;
            data.siteId = uint16_t(order.home);
            data.staticId = uint16_t(order.id);
            data.heroId = uint16_t(battle.region.heroes.size() + 1);
            data.level = uint8_t(order.level);
            data.skillLevel = uint8_t(order.skill);
            unit = attacks ? battle.PushQZHero(data) : battle.PushDefenderHero(data);
        }
        if (!unit) continue;
        if (!order.home) unit->setPosition({at.x + float(i % 5 * 20), at.y + float(i / 5 * 20)});
        if (figure) unit->gameObject = figure(*unit);
        if (attacks && order.what == "soldier") battle.AddAttackerSoldier(*unit);
        if (attacks && order.what == "hero") battle.AddAttackerHero(*unit);
    }
}

std::vector<int> Scenario::spells() const {
    std::vector<int> ids;
    for (const Order& order : m_orders)
        if (order.what == "spell") ids.push_back(order.id);
    return ids;
}
