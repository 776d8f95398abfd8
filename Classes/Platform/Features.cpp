#include "Classes/Platform/Features.h"

#define FEATURE(install) void install();
#include "Classes/Platform/Features.inc"
#undef FEATURE

void InstallFeatures() {
#define FEATURE(install) install();
#include "Classes/Platform/Features.inc"
#undef FEATURE
}
