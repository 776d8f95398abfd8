#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include <unistd.h>

#include "engine/base/Time.h"
#include "tests/support/Moment.h"

// Under the sanitizers a fault that is only printed would go unseen.
extern "C" const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }

namespace {

// Ends a test that never comes back, and tells which one it was. TEST_LIMIT=0 lets a debugger take its time.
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

    unsigned seconds = 1'800;  // a hundred times what the longest takes
    static inline char running[256];
};

// Whatever a test writes lies in a folder that no other program of tests sees, and goes with it.
struct OwnFolder {
    OwnFolder() {
        std::string folder = std::filesystem::temp_directory_path() / "tests-XXXXXX";
        if (!mkdtemp(folder.data())) std::abort();
        path = folder;
        for (const char* name : {"TMPDIR", "TEST_TMPDIR"}) setenv(name, folder.c_str(), 1);
    }
    ~OwnFolder() {
        std::error_code busy;  // a helper that still ends may write there
        std::filesystem::remove_all(path, busy);
    }
    std::filesystem::path path;
};

}  // namespace

// The entry of every test program. With names of tests it runs these, in this order and in one process: whoever
// hunts a fault that one test leaves to the next finds it with test-Logic A.leaves_it B.stumbles.
int main(int argc, char** argv) {
    engine::Time::setCalendar(testMoment());
    setenv("SDL_AUDIODRIVER", "none", 0);      // whoever wants to be heard says so
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // a crash loses nothing that was said before it
    const OwnFolder folder;
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Patience);
    if (argc == 1) return RUN_ALL_TESTS();
    int failed = 0;
    for (int i = 1; i < argc; ++i) {
        testing::GTEST_FLAG(filter) = argv[i];
        failed |= RUN_ALL_TESTS();
    }
    return failed;
}
