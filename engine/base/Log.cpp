#include "engine/base/Log.h"

#include <cstdarg>
#include <cstdio>
#include <ctime>

#ifdef __ANDROID__
#include <android/log.h>
#endif

namespace engine {

void log(const char* format, ...) {
    char line[2048];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
#ifdef __ANDROID__
    __android_log_write(ANDROID_LOG_WARN, "fogwick", line);  // the system adds the time
#else
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char time[32];
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S", &local);
    // One call, so that lines of different threads don't mix.
    std::fprintf(stderr, "%s %s\n", time, line);
#endif
}

}  // namespace engine
