#include "engine/java/Java.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Utf8.h"
#include "engine/java/Jni.h"

namespace engine {

namespace {

JavaVM* machine = nullptr;
JavaHost* javaHost = nullptr;

// Returns the Java environment of the calling thread, which is attached to the virtual machine if necessary.
JNIEnv* environment() {
    if (!machine) return nullptr;
    void* env = nullptr;
    if (machine->GetEnv(&env, JNI_VERSION_1_4) == JNI_OK) return static_cast<JNIEnv*>(env);
#ifdef __ANDROID__  // there, `AttachCurrentThread` takes another type
    JNIEnv* attached = nullptr;
    return machine->AttachCurrentThread(&attached, nullptr) == JNI_OK ? attached : nullptr;
#else
    return machine->AttachCurrentThread(&env, nullptr) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
#endif
}

// Frees the local references of a call. Otherwise they add up until the thread returns to Java, which a
// thread that was only attached never does.
struct LocalFrame {
    JNIEnv* env;
    ~LocalFrame() { env->PopLocalFrame(nullptr); }
};

// Returns whether Java has thrown an exception, and clears it: if it stayed pending, the next call would end
// the process.
bool threw(JNIEnv* env, const char* what) {
    if (!env->ExceptionCheck()) return false;
    env->ExceptionClear();
    log("java: %s failed", what);
    return true;
}

jvalue toJava(JNIEnv* env, const JavaValue& value) {
    static_assert(std::variant_size_v<JavaValue> == 6, "a new type needs a line here");
    jvalue result{};
    if (auto b = std::get_if<bool>(&value)) result.z = *b;
    if (auto i = std::get_if<int>(&value)) result.i = *i;
    if (auto f = std::get_if<float>(&value)) result.f = *f;
    if (auto text = std::get_if<std::string>(&value)) result.l = engine::toJava(env, *text);
    if (auto bytes = std::get_if<std::vector<uint8_t>>(&value)) result.l = engine::toJava(env, *bytes);
    return result;
}

}  // namespace

// Without a virtual machine `env` is null, and a `JavaHost` has passed a std::string or a vector of bytes in
// place of the Java object.
std::string fromJava(JNIEnv* env, jstring text) {
    if (!text) return {};
    if (!env) return *reinterpret_cast<const std::string*>(text);
    std::u16string characters(size_t(env->GetStringLength(text)), 0);
    env->GetStringRegion(text, 0, jsize(characters.size()), reinterpret_cast<jchar*>(characters.data()));
    return fromUtf16(characters);
}

jstring toJava(JNIEnv* env, const std::string& text) {
    std::u16string characters = toUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(characters.data()), jsize(characters.size()));
}

std::vector<uint8_t> fromJava(JNIEnv* env, jbyteArray bytes) {
    if (!bytes) return {};
    if (!env) return *reinterpret_cast<const std::vector<uint8_t>*>(bytes);
    std::vector<uint8_t> copy(size_t(env->GetArrayLength(bytes)));
    env->GetByteArrayRegion(bytes, 0, jsize(copy.size()), reinterpret_cast<jbyte*>(copy.data()));
    return copy;
}

jbyteArray toJava(JNIEnv* env, const std::vector<uint8_t>& bytes) {
    jbyteArray array = env->NewByteArray(jsize(bytes.size()));
    if (array)
        env->SetByteArrayRegion(array, 0, jsize(bytes.size()), reinterpret_cast<const jbyte*>(bytes.data()));
    return array;
}

void setJavaHost(JavaHost* host) { javaHost = host; }

std::optional<JavaValue> callJava(const char* cls, const char* method, const char* signature,
                                  const std::vector<JavaValue>& arguments) {
    if (javaHost) return javaHost->call(cls, method, signature, arguments);
    JNIEnv* env = environment();
    constexpr jint furtherReferences = 4;  // to the class, to the result, and some to spare
    if (!env || env->PushLocalFrame(jint(arguments.size()) + furtherReferences) != 0) return std::nullopt;
    LocalFrame frame{env};

    jclass owner = env->FindClass(cls);
    jmethodID id = owner ? env->GetStaticMethodID(owner, method, signature) : nullptr;
    if (threw(env, method) || !id) return std::nullopt;

    std::vector<jvalue> values;
    for (const JavaValue& argument : arguments) values.push_back(toJava(env, argument));
    JavaValue result;
    const std::string_view types = signature;
    const char returned = types[types.find(')') + 1];
    switch (returned) {  // V: nothing, Z: a boolean, I: an int, else a text
        case 'V': env->CallStaticVoidMethodA(owner, id, values.data()); break;
        case 'Z': result = env->CallStaticBooleanMethodA(owner, id, values.data()) == JNI_TRUE; break;
        case 'I': result = int(env->CallStaticIntMethodA(owner, id, values.data())); break;
        default: {
            auto text = static_cast<jstring>(env->CallStaticObjectMethodA(owner, id, values.data()));
            if (!env->ExceptionCheck()) result = fromJava(env, text);
        }
    }
    if (threw(env, method)) return std::nullopt;
    return result;
}

void deliver(std::function<void()> call) {
    if (isMainThread())
        call();
    else
        runOnMainThread(std::move(call));
}

std::string protectText(const std::string& text) {
    if (javaHost) return javaHost->protect(text);
    JNIEnv* env = environment();
    return env ? protectWithKeyStore(env, text) : std::string();
}

std::string unprotectText(const std::string& text) {
    if (javaHost) return javaHost->unprotect(text);
    JNIEnv* env = environment();
    return env ? unprotectWithKeyStore(env, text) : std::string();
}

}  // namespace engine

// Called by Java when it loads this library.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    engine::machine = vm;
    return JNI_VERSION_1_4;
}
