// Long numbers are read in groups of three.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// What formatText writes between the thousands of a number among words, as in "You need %d coins". Empty:
// nothing. File names and the like have no spaces, and keep their numbers as they are.
void setThousandsSign(std::string_view sign);

std::string inThousands(std::string digits, std::string_view sign);  // "-12000" as "-12 000"

}  // namespace engine
