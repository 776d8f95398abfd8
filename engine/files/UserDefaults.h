// Small values that the game stores between runs, such as the version of an installed package. For any
// thread.
#pragma once

#include <string>

namespace engine::UserDefaults {

std::string text(const std::string& key);  // "" when it was never set
double number(const std::string& key);     // 0 when it was never set
void set(const std::string& key, const std::string& value);
void set(const std::string& key, double value);
// Writes all values to their file; a crash before that loses the changes. Returns false if writing fails.
bool flush();

}  // namespace engine::UserDefaults
