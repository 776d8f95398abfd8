// Reads the player's friends on VK from the file that the platform writes.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_VK_UserInfo {
    int32_t id = 0;
    std::string firstName, lastName;
    std::string photo;      // web address
    std::string photoFile;  // its file name on the device, without a folder; empty: no picture
    bool online = false;
};

// `path`: of the file. Returns an empty list if it is missing or invalid.
std::vector<T_VK_UserInfo> readVkFriends(const std::string& path);
