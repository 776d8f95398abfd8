// Long numbers are read in groups of three.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// "-12345" as "-12 345", with this sign between.
inline std::string inThousands(std::string number, std::string_view sign) {
    const size_t first = number.find_first_of("0123456789");
    for (size_t at = number.size(); at > first + 3;) number.insert(at -= 3, sign);
    return number;
}

}  // namespace engine
