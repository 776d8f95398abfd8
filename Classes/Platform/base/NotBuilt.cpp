#include "Classes/Platform/base/NotBuilt.h"

#include <cstdio>
#include <set>
#include <string>

void notBuilt(const char* operation) {
    static std::set<std::string> said;
    if (said.insert(operation).second) std::fprintf(stderr, "not built yet: %s\n", operation);
}
