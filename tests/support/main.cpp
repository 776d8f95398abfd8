#include "engine/base/Time.h"
#include "tests/support/Moment.h"

// The entry of every test program.
int main(int argc, char** argv) {
    engine::Time::setCalendar(testMoment());
    testing::InitGoogleMock(&argc, argv);
    return RUN_ALL_TESTS();
}
