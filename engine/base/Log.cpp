#include "engine/base/Log.h"

#include <cstdarg>

namespace engine {

void log(const char* format, ...) {
    char line[2048];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
    // One call, so that lines of different threads don't mix.
    std::fprintf(stderr, "%s\n", line);
}

}  // namespace engine
