// Reads assets/build.json, where the publisher of an edition writes what isn't in the code, such as service
// addresses and keys.
#pragma once

#include <json/value.h>

#include <string>
#include <vector>

// An empty object when the file is missing; each setting then has its default.
const Json::Value& buildSettings();
std::string buildText(const char* key);
std::vector<std::string> buildList(const char* key);
