// The one Java machine of this program, with com.InvokeHelper loaded and the game known to it.
#pragma once

#include "engine/java/Jni.h"

struct Machine {
    static Machine& get();

    // The last call that arrived on the Java side.
    std::string last();
    // Calls a static method of com.InvokeHelper, as Java itself would.
    void call(const char* method, const char* signature, std::vector<jvalue> arguments = {});
    std::string ask(const char* method);
    static jvalue text(const std::string& value);
    static jvalue number(int value);

    JNIEnv* env;
    jclass helper;

private:
    Machine();
};
