// Writes a line to the standard error output, from any thread. It is cut off after 2,047 bytes.
#pragma once

namespace engine {

[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

}  // namespace engine
