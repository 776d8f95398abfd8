// The Java virtual machine itself, for the few files that are called by it.
#pragma once

#include <jni.h>

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Texts cross as UTF-16: the machine's own 8-bit form knows no characters of 4 bytes. Null reads as empty.
std::string fromJava(JNIEnv* env, jstring text);
jstring toJava(JNIEnv* env, const std::string& text);
std::vector<uint8_t> fromJava(JNIEnv* env, jbyteArray bytes);
jbyteArray toJava(JNIEnv* env, const std::vector<uint8_t>& bytes);

// With a key that never leaves the device's key store. Empty when that fails.
std::string protectWithKeyStore(JNIEnv* env, const std::string& text);
std::string unprotectWithKeyStore(JNIEnv* env, const std::string& text);

}  // namespace engine
