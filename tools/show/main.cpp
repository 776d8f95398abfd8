// Shows a described battle: tools/battle --show FILE SEED, and the options of ./run.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/Features.h"
#include "Classes/Widgets/D_Control.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "host/Desktop.h"
#include "host/JavaSide.h"
#include "tools/show/Battlefield.h"

namespace {

// Reads a battle description, a seed and options from the command line and shows the battle in a
// window. main fills these two variables before desktop.run receives makeShow, because
// Show::launched builds the Battlefield from them. The Battlefield keeps a reference to the
// scenario, so it must stay alive as long as the field does.
std::unique_ptr<Scenario> scenario;
uint32_t seed = 0;

class Show : public engine::Application {
public:
    void launched() override {
        engine::Node* scene = engine::Node::create();
        InstallFeatures();
        StaticDB::Instance()->Init();  // with the language's fonts
        D_UI::Instance()->Init(scene);
        g_bUiInit = false;  // there are no screens
        engine::Director::runScene(scene);

        constexpr float baseInView = 3400;  // map units
        auto* field = engine::autoreleased(new Battlefield(*scenario, seed));
        // The zoom makes 3400 map units fill the width: a window 1700 wide gives 0.5. The camera
        // is centred again afterwards, since the field's constructor did so before this zoom was
        // set.
        field->map().SetZoomScale(engine::Director::winSize().width / baseInView, 0);
        field->map().CameraMoveTo(field->map().GetMapWidth() / 2, field->map().GetMapHeight() / 2, 0);
        field->schedule(engine::bind(field, [field](float) { field->step(); }), 1 / 30.f);
        scene->addChild(field, -1);
    }
    void background() override {}
    void foreground() override {}
};

std::unique_ptr<engine::Application> makeShow() { return std::make_unique<Show>(); }

int fail(const std::string& problem) {
    std::fprintf(stderr, "tools/battle --show FILE SEED: %s\n", problem.c_str());
    return 2;
}

}  // namespace

int main(int argc, char** argv) {
    std::ifstream file(argc > 2 ? argv[1] : "");
    if (!file) return fail(argc > 2 ? "can't read the file" : "shows a battle on the home hill");
    Options options;
    // Options start after FILE and SEED. The check above guarantees at least three arguments, so
    // this range is empty at worst.
    if (std::string problem = options.read({argv + 3, argv + argc}, {}); !problem.empty())
        return fail(problem);
    try {
        scenario = std::make_unique<Scenario>(file);
    } catch (const std::runtime_error& error) {
        return fail(error.what());
    }
    // strtoul reads leading digits only: "12x" gives 12, and text without digits gives 0 rather
    // than an error.
    seed = uint32_t(std::strtoul(argv[2], nullptr, 10));

    // Takes the folder two levels above the running program, so /a/build/bin/show gives /a/build.
    // The link in /proc exists on Linux, and read_symlink throws if it can't be read.
    const std::filesystem::path build =
        std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const std::string data = options.data.empty() ? build / "data" : std::filesystem::path(options.data);
    engine::makeFolder(data);
    engine::hostFolders(options.assets.empty() ? build / "assets" : std::filesystem::path(options.assets),
                        data);
    JavaSide java(data + "/device");
    engine::setJavaHost(&java);
    Desktop desktop(options);
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    return desktop.run(makeShow, java);
}
