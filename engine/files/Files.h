// Files by name: shipped ones, found along the search paths, and those that the game writes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The largest size in bytes of a file that is unpacked into memory, so that a malicious archive can't fill
// it.
constexpr size_t MostUnpacked = 128 << 20;

// Sets the folder of the files that ship with the game, and that of the files it writes. Call this first,
// since it replaces all search paths. `assets`, like every search path, may also be a folder inside a zip
// file: "/data/app/base.apk/assets".
void hostFolders(const std::string& assets, const std::string& writable);

const std::string& writablePath();  // ends in "/"
const std::vector<std::string>& searchPaths();
void setSearchPaths(std::vector<std::string> paths);  // each has to end in "/"
// If `front` is set, the files of this path are found before those of the other paths.
void addSearchPath(const std::string& path, bool front);

// Returns the first file of this name along the search paths. An absolute name stays as it is. Empty if there
// is no such file.
std::string fullPath(const std::string& name);
// Can be called on any thread, with that thread's own copy of the search paths.
std::string fullPath(const std::string& name, const std::vector<std::string>& searchPaths);
bool exists(const std::string& name);
std::optional<std::string> readFile(const std::string& name);
// Reads a file by the path that `fullPath` has returned; on any thread.
std::optional<std::string> readPath(const std::string& path);
// Reads only files that ship with the game: updates and packages can't replace them.
std::optional<std::string> readShipped(const std::string& name);
// Reads the file `name` that is inside the zip file with the path `zip`.
std::optional<std::string> readZipEntry(const std::string& zip, const std::string& name);
// Whether a file from an archive, unpacked under this name, stays inside the target folder.
bool staysInside(const std::string& name);

// Writes the whole file, or leaves the old one unchanged if that fails.
bool writeFile(const std::string& path, std::string_view bytes);
// Creates the file if there is none. If writing fails, cuts the file back to its old length.
bool appendFile(const std::string& path, std::string_view bytes);
bool makeFolder(const std::string& path);  // with its parents
bool removeFile(const std::string& path);
bool renameFile(const std::string& path, const std::string& to);  // replaces a file of that name
int64_t fileSize(const std::string& path);                        // -1 when it is missing
std::vector<std::string> filesIn(const std::string& folder);      // their names, sorted; without folders

}  // namespace engine
