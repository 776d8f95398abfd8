#include "Classes/Platform/base/NetHooks.h"

NetHooks& netHooks() {
    static NetHooks hooks;
    return hooks;
}
