// Encrypts secrets that are stored on the device, with a key of its key store that no program can read.
#include <cstdio>

#include "engine/base/Log.h"
#include "engine/java/Jni.h"

namespace engine {

namespace {

constexpr const char* Store = "AndroidKeyStore";
constexpr const char* KeyName = "account";
// A protected text is the initialisation vector and then the encrypted bytes, in hexadecimal digits.
constexpr size_t VectorSize = 12;
constexpr int TagBits = 128;
enum { Encrypt = 1, Decrypt = 2 };  // Java's numbers: modes of a cipher, and purposes of a key

// Java calls in a row that end at the first failure: all later calls return null.
class Chain {
public:
    explicit Chain(JNIEnv* env)
        : m_env(env), m_framed(env->PushLocalFrame(mostReferences) == 0), m_good(m_framed) {}
    ~Chain() {
        if (m_env->ExceptionCheck()) m_env->ExceptionClear();
        if (m_framed) m_env->PopLocalFrame(nullptr);
    }

    bool good() const { return m_good; }
    jobject text(const char* value) { return m_good ? m_env->NewStringUTF(value) : nullptr; }
    // Returns an array with a single text.
    jobject texts(const char* only) {
        jclass type = find("java/lang/String");
        return type ? m_env->NewObjectArray(1, type, text(only)) : nullptr;
    }

    template <class... Args>
    jobject make(const char* cls, const char* signature, Args... args) {
        jclass type = find(cls);
        jmethodID method = type ? m_env->GetMethodID(type, "<init>", signature) : nullptr;
        return check(method) ? checked(m_env->NewObject(type, method, args...)) : nullptr;
    }
    template <class... Args>
    jobject callStatic(const char* cls, const char* name, const char* signature, Args... args) {
        jclass type = find(cls);
        jmethodID method = type ? m_env->GetStaticMethodID(type, name, signature) : nullptr;
        return check(method) ? checked(m_env->CallStaticObjectMethod(type, method, args...)) : nullptr;
    }
    // Void methods return null, which isn't a failure.
    template <class... Args>
    jobject call(jobject object, const char* name, const char* signature, Args... args) {
        if (!check(object)) return nullptr;
        jmethodID method = m_env->GetMethodID(m_env->GetObjectClass(object), name, signature);
        if (!check(method)) return nullptr;
        if (std::string_view(signature).ends_with(")V")) {
            m_env->CallVoidMethod(object, method, args...);
            return checked(nullptr);
        }
        return checked(m_env->CallObjectMethod(object, method, args...));
    }

private:
    bool check(const void* found) { return m_good = m_good && found && !m_env->ExceptionCheck(); }
    jobject checked(jobject result) {
        m_good = !m_env->ExceptionCheck();
        return m_good ? result : nullptr;
    }
    jclass find(const char* cls) {
        jclass type = m_good ? m_env->FindClass(cls) : nullptr;
        return check(type) ? type : nullptr;
    }

    static constexpr jint mostReferences = 32;  // to Java objects, in the whole chain
    JNIEnv* m_env;
    bool m_framed;  // whether there is a frame, which frees the references at the end
    bool m_good;    // whether no call has failed
};

// Returns the key of this device, which is generated at the first use.
jobject deviceKey(Chain& java) {
    jobject store = java.callStatic("java/security/KeyStore", "getInstance",
                                    "(Ljava/lang/String;)Ljava/security/KeyStore;", java.text(Store));
    java.call(store, "load", "(Ljava/security/KeyStore$LoadStoreParameter;)V", nullptr);
    jobject key =
        java.call(store, "getKey", "(Ljava/lang/String;[C)Ljava/security/Key;", java.text(KeyName), nullptr);
    if (key || !java.good()) return key;

    jobject generator = java.callStatic("javax/crypto/KeyGenerator", "getInstance",
                                        "(Ljava/lang/String;Ljava/lang/String;)Ljavax/crypto/KeyGenerator;",
                                        java.text("AES"), java.text(Store));
    const char* returnsBuilder =
        "([Ljava/lang/String;)Landroid/security/keystore/KeyGenParameterSpec$Builder;";
    jobject builder = java.make("android/security/keystore/KeyGenParameterSpec$Builder",
                                "(Ljava/lang/String;I)V", java.text(KeyName), jint(Encrypt | Decrypt));
    java.call(builder, "setBlockModes", returnsBuilder, java.texts("GCM"));
    java.call(builder, "setEncryptionPaddings", returnsBuilder, java.texts("NoPadding"));
    jobject rules = java.call(builder, "build", "()Landroid/security/keystore/KeyGenParameterSpec;");
    java.call(generator, "init", "(Ljava/security/spec/AlgorithmParameterSpec;)V", rules);
    return java.call(generator, "generateKey", "()Ljavax/crypto/SecretKey;");
}

jobject cipher(Chain& java) {
    return java.callStatic("javax/crypto/Cipher", "getInstance", "(Ljava/lang/String;)Ljavax/crypto/Cipher;",
                           java.text("AES/GCM/NoPadding"));
}

std::string toHex(const std::vector<uint8_t>& bytes) {
    std::string text;
    for (uint8_t byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

std::vector<uint8_t> fromHex(const std::string& text) {
    std::vector<uint8_t> bytes;
    unsigned byte = 0;
    for (size_t at = 0; at + 1 < text.size() && std::sscanf(&text[at], "%2x", &byte) == 1; at += 2)
        bytes.push_back(uint8_t(byte));
    return bytes;
}

}  // namespace

std::string protectWithKeyStore(JNIEnv* env, const std::string& text) {
    Chain java(env);
    jobject key = deviceKey(java), encrypt = cipher(java);
    java.call(encrypt, "init", "(ILjava/security/Key;)V", jint(Encrypt), key);
    auto vector = static_cast<jbyteArray>(java.call(encrypt, "getIV", "()[B"));
    jobject plain = toJava(env, std::vector<uint8_t>(text.begin(), text.end()));
    auto secret = static_cast<jbyteArray>(java.call(encrypt, "doFinal", "([B)[B", plain));
    if (java.good()) return toHex(fromJava(env, vector)) + toHex(fromJava(env, secret));
    log("java: the device's key store doesn't work");
    return {};
}

std::string unprotectWithKeyStore(JNIEnv* env, const std::string& text) {
    std::vector<uint8_t> bytes = fromHex(text);
    if (bytes.size() < VectorSize) return {};
    Chain java(env);
    jobject vector = toJava(env, std::vector<uint8_t>(bytes.begin(), bytes.begin() + VectorSize));
    jobject secret = toJava(env, std::vector<uint8_t>(bytes.begin() + VectorSize, bytes.end()));
    jobject key = deviceKey(java), decrypt = cipher(java);
    jobject rules = java.make("javax/crypto/spec/GCMParameterSpec", "(I[B)V", jint(TagBits), vector);
    java.call(decrypt, "init", "(ILjava/security/Key;Ljava/security/spec/AlgorithmParameterSpec;)V",
              jint(Decrypt), key, rules);
    auto plain = static_cast<jbyteArray>(java.call(decrypt, "doFinal", "([B)[B", secret));
    if (!java.good()) return {};
    std::vector<uint8_t> result = fromJava(env, plain);
    return {result.begin(), result.end()};
}

}  // namespace engine
