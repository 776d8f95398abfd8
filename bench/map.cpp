// Scrolls the map of a full base with 400 buildings. The goal is 8 ms of processor time a frame, without
// drawing. It is compared with as many of SFML's sprites, of which only those in view are computed. They have
// no ground, no shadows, and nothing that moves.
#include <benchmark/benchmark.h>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/ModifyableMap.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "bench/Plain.h"
#include "bench/ShippedFiles.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"

using namespace engine;

namespace {

struct Window : Application {
    void launched() override { Director::runScene(autoreleased(new Node)); }
    void background() override {}
    void foreground() override {}
};

constexpr int manyBuildings = 400;

void scroll(benchmark::State& state) {
    useShippedFiles();
    hostInit(1024, 768, []() -> std::unique_ptr<Application> { return std::make_unique<Window>(); });
    StaticDB::Instance()->Init();

    auto scene = Ptr<BaseScene>::adopt(new BaseScene);
    const Ptr<ModifyableMap> hill = MapManager::GetInstance()->GetMap<ModifyableMap>(Maps::HomeHill);
    if (!hill) return state.SkipWithError("the map can't be read");
    scene->SetMap(hill);
    hill->ShowMapNode();
    Director::scene()->addChild(scene->map());
    scene->map()->SetZoomScale(0.3f, 0);
    int count = 0;
    const auto build = [&](int id, int column, int row) {
        auto* building =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, uint16_t(id)));
        building->SetLvl(1);
        building->SetPos(uint16_t(column), uint16_t(row));
        if (count < manyBuildings) count += scene->AddBuilding(building);
    };
    for (int row = 4; row < 40; row += 8)
        for (int column = 4; column < 74; column += 8) build(Houses::PennyMill, column, row);
    for (int row = 46; row < 80; row += 2)
        for (int column = 4; column < 80; column += 2) build(Houses::HedgeWall, column, row);
    state.counters["buildings"] = count;

    int frame = 0;
    for (auto _ : state) {
        const int way = ++frame % 200;
        scene->map()->CameraMoveTo(2500 + 20 * way, 2500, 0);
        hostFrame(1 / 30.f);
    }
    int visible = 0;
    scene->map()->ForeachNode([&](INode* node) { visible += node->isVisible(); });
    state.counters["visible"] = visible;
}
BENCHMARK(scroll)->Unit(benchmark::kMicrosecond);

void scrollSfml(benchmark::State& state) {
    std::vector<sf::Sprite> sprites;
    for (int i = 0; i < manyBuildings; ++i)
        sprites.push_back(plainSprite(float(i % 20) * 170, float(i / 20) * 130));
    std::vector<sf::Vertex> vertices(manyBuildings * 4);
    int frame = 0;
    size_t visible = 0;
    for (auto _ : state) {
        const sf::FloatRect view(float(++frame % 200) * 5, 0, 2'400, 1'800);
        sf::Vertex* v = vertices.data();
        for (const sf::Sprite& sprite : sprites)
            if (sprite.getGlobalBounds().intersects(view)) v = draw(sprite, v);
        benchmark::DoNotOptimize(vertices.data());
        visible = size_t(v - vertices.data()) / 4;
    }
    state.counters["visible"] = double(visible);
}
BENCHMARK(scrollSfml)->Unit(benchmark::kMicrosecond);

}  // namespace
