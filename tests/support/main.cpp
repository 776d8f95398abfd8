#include "engine/base/Time.h"
#include "tests/support/Moment.h"

// Under the sanitizers a fault that is only printed would go unseen.
extern "C" const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }

// The entry of every test program.
int main(int argc, char** argv) {
    engine::Time::setCalendar(testMoment());
    testing::InitGoogleMock(&argc, argv);
    return RUN_ALL_TESTS();
}
