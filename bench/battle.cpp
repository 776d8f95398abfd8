// Measures a large battle: 60 attackers against 120 buildings with 40 defenders. The goal is 10,000 frames a
// second, 330 times as fast as in the game. Also measures one path, compared with Boost's A* on the same grid
// with the same estimate. The goal is a quarter of its time.
#include <benchmark/benchmark.h>

#include <boost/graph/adjacency_list.hpp>
#include <boost/graph/astar_search.hpp>
#include <sstream>

#include "tools/scenario/Scenario.h"

namespace {

// A full base: blocks of buildings between walls. The attackers land on all sides in the first ten frames.
std::string largeBattle() {
    std::ostringstream text;
    text << R"(mode 7
row building 1 Type=0 SubType=1 Lattice1=6
row building-level 1 1 Defense_Hp=48000
row building 3 Type=0 SubType=3 Lattice1=4 Lattice2=2
row building-level 3 1 Defense_Hp=18000 Defense_Range=12
row building 4 Type=0 SubType=4 Lattice1=3
row building-level 4 1 Defense_Hp=12000
row building 8 Type=1 SubType=1 Lattice1=3
row building-level 8 1 Defense_Hp=15000 Defense_Attack=4 Defense_Attack_Speed=800 Defense_Range=9 Attack_Target=3
row building 20 Type=1 SubType=4 Lattice1=2
row building-level 20 1 Defense_Hp=9000
row soldier 1 Range=1 Attack_Target=3 Move_Type=1 Move_Speed=120 Attack_Speed=1000
row soldier-level 1 1 HP=15000 Attack=22
row soldier 2 Range=6 Attack_Target=3 Move_Type=1 Move_Speed=120 Attack_Speed=1000 Attack_Favorite=4
row soldier-level 2 1 HP=7000 Attack=18
row hero 211 HP=90000 Attack=60 Range=1 Attack_Speed=1000 Attack_Target=3 Move_Type=1 Move_Speed=140 Skill1=211
row skill 2111 Mark=211 Lvl=1 Attack_Target=3 Cast_Type=1 Cast_Range=3 Cast_MaxEffectNum=8 FormulaID=1 Enhance=140 BufferType=4 BufferValue=1 LastTime=1500
building id=1 x=39 y=39
building id=3 x=30 y=30
building id=3 x=50 y=50
building id=4 x=8 y=8
)";
    int left = 52;  // with 64 pieces of wall, 120 buildings
    for (int y = 20; y < 64; y += 6)
        for (int x = 20; x < 64 && left; x += 6) {
            const bool taken = (x >= 26 && x <= 36 && y >= 26 && y <= 36) ||
                               (x >= 36 && x <= 46 && y >= 36 && y <= 46) ||
                               (x >= 46 && x <= 56 && y >= 46 && y <= 56);
            if (!taken) text << "building id=" << (--left % 3 ? 4 : 8) << " x=" << x << " y=" << y << '\n';
        }
    for (int i = 0; i < 16; ++i) {
        const int at = 24 + i * 2;
        text << "building id=20 x=" << at << " y=17\nbuilding id=20 x=" << at
             << " y=66\nbuilding id=20 x=17 y=" << at << "\nbuilding id=20 x=66 y=" << at << '\n';
    }
    text << "soldier id=1 count=18 home=2\nsoldier id=1 count=18 home=3\nhero id=211 count=4 x=48 y=40\n";
    const int sides[4][2] = {{10, 40}, {74, 40}, {40, 10}, {40, 74}};
    for (int i = 0; i < 4; ++i) {
        const std::string at =
            " x=" + std::to_string(sides[i][0]) + " y=" + std::to_string(sides[i][1]) + '\n';
        text << "@1 soldier id=1 count=8" << at << "@5 soldier id=2 count=6" << at << "@9 hero id=211" << at;
    }
    return text.str();
}

