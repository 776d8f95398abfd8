// Calls into the Java side by name, and back.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine {

using JavaValue = std::variant<std::monostate, bool, int, float, std::string, std::vector<uint8_t>>;

// Looks the static method up on every call. Nothing when the method or the whole Java side is missing, or
// when it throws; a void method answers std::monostate.
std::optional<JavaValue> callJava(const char* cls, const char* method, const char* signature,
                                  const std::vector<JavaValue>& arguments);

// Plays the Java side where there is none: on a desktop and in tests.
class JavaHost {
public:
    virtual ~JavaHost() = default;
    virtual std::optional<JavaValue> call(const char* cls, const char* method, const char* signature,
                                          const std::vector<JavaValue>& arguments) = 0;
    // With the device's own key; empty when that fails.
    virtual std::string protect(const std::string&) { return {}; }
    virtual std::string unprotect(const std::string&) { return {}; }
};
void setJavaHost(JavaHost* host);

// For calls that come in from Java: at once on the main thread, else at the start of the next frame.
void deliver(std::function<void()> call);

// Text that only this device can read again, with a key that the platform keeps. Empty when that fails.
std::string protectText(const std::string& text);
std::string unprotectText(const std::string& text);

}  // namespace engine
