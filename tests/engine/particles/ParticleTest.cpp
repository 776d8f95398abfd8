// Particles as their files describe them, really drawn.
#include <filesystem>

#include "engine/files/Files.h"
#include "engine/particles/ParticleSystem.h"
#include "tests/support/SurfaceTest.h"

namespace {

using namespace engine;

struct ParticleTest : SurfaceTest {
    std::string folder = testing::TempDir() + "particles/";
    std::vector<std::string> before = searchPaths();

    ParticleTest() {
        makeFolder(folder);
        constexpr bool front = true;
        addSearchPath(folder, front);
        const uint8_t pixel[] = {255, 255, 255, 255};
        Image::create(1, 1, 4, pixel)->savePng(folder + "white.png");
    }
    ~ParticleTest() override {
        setSearchPaths(before);
        std::filesystem::remove_all(folder);
        TextureCache::removeAll();
    }
    // Returns the particles that a file with these values describes; null if it is refused.
    ParticleSystem* particles(const std::map<std::string, std::string>& values) {
        std::string list = "<plist><dict>";
        for (const auto& [key, value] : values)
            list += "<key>" + key + "</key><string>" + value + "</string>";
        writeFile(folder + "p.plist", list + "</dict></plist>");
        return ParticleSystem::create("p.plist");
    }
    // Red squares, 20 units wide. Each second 20 of them appear, each for half a second.
    std::map<std::string, std::string> sparks{
        {"maxParticles", "10"},          {"duration", "1"},
        {"particleLifespan", "0.5"},     {"startParticleSize", "20"},
        {"finishParticleSize", "-1"},    {"startColorRed", "1"},
        {"startColorAlpha", "1"},        {"finishColorRed", "1"},
        {"finishColorAlpha", "1"},       {"blendFuncSource", "770"},
        {"blendFuncDestination", "771"}, {"textureFileName", "white.png"}};
};

TEST_F(ParticleTest, particles_move_with_their_node_and_last_as_long_as_the_file_says) {
    sparks["speed"] = "100";  // units a second, to the right
    ParticleSystem* flying = particles(sparks);
    ASSERT_TRUE(flying);
    flying->setPosition(300, 300);
    flying->setRemovedWhenFinished(true);
    scene->addChild(flying);
    frame(0.05f, 9);
    EXPECT_NEAR(flying->particleCount(), 8, 1);
    EXPECT_EQ(pixel(325, 300), (Color3{255, 0, 0}));
    EXPECT_EQ(pixel(285, 300), (Color3{0, 0, 0}));
    flying->setPosition(300, 500);
    frame(0);
    EXPECT_EQ(pixel(325, 500), (Color3{255, 0, 0}));
    frame(0.05f, 10);
    EXPECT_TRUE(flying->getParent());
    frame(0.05f, 20);  // until the emitter's second is over, and the last particles have vanished
    EXPECT_TRUE(scene->children().empty());
}

TEST_F(ParticleTest, thousands_of_particles_are_drawn) {
    sparks["maxParticles"] = "3000";
    ParticleSystem* storm = particles(sparks);
    scene->addChild(storm);
    frame(0.4f);
    EXPECT_GT(storm->particleCount(), 2000);
    EXPECT_EQ(Renderer::shared().quadCount(), size_t(storm->particleCount()));
}

TEST_F(ParticleTest, broken_particle_files_are_refused) {
    EXPECT_FALSE(ParticleSystem::create("none.plist"));
    for (auto [key, value] :
         {std::pair("textureFileName", "none.png"), {"particleLifespan", "nan"}, {"maxParticles", "-5"}}) {
        auto broken = sparks;
        broken[key] = value;
        EXPECT_FALSE(particles(broken)) << key;
    }
    auto withPicture = sparks;
    withPicture.erase("textureFileName");
    withPicture["textureImageData"] = "H4sIAAAAAAAA/w==";  // a packed picture that was cut off
    EXPECT_FALSE(particles(withPicture));
}

// The sanitizers check the calculations.
TEST_F(ParticleTest, particles_with_impossible_values_do_no_harm) {
    for (const char* key : {"speed", "startParticleSize", "blendFuncSource", "gravityx", "sourcePositionx"})
        sparks[key] = "1e39";  // more than a float can hold
    if (ParticleSystem* wild = particles(sparks)) scene->addChild(wild);
    frame(0.1f, 5);
}

}  // namespace
