#include "Classes/Platform/Features.h"

#include "Classes/Logic/Start/Start.h"

void InstallFeatures() { InstallStart(); }
