// The addresses of the account service. `NextUrl` skips one that doesn't answer; after the last one follows
// the first.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class VekUms {
public:
    // The only instance, with the addresses of this edition.
    static VekUms& Instance();

    std::string GetUrl();
    void NextUrl();

    // In the order of `accountServices` in assets/build.json.
    std::vector<std::string> addresses;
    uint8_t index = 0;  // of the address in use
    std::string date;   // only written to the settings file
};
