#include "Classes/Platform/base/JsonValues.h"

#include <json/json.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

bool CreateJsonValue(std::string_view bytes, Json::Value& value) {
    if (bytes.empty()) return false;
    std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    try {
        return reader->parse(bytes.data(), bytes.data() + bytes.size(), &value, nullptr);
    } catch (const std::exception&) {  // nested too deeply
        return false;
    }
}

int64_t jsonInt(const Json::Value& object, const char* key, int64_t otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    return value.isInt64() ? value.asInt64() : otherwise;
}

std::string jsonText(const Json::Value& object, const char* key, const std::string& otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    return value.isString() ? value.asString() : otherwise;
}

int64_t jsonAnyInt(const Json::Value& object, const char* key, int64_t otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    if (value.isInt64()) return value.asInt64();
    if (value.isDouble()) return int64_t(std::clamp(value.asDouble(), -1e18, 1e18));
    return value.isString() ? std::strtoll(value.asCString(), nullptr, 10) : otherwise;
}

double jsonAnyFloat(const Json::Value& object, const char* key, double otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    if (value.isNumeric()) return value.asDouble();
    return value.isString() ? std::strtod(value.asCString(), nullptr) : otherwise;
}

std::string jsonAnyText(const Json::Value& object, const char* key) {
    if (!object.isObject()) return {};
    const Json::Value& value = object[key];
    return value.isString() || value.isNumeric() ? value.asString() : std::string();
}
