// Reads assets/build.json, where the publisher of an edition writes what isn't in the code, such as service
// addresses and keys.
#pragma once

#include <json/value.h>

#include <string>
#include <vector>

// The whole file; an empty object if it is missing or damaged.
const Json::Value& buildSettings();
// Return one setting: a text, or a list of texts. Empty if the file doesn't have it.
std::string buildText(const char* key);
std::vector<std::string> buildList(const char* key);
