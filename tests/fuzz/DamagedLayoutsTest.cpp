// Layouts are downloaded, and somebody may have changed them. Whatever they lack, every screen has to open
// without a crash. Each round starts the game with other damage. FUZZ_SEED is as in HostileServerTest.cpp;
// new rounds begin until twice FUZZ_SECONDS have passed, or ten rounds have failed.
#include <tinyxml2.h>

#include <filesystem>

#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "engine/files/Files.h"
#include "server/World.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"
#include "tests/fuzz/Settings.h"
#include "tests/fuzz/TapWalk.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"
#include "tools/sheet/Play.h"

namespace {

using tinyxml2::XMLElement;

struct DamagedLayouts : GameTest {
    DamagedLayouts() {
        setenv("SDL_AUDIODRIVER", "none", 1);  // a copy would hang at a lock of the audio thread
    }

    // --- Damage. Damaged files are written to `folder`, where the game finds them before the shipped ones.

    // Adds all elements inside of `parent`.
    static void collect(XMLElement* parent, std::vector<XMLElement*>& all) {
        for (auto* child = parent->FirstChildElement(); child; child = child->NextSiblingElement()) {
            all.push_back(child);
            collect(child, all);
        }
    }
    static void damage(XMLElement* control, Dice& dice) {
        switch (dice(4)) {
            case 0: control->Parent()->DeleteChild(control); break;
            case 1: control->SetAttribute("Name", "Other"); break;
            case 2: control->SetName(dice(2) ? "Canvas" : "Label"); break;
            default:
                if (const tinyxml2::XMLAttribute* first = control->FirstAttribute())
                    control->DeleteAttribute((first->Next() && dice(2) ? first->Next() : first)->Name());
        }
    }
    // Returns a layout with up to five changes, and sometimes only its beginning; null if the file isn't a
    // layout.
    static std::optional<std::string> damaged(const std::string& file, Dice& dice) {
        tinyxml2::XMLDocument layout;
        if (layout.Parse(file.data(), file.size()) || !layout.RootElement()) return std::nullopt;
        for (size_t changes = dice(6); changes; --changes) {
            std::vector<XMLElement*> controls;
            collect(layout.RootElement(), controls);
            if (!controls.empty()) damage(controls[dice(controls.size())], dice);
        }
        tinyxml2::XMLPrinter printer;
        layout.Print(&printer);
        std::string text = printer.CStr();
        if (!dice(50)) text.resize(dice(text.size()));
        return text;
    }
    void damageLayouts(Dice& dice) {
        std::filesystem::create_directories(folder / "ui");
        for (const auto& file : std::filesystem::directory_iterator(shippedAssets() + "ui")) {
            if (file.path().extension() != ".xml") continue;
            if (const auto layout = damaged(engine::readFile(file.path()).value_or(""), dice))
                engine::writeFile(folder / "ui" / file.path().filename(), *layout);
        }
        preferFolder();
    }

    // One file contains figures, their actions and their missiles, after an index that stays whole.
    void damageFigures(Dice& dice) {
        std::string all = engine::readFile("xml/sb.data").value_or("");
        int32_t index = 0;  // length of the index
        ASSERT_GT(all.size(), sizeof index);
        std::memcpy(&index, all.data(), sizeof index);
        const size_t begin = sizeof index + size_t(index);
        for (size_t changes = dice(300); changes; --changes) {
            char& c = all[begin + dice(all.size() - begin)];
            // Mostly digits are changed, since other damage makes whole lists unreadable.
            if (std::isdigit(uint8_t(c)) || !dice(100)) c = dice(20) ? char('0' + dice(10)) : char(dice(256));
        }
        std::filesystem::create_directories(folder / "xml");
        engine::writeFile(folder / "xml/sb.data", all);
        preferFolder();
    }

    void preferFolder() const {
        constexpr bool first = true;
        engine::addSearchPath(folder.string(), first);
    }

    // --- Rounds

    using Damage = void (DamagedLayouts::*)(Dice& dice);

    // Runs in a copy: damages files, starts the game, opens all screens, and raids a town.
    [[noreturn]] void playRound(uint32_t seed, Damage damage) noexcept {
        Dice dice(seed);
        (this->*damage)(dice);
        UIEffectPlayer::missing = {};
        RemoteControl::keepQuiet();
        servers = [this] { server.step(); };  // sample screens wait for answers
        login();
        for (int i = 0; i < 3'000 && game->GetState() != StateMainCity; ++i) frame();
        frame(60);
        for (const std::string& name : Screens::names()) {
            note(name);
            taps::showScreen(name);
            frame(4);
            FrameManager::Instance()->CloseAllFrame();
        }
        note("a raid");
        player->AttackPlayer(sample::FirstSimulated);
        for (int i = 0; i < 600 && game->GetState() != StateRaid; ++i) frame();
        for (int i = 0; i < 300; ++i) {
            float x = 1400, y = 2560;  // on the map
            BattleFrame::Instance()->SendSoldier(x, y);
            frame();
        }
        const bool hasNeverStarted = game->GetState() == StateNone;
        _exit(hasNeverStarted);
    }

    void tryRounds(Damage damage) {
        takeAllTime();
        constexpr int mostCrashes = 10;
        constexpr unsigned longestRound = 600;  // seconds
        constexpr int longer = 2;               // factor for the time, since each round starts the game
        const TimeToTry time(longer);
        uint32_t seed = firstSeed();
        for (int crashes = 0; crashes < mostCrashes && !time.isOver(); ++seed) {
            const int status = statusOfCopy(longestRound, [&] { playRound(seed, damage); });
            if (!status) continue;
            ++crashes;
            ADD_FAILURE() << "FUZZ_SEED=" << seed << " ends with status " << status << " in " << place->name;
        }
        std::printf("damaged up to FUZZ_SEED=%u\n", seed);
    }

    // What a copy has opened last, for the report of a crash.
    struct Place {
        char name[100];
    };
    const Shared<Place> place;
    void note(const std::string& name) const {
        std::snprintf(place->name, sizeof place->name, "%s", name.c_str());
    }
};

TEST_F(DamagedLayouts, do_not_crash_any_screen) { tryRounds(&DamagedLayouts::damageLayouts); }
TEST_F(DamagedLayouts, with_damaged_figures_do_not_crash_the_game) {
    tryRounds(&DamagedLayouts::damageFigures);
}

TEST_F(DamagedLayouts, can_have_a_label_instead_of_a_canvas) {
    tinyxml2::XMLDocument layout;
    ASSERT_FALSE(layout.LoadFile((shippedAssets() + "ui/hero.xml").c_str()));
    std::vector<XMLElement*> controls;
    collect(layout.RootElement(), controls);
    int changed = 0;
    for (XMLElement* control : controls) {
        const char* name = control->Attribute("Name");
        if (!name || !std::string_view(name).starts_with("Item_")) continue;
        control->SetName("Label");
        ++changed;
    }
    EXPECT_GT(changed, 3);
    std::filesystem::create_directories(folder / "ui");
    ASSERT_FALSE(layout.SaveFile((folder / "ui/hero.xml").c_str()));
    preferFolder();
    enterMainCity();
    Screens::show("HeroFrame");
    EXPECT_TRUE(Screens::isShown("HeroFrame"));
}

}  // namespace
