// The only Java machine of this program. It has loaded com.InvokeHelper and the game's library.
#pragma once

#include "engine/java/Jni.h"

struct Machine {
    static Machine& get();

    // The last call that arrived on the Java side.
    std::string last();
    // Calls a static method of com.InvokeHelper that returns nothing, as Java itself would.
    void call(const char* method, const char* signature, std::vector<jvalue> arguments = {});
    // Calls a static method without parameters that returns a text.
    std::string ask(const char* method);
    // Arguments for `call`.
    static jvalue text(const std::string& value);
    static jvalue number(int value);

    JNIEnv* env;    // environment of the main thread
    jclass helper;  // com.InvokeHelper

private:
    Machine();
};
