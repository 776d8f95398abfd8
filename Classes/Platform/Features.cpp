#include "Classes/Platform/Features.h"

#include "Classes/Logic/Start/Start.h"
#include "Classes/UI/Common/Common.h"

void InstallFeatures() {
    InstallUserFile();
    InstallStart();
    InstallCommonScreens();
}
