// The date and time at which tests and screenshots run.
#pragma once

#include <cstdint>
#include <cstdlib>

// Returns the seconds since 1970: a Wednesday at noon, so that the same shops and fights are open at every
// run. The variable TEST_TIME tries another moment: TEST_TIME=$(date +%s -d "sunday 23:59") ./test
inline int64_t testMoment() {
    constexpr int64_t wednesday = 1'782'907'200;  // 1 July 2026, 12:00 UTC
    const char* other = std::getenv("TEST_TIME");
    return other ? std::atoll(other) : wednesday;
}
