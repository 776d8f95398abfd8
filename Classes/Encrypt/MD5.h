// MD5, for instance for the signatures of requests to the account service.
#pragma once

#include <string>
#include <string_view>

class CMD5 {
public:
    // 32 lower-case hexadecimal digits.
    static std::string MDString(std::string_view bytes);
};
