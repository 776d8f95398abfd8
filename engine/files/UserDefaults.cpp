#include "engine/files/UserDefaults.h"

#include <json/json.h>

#include <mutex>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace engine::UserDefaults {

namespace {

std::mutex lock;
std::string loadedFrom;
Json::Value loaded;

std::string file() { return writablePath() + "UserDefaults.json"; }

// Reads the values at first use, and again if the writable folder has changed.
Json::Value& values() {
    if (loadedFrom == file()) return loaded;
    loadedFrom = file();
    loaded = Json::Value(Json::objectValue);
    std::istringstream bytes(readFile(loadedFrom).value_or(""));
    Json::Value read;
    try {
        if (Json::parseFromStream(Json::CharReaderBuilder(), bytes, &read, nullptr) && read.isObject())
            loaded = read;
    } catch (const Json::Exception& error) {  // nested too deeply
        log("UserDefaults.json can't be read and begins anew: %s", error.what());
    }
    return loaded;
}

}  // namespace

std::string text(const std::string& key) {
    std::lock_guard guard(lock);
    const Json::Value value = values().get(key, Json::Value());
    return value.isString() ? value.asString() : std::string();
}

double number(const std::string& key) {
    std::lock_guard guard(lock);
    const Json::Value value = values().get(key, Json::Value());
    return value.isNumeric() ? value.asDouble() : 0;
}

void set(const std::string& key, const std::string& value) {
    std::lock_guard guard(lock);
    values()[key] = value;
}

void set(const std::string& key, double value) {
    std::lock_guard guard(lock);
    values()[key] = value;
}

bool flush() {
    std::lock_guard guard(lock);
    return writeFile(file(), values().toStyledString());
}

}  // namespace engine::UserDefaults
