// MD5, as the maker's services sign with it.
#pragma once

#include <string>
#include <string_view>

class CMD5 {
public:
    // 32 lower-case hexadecimal digits.
    static std::string MDString(std::string_view bytes);
};
