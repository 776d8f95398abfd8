// Moves 10,000 sprites and computes their vertices, compared with SFML. The goal is 0.4 times its time,
// without any allocation.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/Plain.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"

static constexpr int count = 10000;

static void ours(benchmark::State& state) {
    using namespace engine;
    auto scene = Ptr<Node>::adopt(new Node);
    Texture* texture = Texture::create(*Image::create(64, 64, 4));
    std::vector<Sprite*> sprites;
    for (int i = 0; i < count; ++i) {
        sprites.push_back(Sprite::create(texture));
        scene->addChild(sprites.back());
    }
    Director::runScene(scene);
    hostFrame(0.f);

    float step = 0;
    size_t before = allocations;
    for (auto _ : state) {
        ++step;
        for (int i = 0; i < count; ++i)
            sprites[size_t(i)]->setPosition({float(i % 1000) + step, float(i / 10)});
        hostFrame(0.f);
    }
    reportAllocations(state, before);
    Director::runScene(nullptr);
}
BENCHMARK(ours)->Unit(benchmark::kMicrosecond);

static void sfml(benchmark::State& state) {
    std::vector<sf::Sprite> sprites(count, plainSprite(0, 0));
    std::vector<sf::Vertex> vertices(count * 4);

    float step = 0;
    for (auto _ : state) {
        ++step;
        for (int i = 0; i < count; ++i) sprites[size_t(i)].setPosition(float(i % 1000) + step, float(i / 10));
        sf::Vertex* v = vertices.data();
        for (const sf::Sprite& sprite : sprites) v = draw(sprite, v);
        benchmark::DoNotOptimize(vertices.data());
    }
}
BENCHMARK(sfml)->Unit(benchmark::kMicrosecond);
