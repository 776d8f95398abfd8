// Calls Java methods by name, and runs calls that arrive from Java.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine {

using JavaValue = std::variant<std::monostate, bool, int, float, std::string, std::vector<uint8_t>>;

// Calls a static method that returns nothing, a boolean, an int or a String. `cls` is written with slashes,
// "java/lang/System", and `signature` as in JNI, "(Ljava/lang/String;)Z". Returns std::nullopt if the method
// or the whole Java side is missing, or if the method throws; std::monostate for a void method.
std::optional<JavaValue> callJava(const char* cls, const char* method, const char* signature,
                                  const std::vector<JavaValue>& arguments);

// Replaces the Java side where there is none: on a desktop and in tests.
class JavaHost {
public:
    virtual ~JavaHost() = default;
    virtual std::optional<JavaValue> call(const char* cls, const char* method, const char* signature,
                                          const std::vector<JavaValue>& arguments) = 0;
    // Do what `protectText` and `unprotectText` promise.
    virtual std::string protect(const std::string&) { return {}; }
    virtual std::string unprotect(const std::string&) { return {}; }
};
void setJavaHost(JavaHost* host);

// Runs a call that has arrived from Java: at once on the main thread, else at the start of the next frame.
void deliver(std::function<void()> call);

// Encrypts a text with a key that the platform stores, so that only this device can read it again. Empty if
// that fails.
std::string protectText(const std::string& text);
std::string unprotectText(const std::string& text);

}  // namespace engine
