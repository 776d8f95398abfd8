#include "Classes/Logic/Friends/VkFriends.h"

#include <json/json.h>

#include "Classes/Platform/base/JsonValues.h"
#include "engine/files/Files.h"

namespace {

// Returns the file name at the end of a web address; "" if there is none.
std::string fileNameOf(const std::string& address) {
    const std::string path = address.substr(0, address.find_first_of("?#"));
    const std::string name = path.substr(path.rfind('/') + 1);
    return name.find('.') == name.npos || name == "." || name == ".." ? "" : name;
}

std::string textOf(const Json::Value& value) { return value.isString() ? value.asString() : ""; }

}  // namespace

std::vector<T_VK_UserInfo> readVkFriends(const std::string& path) {
    std::vector<T_VK_UserInfo> friends;
    const auto bytes = path.empty() ? std::nullopt : engine::readFile(path);
    Json::Value root;
    const bool isValid = bytes && CreateJsonValue(*bytes, root) && root.isObject() &&
                         root["response"].isObject() && root["response"]["items"].isArray();
    if (!isValid) return friends;
    for (const Json::Value& item : root["response"]["items"]) {
        if (!item.isObject() || !item["id"].isInt()) continue;
        const std::string photo = textOf(item["photo_100"]);
        friends.push_back({.id = item["id"].asInt(),
                           .firstName = textOf(item["first_name"]),
                           .lastName = textOf(item["last_name"]),
                           .photo = photo,
                           .photoFile = fileNameOf(photo),
                           .online = item["online"].isInt() && item["online"].asInt() == 1});
    }
    return friends;
}
