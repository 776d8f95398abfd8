#include "Classes/Platform/base/BuildSettings.h"

#include "Classes/Platform/base/Helpers.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

const Json::Value& buildSettings() {
    static const Json::Value settings = [] {
        Json::Value read;
        auto bytes = engine::readFile("build.json");
        if (bytes && CreateJsonValue(*bytes, read) && read.isObject()) return read;
        engine::log("build.json is missing or damaged: no services are known");
        return Json::Value(Json::objectValue);
    }();
    return settings;
}

std::string buildText(const char* key) { return jsonText(buildSettings(), key); }

std::vector<std::string> buildList(const char* key) {
    std::vector<std::string> list;
    for (const Json::Value& item : buildSettings()[key])
        if (item.isString()) list.push_back(item.asString());
    return list;
}