void frames(benchmark::State& state) {
    std::istringstream text(largeBattle());
    const Scenario scenario(text);
    SceneBattleProcessor battle(scenario.rows, *AStarWalk::Instance());
    scenario.start(battle, 1);
    state.counters["buildings"] = double(battle.region.buildings.size());
    constexpr int untilAllHaveLanded = 12;
    for (int i = 0; i < untilAllHaveLanded; ++i) scenario.step(battle);
    state.counters["attackers"] = double(battle.policy.sides[CampAttacker].soldiers.size() +
                                         battle.policy.sides[CampAttacker].heroes.size());
    int64_t steps = 0;
    for (auto _ : state) {
        if (battle.IsEnd() || battle.GetCurrFPS() == 3600) {  // two minutes
            state.PauseTiming();
            battle.EndBattle();
            scenario.start(battle, uint32_t(steps));
            state.ResumeTiming();
        }
        scenario.step(battle);
        ++steps;
    }
    state.SetItemsProcessed(steps);
}
BENCHMARK(frames)->MinTime(2);

// --- One path: between the buildings of a base, and through a maze of two long walls

enum Ground { Base, Maze };

const battle::Grid& ground(int64_t kind) {
    static const auto grids = [] {
        std::array<battle::Grid, 2> g{};
        for (int y = 8; y < 76; ++y)
            for (int x = 8; x < 76; ++x)
                if (x % 10 < 6 && y % 10 < 6) g[Base][size_t(battle::cellIndex(x, y))] = battle::OnBuilding;
        for (int i = 0; i < 70; ++i) {
            g[Maze][size_t(battle::cellIndex(40, i))] = battle::OnBuilding;
            g[Maze][size_t(battle::cellIndex(60, 83 - i))] = battle::OnBuilding;
        }
        return g;
    }();
    return grids[size_t(kind)];
}
constexpr walkParam Way{.startX = 2, .startY = 3, .endX = 80, .endY = 78};
constexpr int Start = battle::cellIndex(Way.startX, Way.startY), Goal = battle::cellIndex(Way.endX, Way.endY);

void ourPath(benchmark::State& state) {
    AStarWalk walk;
    walk.setMapHandler(&ground(state.range()));
    for (auto _ : state) {
        walk.startSearch(Way, false);
        benchmark::DoNotOptimize(walk.getPathList().size());
    }
}
BENCHMARK(ourPath)->Arg(Base)->Arg(Maze);

// The grid as a graph: each cell is connected with its eight neighbours, at the same costs as in our search.
using Graph = boost::adjacency_list<boost::vecS, boost::vecS, boost::directedS, boost::no_property,
                                    boost::property<boost::edge_weight_t, int>>;

Graph graph(const battle::Grid& grid) {
    Graph g(battle::GridCells);
    auto isFree = [&grid](int x, int y) {
        return x >= 0 && y >= 0 && x < battle::GridSize && y < battle::GridSize &&
               !battle::isBlocked(grid[size_t(battle::cellIndex(x, y))]);
    };
    for (int y = 0; y < battle::GridSize; ++y)
        for (int x = 0; x < battle::GridSize; ++x)
            for (int dx = -1; dx <= 1; ++dx)
                for (int dy = -1; dy <= 1; ++dy)
                    if ((dx || dy) && isFree(x, y) && isFree(x + dx, y + dy))
                        boost::add_edge(battle::cellIndex(x, y), battle::cellIndex(x + dx, y + dy),
                                        dx && dy ? 14 : 10, g);
    return g;
}

struct Found {};
struct AtGoal : boost::default_astar_visitor {
    template <class Vertex, class G>
    void examine_vertex(Vertex vertex, const G&) {
        if (vertex == Vertex(Goal)) throw Found();
    }
};
struct Estimate : boost::astar_heuristic<Graph, int> {
    int operator()(Graph::vertex_descriptor at) const {
        const int x = int(at) % battle::GridSize, y = int(at) / battle::GridSize;
        return 10 * (std::abs(x - Goal % battle::GridSize) + std::abs(y - Goal / battle::GridSize));
    }
};

void boostPath(benchmark::State& state) {
    const Graph g = graph(ground(state.range()));
    std::vector<Graph::vertex_descriptor> from(battle::GridCells);
    std::vector<int> distance(battle::GridCells);
    for (auto _ : state) {
        try {
            boost::astar_search(
                g, Start, Estimate(),
                boost::predecessor_map(from.data()).distance_map(distance.data()).visitor(AtGoal()));
        } catch (Found) {
        }
        std::vector<int> path;
        for (auto at = Graph::vertex_descriptor(Goal); at != from[at]; at = from[at]) path.push_back(int(at));
        benchmark::DoNotOptimize(path.size());
    }
}
BENCHMARK(boostPath)->Arg(Base)->Arg(Maze);

}  // namespace
