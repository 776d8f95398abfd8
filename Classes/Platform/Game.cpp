#include "Classes/Platform/Game.h"

#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/LocalFileManager.h"
#include "Classes/Platform/Features.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

namespace {

void readDeviceInfo() {
    PlatformImpl& platform = *PlatformImpl::getInstance();
    g_strDeviceSysVersion = platform.MobileVersion();
    g_strDeviceInfo = platform.MobileInfo();
    g_nDeviceKernelVersion = platform.MobileKernelVersion();
    engine::note("start: version %s on %s, system %s, kernel %d", platform.GameVersion().c_str(),
                 g_strDeviceInfo.c_str(), g_strDeviceSysVersion.c_str(), g_nDeviceKernelVersion);
}

class Game : public engine::Application {
public:
    ~Game() override { engine::Audio::end(); }

    void launched() override {
        auto* scene = engine::Node::create();
        scene->addChild(Stage::Instance());
        readDeviceInfo();  // `_openLocalFile` needs the system's version
        InstallFeatures();
        _openLocalFile();
        LocalFileManager::Instance()->Load(LocalHomeLayout);
        D_UI::Instance()->Init(scene);
        PlayerGuide::Init(scene);
        engine::Director::runScene(scene);
    }
    void background() override {
        // The device may end a game in the background without notice.
        playerContacts->SaveChatList();
        GameLogic::Instance()->SendPending();
        engine::Director::pause();
        engine::Audio::pauseMusic();
        engine::Audio::pauseEffects();  // a spell may repeat its sound until it ends
    }
    void foreground() override {
        engine::Director::resume();
        engine::Audio::resumeEffects();
        const bool isStoryTold = StepManager::Instance()->IsRunning(Guide::Cartoon);  // without music
        if (AudioManager::Instance()->playsMusic() && !isStoryTold) engine::Audio::resumeMusic();
    }
};

}  // namespace

std::unique_ptr<engine::Application> makeGame() { return std::make_unique<Game>(); }
