#include "engine/files/KnownPaths.h"

#include <unordered_map>

#include "engine/files/Files.h"

namespace engine {

namespace {

struct KnownPaths {
    std::vector<std::string> along;                      // the search paths for which `paths` is valid
    std::unordered_map<std::string, std::string> paths;  // by name; empty for missing files
};

KnownPaths& known() {
    static auto* all = new KnownPaths;
    return *all;
}

}  // namespace

std::string knownPath(const std::string& name) {
    if (name.starts_with('/')) return fullPath(name);
    if (known().along != searchPaths()) known() = {searchPaths(), {}};
    const auto [entry, isNew] = known().paths.try_emplace(name);
    if (isNew) entry->second = fullPath(name);
    return entry->second;
}

void forgetPaths() { known() = {}; }

}  // namespace engine
