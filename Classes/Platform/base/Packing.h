// Large files on their way to a server or back: packed piece by piece, each with its length before it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Packing {

std::string pack(std::string_view bytes);
// Nothing of what is damaged or cut off.
std::optional<std::string> unpack(std::string_view packed);

}  // namespace Packing
