// A few small values that the game keeps between runs, such as the version of an installed package. From any
// thread.
#pragma once

#include <string>

namespace engine::UserDefaults {

std::string text(const std::string& key);  // "" when it was never set
double number(const std::string& key);     // 0
void set(const std::string& key, const std::string& value);
void set(const std::string& key, double value);
// Writes them down; until then a crash forgets them.
bool flush();

}  // namespace engine::UserDefaults
