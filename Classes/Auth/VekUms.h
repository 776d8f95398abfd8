// The account service's addresses. One that doesn't answer is passed over until the list begins again.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class VekUms {
public:
    // With the addresses of this edition.
    static VekUms& Instance();

    std::string GetUrl();
    void NextUrl();

    std::vector<std::string> addresses;  // secure and plain, then the same of the standby
    uint8_t index = 0;
    std::string date;
};
