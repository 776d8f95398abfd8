// Converts values from and to those of Java, for the few files that use JNI.
#pragma once

#include <jni.h>

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Texts are passed as UTF-16, since Java's own 8-bit form has no characters of 4 bytes. Null becomes an empty
// text.
std::string fromJava(JNIEnv* env, jstring text);
jstring toJava(JNIEnv* env, const std::string& text);
std::vector<uint8_t> fromJava(JNIEnv* env, jbyteArray bytes);
jbyteArray toJava(JNIEnv* env, const std::vector<uint8_t>& bytes);

// Encrypt and decrypt with a key that never leaves the device's key store. Empty if that fails.
std::string protectWithKeyStore(JNIEnv* env, const std::string& text);
std::string unprotectWithKeyStore(JNIEnv* env, const std::string& text);

}  // namespace engine
