// Writes a line to the log, from any thread: on Android to the system's, under the name "fogwick"; elsewhere to
// the standard error output, with the time. It is cut off after 2,047 bytes.
#pragma once

namespace engine {

[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

}  // namespace engine
