#include "tests/support/Assets.h"

#include <filesystem>

#include "engine/files/Files.h"

// Programs are in build/PRESET/bin, the game's files in build/PRESET/assets.
std::string shippedAssets() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "assets/";
}

ShippedFonts::ShippedFonts() : m_pathsBefore(engine::searchPaths()) {
    engine::setSearchPaths({shippedAssets()});
}
ShippedFonts::~ShippedFonts() { engine::setSearchPaths(m_pathsBefore); }
