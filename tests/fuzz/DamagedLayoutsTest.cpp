// Layouts are downloaded, and somebody may have changed them. Whatever they lack, every screen has to open
// without a crash. Each round starts the game with other damage. FUZZ_SEED is as in HostileServerTest.cpp;
// new rounds begin until twice FUZZ_SECONDS have passed, or ten rounds have failed.
#include <sys/mman.h>
#include <tinyxml2.h>

#include <chrono>

#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "engine/files/Files.h"
#include "server/World.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/Samples.h"

namespace {

struct DamagedLayouts : GameTest {
    DamagedLayouts() {
        setenv("SDL_AUDIODRIVER", "none", 1);  // a copy would hang at a lock of the audio thread
        screen = static_cast<char*>(
            mmap(nullptr, Name, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    }
    ~DamagedLayouts() override { munmap(screen, Name); }

    static void damage(std::vector<tinyxml2::XMLElement*>& controls, Dice& dice) {
        const size_t which = dice(controls.size());
        tinyxml2::XMLElement* control = controls[which];
        switch (dice(4)) {
            case 0:
                control->Parent()->DeleteChild(control);
                controls.clear();  // its children are deleted, too
                break;
            case 1: control->SetAttribute("Name", "Other"); break;
            case 2: control->SetName(dice(2) ? "Canvas" : "Label"); break;
            default:
                if (const tinyxml2::XMLAttribute* first = control->FirstAttribute())
                    control->DeleteAttribute((first->Next() && dice(2) ? first->Next() : first)->Name());
        }
    }
    static void collect(tinyxml2::XMLElement* of, std::vector<tinyxml2::XMLElement*>& all) {
        for (auto* child = of->FirstChildElement(); child; child = child->NextSiblingElement()) {
            all.push_back(child);
            collect(child, all);
        }
    }

    void damageAll(Dice& dice) {
        std::filesystem::create_directories(folder / "ui");
        for (const auto& file : std::filesystem::directory_iterator(shippedAssets() + "ui")) {
            if (file.path().extension() != ".xml") continue;
            tinyxml2::XMLDocument layout;
            std::string text = engine::readFile(file.path()).value_or("");
            if (layout.Parse(text.data(), text.size()) || !layout.RootElement()) continue;
            for (size_t i = dice(6); i; --i) {
                std::vector<tinyxml2::XMLElement*> controls;
                collect(layout.RootElement(), controls);
                if (!controls.empty()) damage(controls, dice);
            }
            tinyxml2::XMLPrinter printer;
            layout.Print(&printer);
            text = printer.CStr();
            if (!dice(50)) text.resize(dice(text.size()));
            engine::writeFile(folder / "ui" / file.path().filename(), text);
        }
        engine::addSearchPath(folder.string(), true);
    }

    // One file contains figures, their actions and their missiles, after an index that stays whole.
    void damageFigures(Dice& dice) {
        std::string all = engine::readFile("xml/sb.data").value_or("");
        int32_t index = 0;
        ASSERT_GT(all.size(), sizeof index);
        std::memcpy(&index, all.data(), sizeof index);
        const size_t begin = sizeof index + size_t(index);
        for (size_t i = dice(300); i; --i) {
            char& c = all[begin + dice(all.size() - begin)];
            // Mostly digits are changed, since other damage makes whole lists unreadable.
            if (std::isdigit(uint8_t(c)) || !dice(100)) c = dice(20) ? char('0' + dice(10)) : char(dice(256));
        }
        std::filesystem::create_directories(folder / "xml");
        engine::writeFile(folder / "xml/sb.data", all);
        engine::addSearchPath(folder.string(), true);
    }

    [[noreturn]] void openAll(uint32_t seed, void (DamagedLayouts::*damage)(Dice&)) noexcept {
        Dice dice(seed);
        (this->*damage)(dice);
        UIEffectPlayer::missing = {};
        RemoteControl::keepQuiet();
        servers = [this] { server.step(); };  // sample screens wait for answers
        login();
        for (int i = 0; i < 3'000 && game->GetState() != StateMainCity; ++i) frame();
        frame(60);
        for (const std::string& name : Screens::names()) {
            std::snprintf(screen, Name, "%s", name.c_str());
            const auto sample = samples().find(name);
            sample == samples().end() ? Screens::get(name)->Show() : sample->second();
            frame(4);
            FrameManager::Instance()->CloseAllFrame();
        }
        std::snprintf(screen, Name, "a raid");
        player->AttackPlayer(sample::FirstSimulated);
        for (int i = 0; i < 600 && game->GetState() != StateRaid; ++i) frame();
        for (int i = 0; i < 300; ++i) {
            float x = 1400, y = 2560;
            BattleFrame::Instance()->SendSoldier(x, y);
            frame();
        }
        _exit(game->GetState() == StateNone);
    }

    void openDamaged(void (DamagedLayouts::*damage)(Dice&)) {
        takeAllTime();
        const auto end =
            std::chrono::steady_clock::now() + std::chrono::seconds(2 * setting("FUZZ_SECONDS", 3));
        auto seed = uint32_t(setting("FUZZ_SEED", 1));
        for (int crashes = 0; crashes < 10 && std::chrono::steady_clock::now() < end; ++seed) {
            const int status = statusOfCopy(600, [&] { openAll(seed, damage); });
            if (!status) continue;
            ++crashes;
            ADD_FAILURE() << "FUZZ_SEED=" << seed << " ends with status " << status << " in " << screen;
        }
        std::printf("damaged up to FUZZ_SEED=%u\n", seed);
    }

    static constexpr size_t Name = 100;
    char* screen;  // the screen that was open at a crash
};

TEST_F(DamagedLayouts, do_not_crash_any_screen) { openDamaged(&DamagedLayouts::damageAll); }
TEST_F(DamagedLayouts, with_damaged_figures_do_not_crash_the_game) {
    openDamaged(&DamagedLayouts::damageFigures);
}

TEST_F(DamagedLayouts, can_have_a_label_instead_of_a_canvas) {
    tinyxml2::XMLDocument layout;
    ASSERT_FALSE(layout.LoadFile((shippedAssets() + "ui/hero.xml").c_str()));
    std::vector<tinyxml2::XMLElement*> controls;
    collect(layout.RootElement(), controls);
    int changed = 0;
    for (tinyxml2::XMLElement* control : controls)
        if (const char* name = control->Attribute("Name"); name && !strncmp(name, "Item_", 5))
            control->SetName("Label"), ++changed;
    EXPECT_GT(changed, 3);
    std::filesystem::create_directories(folder / "ui");
    ASSERT_FALSE(layout.SaveFile((folder / "ui/hero.xml").c_str()));
    engine::addSearchPath(folder.string(), true);
    enterMainCity();
    Screens::show("HeroFrame");
    EXPECT_TRUE(Screens::isShown("HeroFrame"));
}

}  // namespace
