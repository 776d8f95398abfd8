// Plays the modes of the game one after the other, and forks the game at each step. The copy plays on while
// some answers are changed, doubled or late, the connection is cut and other accounts log in: see Mischief.h.
// The servers go on answering, so that what follows an answer is tried, too.
//
// FUZZ_SEED is as in HostileServerTest.cpp; the test takes three times FUZZ_SECONDS. FUZZ_MODE limits it to
// one mode, with the same random numbers.
#include <algorithm>
#include <cstdlib>
#include <set>

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Mischief.h"
#include "tests/fuzz/Settings.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace {

struct HostileWalk : CopiedGame {
    // --- In a copy

    // Plays on from this step of the mode, then other modes, until `life` frames have passed or the game
    // crashes.
    [[noreturn]] void playOn(const Mode* mode, size_t step, uint32_t seed) {
        constexpr uint32_t life = 400;
        constexpr int patience = 40;
        mischief.begin(seed);
        *played = 0;
        servers = [this] {
            if (++*played > life) _exit(0);
            mischief.act();
            server.step();
            if (!mischief.dice(4)) usleep(50);  // the HTTP client has a thread of its own
        };
        const std::vector<Mode>& all = modes::all();
        for (;; mode = &all[mischief.dice(all.size())], step = 0) {
            for (; step < mode->way.size(); ++step) ::until(mode->way[step], patience);
            for (int second = 0; second < 3; ++second) {
                modes::answer();
                modes::deploy();
                ::frames(20);
            }
            modes::goHome();
        }
    }

    // --- In the parent process

    // Lets a copy play on from here. `step`: the number of a step in `mode.way`; higher numbers are seconds
    // of the battle.
    void attack(const Mode& mode, size_t step, uint32_t seed) {
        constexpr unsigned longest = 60;  // seconds
        const auto number = uint32_t(&mode - modes::all().data());
        const uint32_t ownSeed = seed * 1'000 + uint32_t(step) * 50 + number;  // each step has another seed
        const int status = playInCopy(longest, [&] { playOn(&mode, step, ownSeed); });
        if (!status) return;
        ADD_FAILURE() << "FUZZ_SEED=" << seed << " FUZZ_MODE='" << mode.name << "' ends at step " << step
                      << " with status " << status << " in frame " << *played
                      << "; the last changes, backwards:" << mischief.diary->latestChanges();
        ++crashes;
    }

    static std::string shown() {
        std::string names;
        for (const BaseFrame* screen : FrameManager::Instance()->GetShownFrames())
            names += std::string(typeid(*screen).name()) + " ";
        return names;
    }

    // Enters a mode step by step, and starts a copy before each step.
    void enter(const Mode& mode, uint32_t seed, bool mustSucceed) {
        for (size_t step = 0; step < mode.way.size() && goesOn(); ++step) {
            ::frames(10);
            attack(mode, step, seed);
            if (::until(mode.way[step], modes::Patience)) continue;
            if (mustSucceed)
                ADD_FAILURE() << mode.name << ": step " << step << " can't be taken; in state "
                              << game->GetState() << " before " << shown() << ", alert " << alert()
                              << ", link " << g_GameSrvConnetState << ", last asked for "
                              << server.requests.back().id;
            return;
        }
    }
    // Plays a mode with unchanged answers, and starts a copy at each step. Some modes can be entered only a
    // few times a day, so that only the first visit has to succeed.
    void visit(const Mode& mode, uint32_t seed) {
        const bool isFirst = visited.insert(&mode).second;
        Stage::Instance()->touchBegan(nullptr);  // shows that the player is still active
        enter(mode, seed, isFirst);
        if (!goesOn()) return;
        const bool arrived = ::until([&] { return modes::hasReached(mode.state); }, modes::Patience);
        EXPECT_TRUE(arrived || !isFirst) << mode.name;
        for (int second = 0; arrived && second < mode.seconds && goesOn(); ++second) {
            modes::deploy();
            ::frames(FramesASecond);
            const bool isTried = second % 4 == 1;  // each fourth second, since all would take too long
            if (isTried) attack(mode, mode.way.size() + size_t(second), seed);
        }
        EXPECT_TRUE(modes::goHome()) << mode.name;
    }

    bool goesOn() const {
        constexpr int mostCrashes = 10;
        return !time.isOver() && crashes < mostCrashes;
    }

    static constexpr int Longer = 3;  // factor for the time: this test has to enter all modes
    const TimeToTry time{Longer};
    int crashes = 0;
    std::set<const Mode*> visited;
    Mischief mischief{server};
    const Shared<uint32_t> played;  // number of frames that the last copy has run
};

TEST_F(HostileWalk, does_not_crash_any_mode) {
    takeAllTime();
    const char* only = std::getenv("FUZZ_MODE");
    RemoteControl::keepQuiet();
    modes::goHome();
    modes::prepare();
    uint32_t seed = firstSeed();
    const auto visitAll = [&](bool inEvening) {
        for (const Mode& mode : modes::all())
            if (mode.evening == inEvening && (!only || !strcmp(only, mode.name)) && goesOn())
                visit(mode, seed);
    };
    const auto skip = [&](double hours) { EXPECT_TRUE(!goesOn() || skipHours(hours)); };
    // Some modes open only in the evening. All other modes have new attempts at the next noon.
    constexpr bool evening = true;
    for (; goesOn(); ++seed) {
        visitAll(!evening);
        skip(NoonTillEvening);
        visitAll(evening);
        skip(24 - NoonTillEvening);
    }
    const size_t ids = Messages::ids().size();
    const auto states =
        std::ranges::count_if(mischief.diary->sent, [=](uint32_t sent) { return sent >= ids; });
    std::printf("%llu spoilt messages up to FUZZ_SEED=%u; in %d states all %zu numbers\n",
                static_cast<unsigned long long>(mischief.diary->spoilt), seed, int(states), ids);
}

}  // namespace
