// Plays the modes of the game one after the other, and forks the game at each step. The copy plays on while
// some answers are changed, doubled or late, the connection is cut and other accounts log in. The servers go
// on answering, so that what follows an answer is tried, too.
//
// FUZZ_SEED is as in HostileServerTest.cpp; the test takes three times FUZZ_SECONDS. FUZZ_MODE limits it to
// one mode, with the same random numbers.
#include <sys/mman.h>

#include <chrono>
#include <set>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Dice.h"
#include "tests/fuzz/MadeUp.h"
#include "tools/sheet/Modes.h"

namespace {

// Totals of all copies of the game, and the last messages of the current one, for the report of a crash.
struct Diary {
    uint64_t spoilt = 0;     // changed or random messages, of all copies
    uint32_t told[64] = {};  // messages sent by `nextOfAll`, by game state
    uint32_t frames = 0, count = 0;
    char last[6][80] = {};
    // Where to note the next message, in place of the oldest one.
    char* next() { return last[count++ % std::size(last)]; }
};

struct HostileWalk : CopiedGame {
    HostileWalk() {
        diary = static_cast<Diary*>(
            mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
        server.sent = [this](const std::string& message) {
            std::vector<std::string>& met = real[idOf(message)];
            if (met.size() < 20) met.push_back(message);
        };
    }
    ~HostileWalk() override {
        server.sent = nullptr;
        munmap(diary, sizeof(Diary));
    }

    // --- In the copy

    static uint16_t idOf(const std::string& message) {
        uint16_t id = 0;
        std::memcpy(&id, message.data() + 2, sizeof id);
        return id;
    }
    const std::string& anyReal() {
        const auto& met = std::next(real.begin(), ptrdiff_t(dice(real.size())))->second;
        return met[dice(met.size())];
    }

    // Returns a message of each number in turn, so that in time each game state receives all of them.
    std::string nextOfAll() {
        static const std::vector<uint16_t> ids = Messages::ids();
        const uint16_t id = ids[diary->told[game->GetState()]++ % ids.size()];
        if (const auto met = real.find(id); met != real.end())
            return change(met->second[dice(met->second.size())]);
        ++diary->spoilt;
        snprintf(diary->next(), sizeof diary->last[0], "\n    %u: made up", id);
        return madeUp(id, dice);
    }

    std::string change(std::string message) {
        constexpr size_t head = sizeof(MsgHead);
        for (size_t fields = 1 + dice(2); fields && message.size() > head; --fields) {
            const size_t width = size_t(1) << dice(4);
            const size_t at = (head + dice(message.size() - head)) / width * width;
            if (at < head || at + width > message.size()) continue;
            uint64_t value = 0;
            std::memcpy(&value, message.data() + at, width);
            const uint64_t before = value;
            switch (dice(5)) {
                case 0: dice(2) ? ++value : --value; break;
                case 1: value = dice(2) ? 0 : ~uint64_t(0); break;
                case 2: value = uint64_t(1) << dice(width * 8); break;
                case 3: value = dice(60); break;
                default: {  // a value that another message contains
                    const std::string other = anyReal();
                    if (other.size() >= head + width)
                        std::memcpy(&value, other.data() + (head + dice(other.size() - head - width + 1)),
                                    width);
                }
            }
            std::memcpy(message.data() + at, &value, width);
            snprintf(diary->next(), sizeof diary->last[0], "\n    %u: %lld becomes %lld at %zu (%zu bytes)",
                     idOf(message), static_cast<long long>(before), static_cast<long long>(value), at, width);
        }
        ++diary->spoilt;
        return message;
    }

    std::vector<std::string> spoil(const std::string& message) {
        switch (dice(64 >> rage)) {
            case 0:
            case 1:
            case 2: return {change(message)};
            case 3: return {message, message};
            case 4: return {message, change(message)};
            case 5: late.push_back(message); return {};
            default: return {message};
        }
    }

    void mischief() {
        if (!late.empty() && !dice(20)) {
            server.send(late.back());
            late.pop_back();
        }
        for (size_t i = dice(rage + 2); i > 1; --i) server.send(change(anyReal()));
        for (size_t i = dice(rage + 1); i; --i) server.send(nextOfAll());
        if (!dice(400)) server.hangUp();
        if (!dice(800)) AuthManager::Instance()->ChangeAccountByGuest();
        if (!dice(6)) {
            const engine::Point at{float(dice(1024)), float(dice(768))};
            for (int phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
                engine::hostTouch(phase, 0, at.x, at.y);
        }
        server.step();
        if (!dice(4)) usleep(50);
    }

    // Plays on from this step of the mode, then other modes, until `life` frames have passed or the game
    // crashes.
    [[noreturn]] void playOn(const Mode* mode, size_t step, uint32_t seed) noexcept {
        constexpr uint32_t life = 400;  // frames
        constexpr int patience = 40;
        dice = Dice(seed);
        rage = dice(4);
        beginCopy(copy);
        diary->count = diary->frames = 0;
        server.replaceMessage = [this](const std::string& message) { return spoil(message); };
        servers = [this] {
            if (++diary->frames > life) _exit(0);
            mischief();
        };
        for (;; mode = &modes::all()[dice(modes::all().size())], step = 0) {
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

    void attack(const Mode& mode, size_t step, uint32_t seed) {
        prepareCopy();
        const int status = statusOfCopy(60, [&] {
            playOn(&mode, step, seed * 1'000 + uint32_t(step) * 50 + uint32_t(&mode - modes::all().data()));
        });
        std::filesystem::remove_all(copy);
        if (!status) return;
        std::string last;
        for (uint32_t i = 0; i < std::size(diary->last) && i < diary->count; ++i)
            last += diary->last[(diary->count - 1 - i) % std::size(diary->last)];
        ADD_FAILURE() << "FUZZ_SEED=" << seed << " FUZZ_MODE='" << mode.name << "' ends at step " << step
                      << " with status " << status << " in frame " << diary->frames
                      << "; the last changes, backwards:" << last;
        ++fallen;
    }

    // Moves the clock to the evening, when some modes open, or to the next noon, which brings new attempts.
    void waitUntil(bool evening) {
        if (!goesOn()) return;
        constexpr double hour = 3'600'000, noonTillEvening = 7;
        engine::Time::step((evening ? noonTillEvening : 24 - noonTillEvening) * hour);
        enterMainCity();
        EXPECT_TRUE(modes::goHome());
        modes::prepare();
    }

    static std::string shown() {
        std::string names;
        for (const BaseFrame* screen : FrameManager::Instance()->GetShownFrames())
            names += std::string(typeid(*screen).name()) + " ";
        return names;
    }
    // Plays a mode with unchanged answers, and starts a copy at each step. Some modes can be entered only a
    // few times a day, so that only the first visit has to succeed.
    void visit(const Mode& mode, uint32_t seed) {
        const bool wasThere = !visited.insert(&mode).second;
        Stage::Instance()->touchBegan(nullptr);  // shows that the player is still active
        for (size_t step = 0; step < mode.way.size() && goesOn(); ++step) {
            ::frames(10);
            attack(mode, step, seed);
            if (!::until(mode.way[step], modes::Patience)) {
                if (!wasThere)
                    ADD_FAILURE() << mode.name << ": step " << step << " can't be taken; in state "
                                  << game->GetState() << " before " << shown() << ", alert " << alert()
                                  << ", link " << g_GameSrvConnetState << ", last asked for "
                                  << server.requests.back().id;
                break;
            }
        }
        if (!goesOn()) return;
        const bool arrived = ::until([&] { return modes::hasReached(mode.state); }, modes::Patience);
        EXPECT_TRUE(arrived || wasThere) << mode.name;
        for (int second = 0; arrived && second < mode.seconds && goesOn(); ++second) {
            modes::deploy();
            ::frames(30);
            if (second % 4 == 1) attack(mode, mode.way.size() + size_t(second), seed);
        }
        EXPECT_TRUE(modes::goHome()) << mode.name;
    }

    bool goesOn() const { return std::chrono::steady_clock::now() < end && fallen < 10; }

    // Nine seconds unless FUZZ_SECONDS is set.
    const std::chrono::steady_clock::time_point end =
        std::chrono::steady_clock::now() + std::chrono::seconds(3 * setting("FUZZ_SECONDS", 3));
    const std::string copy = folder.string() + "-copy";  // the folder in which a copy writes
    Diary* diary;
    Dice dice;
    size_t rage = 0;                                    // 0 to 3: a higher value spoils more messages
    std::map<uint16_t, std::vector<std::string>> real;  // messages of the servers, by their number
    std::vector<std::string> late;
    std::set<const Mode*> visited;
    int fallen = 0;
};

TEST_F(HostileWalk, does_not_crash_any_mode) {
    takeAllTime();
    const char* only = std::getenv("FUZZ_MODE");
    RemoteControl::keepQuiet();
    modes::goHome();
    modes::prepare();
    const auto first = uint32_t(setting("FUZZ_SEED", 1));
    uint32_t seed = first;
    for (; goesOn(); ++seed)
        for (const bool evening : {false, true}) {
            if (evening || seed > first) waitUntil(evening);
            for (const Mode& mode : modes::all())
                if (mode.evening == evening && (!only || !strcmp(only, mode.name)) && goesOn())
                    visit(mode, seed);
        }
    const size_t ids = Messages::ids().size();
    std::printf("%llu spoilt messages up to FUZZ_SEED=%u; in %d states all %zu numbers\n",
                static_cast<unsigned long long>(diary->spoilt), seed,
                int(std::ranges::count_if(diary->told, [=](uint32_t told) { return told >= ids; })), ids);
}

}  // namespace
