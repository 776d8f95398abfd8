// Updates a thousand animated nodes, soldiers, heroes and effects, as a map does. The goal is 2 ms a frame,
// without any allocation. They are compared with a thousand of SFML's sprites, which show one picture after
// the other, each by its own clock.
#include <benchmark/benchmark.h>

#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "bench/Allocations.h"
#include "bench/Plain.h"
#include "bench/ShippedFiles.h"

static void animate(benchmark::State& state) {
    useShippedFiles();
    constexpr int panhead = 5001, marta = 10211, glow = 20159, hit = 2618, bodies = 4;
    constexpr int ids[bodies] = {panhead, marta, glow, hit};
    constexpr int effect = 0, statuses[bodies] = {ActionWalk, ActionStand, effect, effect};
    std::vector<engine::Ptr<INode>> nodes;
    for (int i = 0; i < 1000; ++i) {
        nodes.push_back(NodeManager::GetInstance()->GetNode(ids[i % bodies]));
        nodes.back()->Play(statuses[i % bodies]);
        if (!nodes.back()->GetPlayState()) state.SkipWithError("a sample node isn't animated");
    }
    engine::emptyPool();
    auto* animator = QZ_SAME_NAME::ActionManager::GetInstance();
    auto frame = [&](float dt) {
        for (INode* node : nodes) animator->UpdateNodeFrame(node, dt, true);
    };
    for (int i = 0; i < 60; ++i) frame(0.1f);  // so that the pictures are loaded
    size_t before = allocations;
    for (auto _ : state) frame(1 / 30.f);
    reportAllocations(state, before);
}
BENCHMARK(animate)->Unit(benchmark::kMicrosecond);

static void animateSfml(benchmark::State& state) {
    struct Animated {
        sf::Sprite sprite = plainSprite(0, 0);
        float elapsed = 0;
        int picture = 0;
    };
    constexpr int pictures = 8;
    constexpr float delay = 0.1f;
    std::vector<Animated> all(1000);
    for (auto _ : state) {
        for (Animated& one : all)
            for (one.elapsed += 1 / 30.f; one.elapsed >= delay; one.elapsed -= delay) {
                one.picture = (one.picture + 1) % pictures;
                one.sprite.setTextureRect({one.picture * 64, 0, 64, 64});
            }
        benchmark::DoNotOptimize(all.data());
    }
}
BENCHMARK(animateSfml)->Unit(benchmark::kMicrosecond);
