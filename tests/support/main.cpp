// The main function of each test program: its folder, its date, and a limit for tests that hang.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include <unistd.h>

#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "tests/support/Moment.h"

// Lets a fault that a sanitizer finds end the program. If it were only printed, it would be overlooked.
extern "C" const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }

namespace {

// Ends the program if a test hangs, and prints which one. TEST_LIMIT=0 switches this off for a debugger.
struct Patience : testing::EmptyTestEventListener {
    Patience() {
        if (const char* other = std::getenv("TEST_LIMIT")) seconds = unsigned(std::atoi(other));
        std::signal(SIGALRM, [](int) {
            (void)!write(STDERR_FILENO, running, std::strlen(running));
            std::abort();
        });
    }
    void OnTestStart(const testing::TestInfo& test) override {
        std::snprintf(running, sizeof running, "\n[  HANGS   ] %s.%s: no end after %u s\n",
                      test.test_suite_name(), test.name(), seconds);
        alarm(seconds);
    }
    void OnTestEnd(const testing::TestInfo&) override { alarm(0); }

    unsigned seconds = 1'800;  // far more than a test needs, also on a busy machine
    static inline char running[256];
};

// Lets each test begin at the same time of day, whatever time the tests before it have let pass.
struct SameMoment : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { engine::Time::setCalendar(testMoment()); }
};

// A temporary folder for all files that tests write. Each test program has its own, and deletes it at the
// end.
struct OwnFolder {
    OwnFolder() {
        std::string folder = std::filesystem::temp_directory_path() / "tests-XXXXXX";
        if (!mkdtemp(folder.data())) std::abort();
        path = folder;
        for (const char* name : {"TMPDIR", "TEST_TMPDIR"}) setenv(name, folder.c_str(), 1);
    }
    ~OwnFolder() {
        std::error_code busy;  // a process that is still ending may write there
        std::filesystem::remove_all(path, busy);
    }
    std::filesystem::path path;
};

}  // namespace

// Runs all tests, or those that are named as arguments, in this order and in one process. So a fault that one
// test leaves to the next can be found: test-Logic A.leaves_it B.stumbles
int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "none", 0);      // no sound, unless the caller has chosen a driver
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // so that a crash loses no output
    const OwnFolder folder;
    engine::claimMainThread();  // for tests without a surface
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Patience);
    testing::UnitTest::GetInstance()->listeners().Append(new SameMoment);
    if (argc == 1) return RUN_ALL_TESTS();
    int failed = 0;
    for (int i = 1; i < argc; ++i) {
        testing::GTEST_FLAG(filter) = argv[i];
        failed |= RUN_ALL_TESTS();
    }
    return failed;
}
