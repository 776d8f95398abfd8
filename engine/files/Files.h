// Files by name: shipped ones, found along the search paths, and those that the game writes.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The host's folders: what ships with the game, and what it may write. Both before everything else. The
// first, like every search path, may also be a folder inside a zip file: "/data/app/base.apk/assets".
void hostFolders(const std::string& assets, const std::string& writable);

const std::string& writablePath();  // ends in "/"
const std::vector<std::string>& searchPaths();
void setSearchPaths(std::vector<std::string> paths);
void addSearchPath(const std::string& path, bool front);

// The first hit along the search paths; absolute names as they are; empty when it is missing.
std::string fullPath(const std::string& name);
bool exists(const std::string& name);
std::optional<std::string> readFile(const std::string& name);
std::optional<std::string> readZipEntry(const std::string& zip, const std::string& name);
// Whether a file that is asked for and missing is worth a log line.
void setMissingNotice(bool on);

// Whole or not at all: written beside the old file, then put in its place.
bool writeFile(const std::string& path, std::string_view bytes);
bool makeFolder(const std::string& path);  // with its parents
bool removeFile(const std::string& path);

}  // namespace engine
