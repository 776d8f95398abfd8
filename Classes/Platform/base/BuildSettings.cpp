#include "Classes/Platform/base/BuildSettings.h"

#include "Classes/Platform/base/JsonValues.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

const Json::Value& buildSettings() {
    static Json::Value settings;
    if (!settings.isNull()) return settings;
    // If this is called before the shipped files can be read, the file is read at a later call.
    static const Json::Value none(Json::objectValue);
    auto bytes = engine::readFile("build.json");
    if (bytes && CreateJsonValue(*bytes, settings) && settings.isObject()) return settings;
    settings = Json::Value();
    engine::log("build.json is missing or damaged: no services are known");
    return none;
}

std::string buildText(const char* key) { return jsonText(buildSettings(), key); }

std::vector<std::string> buildList(const char* key) {
    std::vector<std::string> list;
    for (const Json::Value& item : buildSettings()[key])
        if (item.isString()) list.push_back(item.asString());
    return list;
}
