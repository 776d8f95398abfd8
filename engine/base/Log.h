// Writes lines to the log, from any thread: on Android to the system's, under the name "fogwick"; elsewhere to
// the standard error output, with the time. A line is cut off after 2,047 bytes.
#pragma once

namespace engine {

// For what is wrong.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

// For what also happens in ordinary play, and later explains why a player couldn't go on, such as a lost
// connection. Players send such lines to strangers: they contain no keys and no private texts.
[[gnu::format(printf, 1, 2)]] void note(const char* format, ...);
inline bool writesNotes = true;  // false: `note` does nothing

}  // namespace engine
