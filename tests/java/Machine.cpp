#include "tests/java/Machine.h"

Machine& Machine::get() {
    static Machine* machine = nullptr;
    if (!machine) {
        machine = new Machine;
        machine->call("load", "(Ljava/lang/String;)V", {text(GAME_LIBRARY)});
    }
    return *machine;
}

Machine::Machine() {
    std::string path = "-Djava.class.path=" JAVA_SIDE;
    // Without a larger stack deep native calls end the process.
    JavaVMOption options[] = {{path.data(), nullptr}, {const_cast<char*>("-Xss8m"), nullptr}};
    JavaVMInitArgs arguments{.version = JNI_VERSION_1_6,
                             .nOptions = jint(std::size(options)),
                             .options = options,
                             .ignoreUnrecognized = JNI_FALSE};
    JavaVM* vm = nullptr;
    void* made = nullptr;
    EXPECT_EQ(JNI_CreateJavaVM(&vm, &made, &arguments), JNI_OK);
    env = static_cast<JNIEnv*>(made);
    helper = env->FindClass("com/InvokeHelper");
    EXPECT_NE(helper, nullptr);
}

jvalue Machine::text(const std::string& value) {
    jvalue v;
    v.l = engine::toJava(get().env, value);
    return v;
}

jvalue Machine::number(int value) {
    jvalue v{};
    v.i = value;
    return v;
}

std::string Machine::last() {
    jfieldID field = env->GetStaticFieldID(helper, "last", "Ljava/lang/String;");
    return engine::fromJava(env, static_cast<jstring>(env->GetStaticObjectField(helper, field)));
}

void Machine::call(const char* method, const char* signature, std::vector<jvalue> arguments) {
    jmethodID id = env->GetStaticMethodID(helper, method, signature);
    ASSERT_NE(id, nullptr) << method;
    env->CallStaticVoidMethodA(helper, id, arguments.data());
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        env->ExceptionClear();
        ADD_FAILURE() << method;
    }
}

std::string Machine::ask(const char* method) {
    jmethodID id = env->GetStaticMethodID(helper, method, "()Ljava/lang/String;");
    return engine::fromJava(env, static_cast<jstring>(env->CallStaticObjectMethod(helper, id)));
}
