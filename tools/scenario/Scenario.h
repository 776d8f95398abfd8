// A battle that is described in a few lines: the table rows that it needs, the defenders and where they are,
// and the attackers and when they land. tests/Battle/raid.battle explains the format.
#pragma once

#include <functional>
#include <istream>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "tools/scenario/BattleRows.h"

class Scenario {
public:
    // Throws std::runtime_error that names the line.
    explicit Scenario(std::istream& text);

    // Adds all defenders, and starts the battle.
    void start(SceneBattleProcessor& battle, uint32_t seed) const;
    // Adds the attackers whose frame has come, and runs the next frame.
    void step(SceneBattleProcessor& battle) const;

    BattleRows rows;
    // Returns the object that shows a unit. If it isn't set, the battle isn't shown.
    std::function<GameObject*(const CBaseObject& unit)> figure;
    // Shows a spell, and then casts it. If it isn't set, spells are cast at once.
    std::function<void(int skill, battle::Point at)> spell;
    // The ids of all spells that the attacker will cast.
    std::vector<int> spells() const;

private:
    struct Order {
        std::string what;  // building, soldier, hero or spell
        int frame = 0;     // 0: defends, from the beginning
        int id = 0, level = 1, count = 1;
        int x = 0, y = 0;  // cell
        int home = 0;      // the building of the unit, by its number in the file
        int skill = 1;
    };
    void readRow(const std::string& kind, std::istream& words);
    Order readOrder(const std::string& what, std::istream& words, int frame);
    void send(SceneBattleProcessor& battle, const Order& order) const;

    E_Game_State m_mode = StateRaid;
    std::vector<Order> m_orders;
};
