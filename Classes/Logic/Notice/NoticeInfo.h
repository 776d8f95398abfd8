// A notice that runs across the screen a few times. The notices themselves aren't built yet.
#pragma once

#include <cstdint>
#include <string>

struct NoticeInfo {
    int32_t id = 0;
    std::string text;
};
