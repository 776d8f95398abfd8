#include "engine/base/Log.h"

#include <cstdarg>
#include <cstdio>
#include <ctime>

#ifdef __ANDROID__
#include <android/log.h>
#endif

namespace engine {

namespace {

enum class Kind { Fault, Note };

void write([[maybe_unused]] Kind kind, const char* format, va_list arguments) {
    char line[2048];
    std::vsnprintf(line, sizeof line, format, arguments);
#ifdef __ANDROID__
    // The system adds the time.
    __android_log_write(kind == Kind::Fault ? ANDROID_LOG_WARN : ANDROID_LOG_INFO, "fogwick", line);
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

}  // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(Kind::Fault, format, arguments);
    va_end(arguments);
}

void note(const char* format, ...) {
    if (!writesNotes) return;
    va_list arguments;
    va_start(arguments, format);
    write(Kind::Note, format, arguments);
    va_end(arguments);
}

}  // namespace engine
