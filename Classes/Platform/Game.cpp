#include "Classes/Platform/Game.h"

#include "Classes/Platform/Features.h"
#include "Classes/Platform/Stage.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

namespace {

class Game : public engine::Application {
public:
    ~Game() override { engine::Audio::end(); }

    void launched() override {
        auto* scene = engine::Node::create();
        engine::Director::runScene(scene);
        D_UI::Instance()->Init(scene);
        InstallFeatures();
        scene->addChild(Stage::Instance());
    }
    void background() override {
        engine::Director::pause();
        engine::Audio::pauseMusic();
    }
    void foreground() override {
        engine::Director::resume();
        engine::Audio::resumeMusic();
    }
};

}  // namespace

std::unique_ptr<engine::Application> makeGame() { return std::make_unique<Game>(); }
