// Opens every screen with the sample account: tools/screens. Writes pictures of them all, and says what is
// wrong with them that a machine can see.
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/RewardKinds.h"
#include "Classes/Platform/Game.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/PayWithItemFrame.h"
#include "Classes/UI/Shop/SceneSkinAlertFrame.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "host/Desktop.h"
#include "host/JavaSide.h"
#include "host/SampleServers.h"
#include "tools/sheet/ScreenCheck.h"
#include "tools/sheet/Sheet.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

int fail(const std::string& problem) {
    std::fprintf(stderr, "tools/screens: %s\n", problem.c_str());
    return 2;
}

// Only what is looked at is drawn.
void frames(int count, bool drawn = false) {
    for (int i = 0; i < count; ++i) {
        if (Node* scene = Director::scene()) scene->setVisible(drawn);
        hostFrame(1 / 30.f);
    }
}

// The servers need real time.
template <class Condition>
bool until(Condition condition) {
    for (int i = 0; i < 20'000 && !condition(); ++i) {
        frames(1);
        usleep(2'000);
    }
    return condition();
}

// How to open those that are for something.
const std::map<std::string, void (*)()>& samples() {
    static const auto building = [](int kind) { return GetMainPlayer()->GetBuildingByBaseId(uint8_t(kind)); };
    static const auto hero = [] { return GetMainPlayer()->GetHeroList().begin()->second; };
    static const std::map<std::string, void (*)()> all = {
        {"AlertFrame", [] { AlertFrame::Instance()->Show(2); }},
        {"BarracksFrame", [] { BarracksFrame::Instance()->Show(building(3)->GetID()); }},
        {"BuySkinFrame", [] { BuySkinFrame::Instance()->Show(7, BuySkinWithPaint); }},
        {"BuildEvolutionFrame", [] { BuildEvolutionFrame::Instance()->Show(building(8)); }},
        {"BuildUpgradeFrame", [] { BuildUpgradeFrame::Instance()->Show(building(3), true); }},
        {"EmailGetGoodAllAlertFrame",
         [] {
             EmailGetGoodAllAlertFrame::Instance()->InitItem({{900, 0, 1, 0},
                                                              {2, 16, MailReward::Item, 0},
                                                              {5, 211, MailReward::HeroSoul, 0},
                                                              {1, 243, MailReward::AwakenedHero, 0},
                                                              {1, 40001, MailReward::Pet, 0},
                                                              {30, 0, 10, 0}});
         }},
        {"EventHelpFrame", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpRacing); }},
        {"ExitFrame", [] { ExitFrame::Instance()->Show(1); }},
        {"GetRewardFrame",
         [] {
             GetRewardFrame::Instance()->Show({.rewards = {{RewardItem, 16, 3}, {RewardMoney, 0, 900}}});
         }},
        {"HeroHandleFrame", [] { HeroHandleFrame::Instance()->goShow(hero()->GetID(), HandleExp); }},
        {"HeroPromotionFrame", [] { HeroPromotionFrame::Instance()->Show(hero()); }},
        {"ItemInfoPopFrame", [] { ItemInfoPopFrame::Instance()->Show(1, 16, 3, {}); }},
        {"ItemUsePopFrame", [] { ItemUsePopFrame::Instance()->UseItem(UsePlainly, 16); }},
        {"NormalHelpFrame", [] { NormalHelpFrame::Instance()->Show(nullptr, HelpRecruit); }},
        {"PayAlertFrame", [] { PayAlertFrame::Instance()->DoPay(PayCredits, 40, PayHeroPlace, {}); }},
        {"PayItemAlertFrame", [] { PayItemAlertFrame::Instance()->DoPay(PayItemFromShop, nullptr); }},
        {"PayWithItemFrame",
         [] {
             PayWithItemFrame::Instance()->DoPay(PayWithItemBuild, {16, 3, 61, 0, 0});
         }},
        {"ResTipInfoPopFrame", [] { ResTipInfoPopFrame::Instance()->Show(1); }},
        {"SceneSkinAlertFrame", [] { SceneSkinAlertFrame::Instance()->Show(7); }},
        {"TipPopFrame", [] { TipPopFrame::Instance()->Show("Soup", "Ready when you are."); }},
    };
    return all;
}

