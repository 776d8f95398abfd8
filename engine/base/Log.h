// The platform's log: one line a call, from any thread.
#pragma once

namespace engine {

[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

}  // namespace engine
