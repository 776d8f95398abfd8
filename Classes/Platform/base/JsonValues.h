// Reads JSON documents that may be damaged.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Json {
class Value;
}

// False if the text is empty or doesn't begin with a JSON document. What follows the document is ignored.
bool CreateJsonValue(std::string_view bytes, Json::Value& value);
// Return a value of a document, or `otherwise` if the key is missing or has another type.
int64_t jsonInt(const Json::Value& object, const char* key, int64_t otherwise = 0);
std::string jsonText(const Json::Value& object, const char* key, const std::string& otherwise = {});
// As `jsonInt` and `jsonText`, for services that write numbers as texts, or texts as numbers.
int64_t jsonAnyInt(const Json::Value& object, const char* key, int64_t otherwise = 0);
double jsonAnyFloat(const Json::Value& object, const char* key, double otherwise = 0);
std::string jsonAnyText(const Json::Value& object, const char* key);
