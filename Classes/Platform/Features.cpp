#include "Classes/Platform/Features.h"

#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/Update/Update.h"
#include "Classes/UI/Common/Common.h"

void InstallFeatures() {
    InstallUserFile();
    InstallStart();
    InstallUpdate();
    InstallCommonScreens();
}
