// Separates the thousands of long numbers.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns "-12 345" for "-12345", with `sign` between the groups. `number` is a whole number.
inline std::string inThousands(std::string number, std::string_view sign) {
    const size_t first = number.find_first_of("0123456789");
    for (size_t at = number.size(); at > first + 3;) number.insert(at -= 3, sign);
    return number;
}

}  // namespace engine
