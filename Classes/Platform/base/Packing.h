// Packs large files for sending, and unpacks received ones: in pieces, each with its length before it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Packing {

std::string pack(std::string_view bytes);
// Null if the data is damaged, cut off or too large.
std::optional<std::string> unpack(std::string_view packed);

}  // namespace Packing
