#include "engine/java/Java.h"

namespace engine {

std::optional<JavaValue> callJava(const char*, const char*, const char*, const std::vector<JavaValue>&) {
    return std::nullopt;
}

void deliver(std::function<void()> call) { call(); }
std::string protectText(const std::string&) { return {}; }
std::string unprotectText(const std::string&) { return {}; }

}  // namespace engine
