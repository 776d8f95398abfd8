#include "Classes/Platform/Features.h"

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/Update/Update.h"
#include "Classes/UI/Common/Common.h"

void InstallFeatures() {
    InstallUserFile();
    InstallStart();
    InstallUpdate();
    InstallLocalData();
    InstallCommonScreens();
}
