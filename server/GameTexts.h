// The game's texts in all languages.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace sample {

constexpr uint32_t English = 2;  // in the language list

bool isSpoken(uint32_t language);
const std::map<uint32_t, std::string>& gameTexts(uint32_t language);
// Returns the English text if the language doesn't have this one.
std::string_view gameText(uint32_t language, uint32_t id);

}  // namespace sample
