#include "Classes/Platform/StageHub.h"

StageHub& StageHub::get() {
    static StageHub hub;
    return hub;
}
