#include "Classes/Platform/base/NotBuilt.h"

#include <cstdio>

void notBuilt(const char* operation) { std::fprintf(stderr, "not built yet: %s\n", operation); }
