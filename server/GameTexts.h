// The game's texts in all languages.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace sample {

// Languages have the numbers of Classes/Platform/base/Languages.h.
constexpr uint32_t English = 2;

bool isSpoken(uint32_t language);  // whether the game has texts in it
// All texts of a language by id; none if the language is unknown.
const std::map<uint32_t, std::string>& gameTexts(uint32_t language);
// Returns the English text if the language doesn't have this one.
std::string_view gameText(uint32_t language, uint32_t id);

}  // namespace sample
