// Plays a described battle, and prints what happens.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "tools/scenario/BattleLog.h"
#include "tools/scenario/Scenario.h"

int main(int argc, char** argv) {
    std::ifstream file(argc > 1 ? argv[1] : "");
    if (argc != 4 || !file) {
        std::fprintf(
            stderr, "tools/battle FILE SEED FRAMES: %s\n",
            argc == 4 ? "can't read the file" : "plays a battle, for instance tests/Battle/raid.battle");
        return 2;
    }
    try {
        const Scenario scenario(file);
        SceneBattleProcessor battle(scenario.rows, *AStarWalk::Instance());
        BattleLog log(battle, true);
        battle.setOwner(&log);
        scenario.start(battle, uint32_t(std::strtoul(argv[2], nullptr, 10)));
        for (int i = std::atoi(argv[3]); i > 0 && !battle.IsEnd(); --i) scenario.step(battle);
        std::printf("digest %016llx\n", static_cast<unsigned long long>(log.digest()));
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "%s, %s\n", argv[1], error.what());
        return 2;
    }
}
