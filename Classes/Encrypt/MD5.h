// MD5, which signs requests to the account service and names cloud backups.
#pragma once

#include <string>
#include <string_view>

class CMD5 {
public:
    // 32 lower-case hexadecimal digits.
    static std::string MDString(std::string_view bytes);
};
