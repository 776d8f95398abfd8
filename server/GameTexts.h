// What the game says in each of its languages, for servers that have to say it themselves.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace sample {

constexpr uint32_t English = 2;  // in the language list

bool isSpoken(uint32_t language);
const std::map<uint32_t, std::string>& gameTexts(uint32_t language);
// In English where the language has none.
std::string_view gameText(uint32_t language, uint32_t id);

}  // namespace sample