class Tour {
public:
    Tour(std::string folder, std::string only) : m_folder(folder), m_only(std::move(only)), m_sheet(folder) {
        m_caption = Label::create("", "Arial", Director::winSize().height / 16);
        m_caption->setAnchor({0, 0});
        m_caption->setColor({255, 216, 115});
        Director::scene()->addChild(m_caption, 100'000);
    }

    // The number of faults.
    int visit() {
        g_missingControl = [this](const D_Canvas* canvas, const std::string& path) {
            say("the layout lacks " + canvas->GetName() + "." + path);
        };
        for (const std::string& name : Screens::names()) {
            if (!m_only.empty() && name.find(m_only) == std::string::npos) continue;
            m_name = name;
            if (BaseFrame* screen = Screens::get(name)) visit(screen);
        }
        g_missingControl = {};
        m_sheet.finish();
        return m_faults;
    }

private:
    void visit(BaseFrame* screen) {
        FrameManager::Instance()->CloseAllFrame();
        frames(8);
        const auto sample = samples().find(m_name);
        sample == samples().end() ? screen->Show() : sample->second();
        if (!screen->IsShow()) screen->BaseFrame::Show();  // without its subject
        look(screen);
        // One picture for each of its tabs.
        for (int i = 1; screen->IsShow(); ++i) {
            D_Control* tab = screen->layout()->GetControl("CanvasTab_" + std::to_string(i));
            if (!tab) break;
            if (i == 1 || !tab->IsVisibleEx() || !tab->IsTouchEnable()) continue;
            m_name = m_name.substr(0, m_name.find(' ')) + " " + std::to_string(i);
            tap(tab);
            look(screen);
        }
        screen->BaseFrame::Close();  // also those that stay when all others close
    }

    static void tap(D_Control* control) {
        const Size size = control->getContentSize();
        const Point at = control->toWorld({size.width / 2, size.height / 2});
        for (int phase : {0, 2}) {
            hostTouch(phase, 0, at.x, Director::winSize().height - at.y);
            frames(1, true);  // what can't be seen can't be touched
        }
    }

    void look(BaseFrame* screen) {
        m_caption->setText(m_name);
        // Windows come to rest, and the server answers, which takes real time.
        for (int i = 0; i < 12; ++i) {
            frames(1);
            usleep(4'000);
        }
        frames(1, true);
        if (screen->layout())
            for (const std::string& fault : faultsOf(screen->layout()->GetRoot())) say(fault);
        if (Image* picture = hostPicture()) {
            m_sheet.add(*picture);
            picture->savePng(m_folder + "/" + m_name + ".png");
        }
    }

    void say(const std::string& fault) {
        ++m_faults;
        std::printf("%s: %s\n", m_name.c_str(), fault.c_str());
    }

    std::string m_folder, m_only, m_name;
    Sheet m_sheet;
    Label* m_caption;
    int m_faults = 0;
};

}  // namespace

int main(int argc, char** argv) {
    std::setvbuf(stdout, nullptr, _IOLBF,
                 0);  // a screen that crashes shall not take the others' faults along
    Options options;
    options.headless = true;
    options.width = 1280, options.height = 720;
    int cutout = 0;
    std::string folder, only;
    for (int i = 1; i < argc; ++i) {
        const std::string argument = argv[i];
        if (argument.starts_with("--cutout="))
            cutout = std::atoi(argument.c_str() + 9);
        else if (argument.starts_with("--size="))
            std::sscanf(argument.c_str() + 7, "%dx%d", &options.width, &options.height);
        else if (argument.starts_with("--only="))
            only = argument.substr(7);
        else
            folder = argument;
    }
    if (folder.empty() || options.width < 64 || options.height < 64)
        return fail("[--size=1280x720] [--cutout=PIXELS] [--only=NAME] FOLDER");

    const fs::path bin = fs::read_symlink("/proc/self/exe").parent_path();
    const std::string data = fs::absolute(folder) / "data";
    if (!makeFolder(data)) return fail("can't make the folder " + data);
    hostFolders((bin.parent_path() / "assets").string(), data);
    SampleServers servers;
    if (!servers.start(bin / "fogwick-server", (bin.parent_path() / "assets").string(), data + "/servers"))
        return fail("the sample servers don't start");
    addSearchPath(data + "/servers", true);
    JavaSide java(data + "/device");
    setJavaHost(&java);
    Desktop desktop(options);
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    setHost(&desktop);
    hostInit(options.width, options.height, makeGame);
    java.reportStart();
    if (!until([] { return GameLogic::Instance()->GetState() == StateMainCity; }))
        return fail("the game doesn't reach the town");
    frames(60);
    D_UI::Instance()->SetScreenOffset(cutout, 0);

    const int faults = Tour(folder, only).visit();
    std::printf("%d faults; pictures in %s\n", faults, folder.c_str());
    std::fflush(stdout);
    _exit(faults ? 1 : 0);
}
