// Reads the player's friends on VK from the file that the platform writes.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_VK_UserInfo {
    int32_t id = 0;
    std::string firstName, lastName;
    std::string photo;      // web address
    std::string photoFile;  // file name on the device; empty: no picture
    bool online = false;
};

// Empty if the file is missing or invalid.
std::vector<T_VK_UserInfo> readVkFriends(const std::string& path);
