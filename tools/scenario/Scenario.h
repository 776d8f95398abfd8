// A battle written down in a few lines: the rows of the tables it needs, who stands where, and who comes
// when. The format is explained at the head of tests/Battle/raid.battle.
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

    // Pushes everybody who is there from the beginning, and starts.
    void start(SceneBattleProcessor& battle, uint32_t seed) const;
    // Sends in who is due, and runs the next frame.
    void step(SceneBattleProcessor& battle) const;

    BattleRows rows;
    // Who is shown for somebody. Without it the battle is fought unseen.
    std::function<GameObject*(const CBaseObject& unit)> figure;
    // How a spell falls. Without it, it just works.
    std::function<void(int skill, battle::Point at)> spell;
    // Those that will be cast.
    std::vector<int> spells() const;

private:
    struct Order {
        std::string what;  // building, soldier or hero
        int frame = 0;     // 0: defends, from the beginning
        int id = 0, level = 1, count = 1;
        int x = 0, y = 0;  // cell
        int home = 0;      // the building it belongs to, by its place among the file's buildings
        int skill = 1;
    };
    void readRow(const std::string& kind, std::istream& words);
    Order readOrder(const std::string& what, std::istream& words, int frame);
    void send(SceneBattleProcessor& battle, const Order& order) const;

    E_Game_State m_mode = StateRaid;
    std::vector<Order> m_orders;
};
