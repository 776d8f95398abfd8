#pragma once

#include <filesystem>

#include "engine/files/Files.h"

// Lets a benchmark read the files that the build has put beside it, as the game does.
inline void useShippedFiles() {
    const auto build = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
    engine::hostFolders((build / "assets").string(), (build / "bench-data/").string());
}
