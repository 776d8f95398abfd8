#include "Classes/Platform/device/StageHub.h"

StageHub& StageHub::get() {
    static StageHub hub;
    return hub;
}
