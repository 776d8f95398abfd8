// Friends on VK, as the platform lists them in a file.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_VK_UserInfo {
    int32_t id = 0;
    std::string firstName, lastName;
    std::string photo;      // its address
    std::string photoFile;  // its name on the device; "": there is none
    bool online = false;
};

// Empty for a file that isn't there or can't be read.
std::vector<T_VK_UserInfo> readVkFriends(const std::string& path);
