// Files by name: shipped ones, found along the search paths, and those that the game writes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// As much as a packed file may become: whoever packed it may wish the game no good.
constexpr size_t MostUnpacked = 128 << 20;

// The host's folders: what ships with the game, and what it may write. Both before everything else. The
// first, like every search path, may also be a folder inside a zip file: "/data/app/base.apk/assets".
void hostFolders(const std::string& assets, const std::string& writable);

const std::string& writablePath();  // ends in "/"
const std::vector<std::string>& searchPaths();
void setSearchPaths(std::vector<std::string> paths);
void addSearchPath(const std::string& path, bool front);

// The first hit along the search paths; absolute names as they are; empty when it is missing.
std::string fullPath(const std::string& name);
// The same on any thread, which brings the search paths along.
std::string fullPath(const std::string& name, const std::vector<std::string>& searchPaths);
bool exists(const std::string& name);
std::optional<std::string> readFile(const std::string& name);
// What fullPath has found; on any thread.
std::optional<std::string> readPath(const std::string& path);
// Only what came with the game itself: an update or a package can't stand in for it.
std::optional<std::string> readShipped(const std::string& name);
std::optional<std::string> readZipEntry(const std::string& zip, const std::string& name);
// Names in an archive come from outside: unpacked, this one doesn't leave its folder.
bool staysInside(const std::string& name);

// Whole or not at all: written beside the old file, then put in its place.
bool writeFile(const std::string& path, std::string_view bytes);
// Makes the file when there is none. After a failure it is as long as before.
bool appendFile(const std::string& path, std::string_view bytes);
bool makeFolder(const std::string& path);  // with its parents
bool removeFile(const std::string& path);
bool renameFile(const std::string& path, const std::string& to);  // replaces what is there
int64_t fileSize(const std::string& path);                        // -1 when it is missing
std::vector<std::string> filesIn(const std::string& folder);      // their names, in order

}  // namespace engine
