// The date and time at which tests and screenshots run.
#pragma once

#include <cstdint>
#include <cstdlib>

// A Wednesday at noon, so that the same shops and fights are open at every run. TEST_TIME, in seconds since
// 1970, tries another one: TEST_TIME=$(date +%s -d "sunday 23:59") ./test
inline int64_t testMoment() {
    const char* other = std::getenv("TEST_TIME");
    return other ? std::atoll(other) : 1'782'907'200;
}
