// Zip files that search paths lead into stay open as an `Archive`, so that they can be read like folders.
#include "engine/files/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unzip.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

#include "engine/base/Log.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

// Folders; all end in "/".
std::string writable = "./", shipped = "./";
std::vector<std::string> paths = {"./"};  // the search paths

std::string withSlash(std::string path) {
    if (path.empty() || path.back() != '/') path += '/';
    return path;
}

struct CloseZip {
    void operator()(void* zip) const { unzClose(zip); }
};

// A zip file that stays open, so that its list of entries is read only once.
struct Archive {
    std::string path;  // ends in "/", as if the file were a folder
    std::unique_ptr<void, CloseZip> zip;
    std::map<std::string, unz_file_pos, std::less<>> entries;
    std::mutex reading;  // `zip` reads one entry at a time

    explicit Archive(const std::string& file) : path(file + "/"), zip(unzOpen(file.c_str())) {
        for (int next = zip ? unzGoToFirstFile(zip.get()) : UNZ_ERRNO; next == UNZ_OK;
             next = unzGoToNextFile(zip.get())) {
            unz_file_info info{};
            if (unzGetCurrentFileInfo(zip.get(), &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) break;
            std::string name(info.size_filename, 0);  // the first call has returned its length
            unzGetCurrentFileInfo(zip.get(), &info, name.data(), name.size(), nullptr, 0, nullptr, 0);
            unz_file_pos place{};
            unzGetFilePos(zip.get(), &place);
            entries[name] = place;
        }
    }
};

std::vector<std::unique_ptr<Archive>> archives;  // none is closed before the program ends
// Guards the list. Not held while an entry is read, since frames would wait for that.
std::mutex archivesLock;

std::optional<std::string> readCurrentEntry(void* zip) {
    if (unzOpenCurrentFile(zip) != UNZ_OK) return std::nullopt;
    std::string bytes;
    char block[16384];
    int count = 0;
    while (bytes.size() <= MostUnpacked && (count = unzReadCurrentFile(zip, block, sizeof block)) > 0)
        bytes.append(block, size_t(count));
    // Closing an entry verifies its checksum.
    const bool isWhole = unzCloseCurrentFile(zip) == UNZ_OK && count == 0;
    return isWhole ? std::optional(std::move(bytes)) : std::nullopt;
}

// Opens the zip file that a search path leads into.
void openArchive(const std::string& searchPath) {
    std::error_code error;
    if (fs::is_directory(searchPath, error)) return;
    for (fs::path file = searchPath; file.has_relative_path(); file = file.parent_path()) {
        if (!fs::is_regular_file(file, error)) continue;
        std::lock_guard guard(archivesLock);
        const bool isOpen = std::any_of(archives.begin(), archives.end(), [&](const auto& archive) {
            return archive->path == withSlash(file);
        });
        if (!isOpen) archives.push_back(std::make_unique<Archive>(file));
        return;
    }
}

struct Entry {
    Archive* archive = nullptr;  // null for a file outside archives
    unz_file_pos place{};
};

Entry findInArchive(const std::string& path) {
    std::lock_guard guard(archivesLock);
    for (const auto& archive : archives) {
        if (!path.starts_with(archive->path)) continue;
        auto entry = archive->entries.find(std::string_view(path).substr(archive->path.size()));
        if (entry != archive->entries.end()) return {archive.get(), entry->second};
    }
    return {};
}

}  // namespace

void hostFolders(const std::string& assets, const std::string& writableFolder) {
    writable = withSlash(writableFolder);
    shipped = withSlash(assets);
    setSearchPaths({shipped});
}

const std::string& writablePath() { return writable; }
const std::vector<std::string>& searchPaths() { return paths; }
void setSearchPaths(std::vector<std::string> list) {
    paths = std::move(list);
    for (const std::string& path : paths) openArchive(path);
}
void addSearchPath(const std::string& path, bool front) {
    paths.insert(front ? paths.begin() : paths.end(), withSlash(path));
    openArchive(path);
}

std::string fullPath(const std::string& name) { return fullPath(name, paths); }

std::string fullPath(const std::string& name, const std::vector<std::string>& searchPaths) {
    auto isThere = [](const std::string& path) {
        return access(path.c_str(), F_OK) == 0 || findInArchive(path).archive;
    };
    if (name.starts_with('/')) return isThere(name) ? name : std::string();
    for (const std::string& path : searchPaths)
        if (isThere(path + name)) return path + name;
    return {};
}

bool exists(const std::string& name) { return !fullPath(name).empty(); }

// Returns null for a folder, or after an error.
static std::optional<std::string> readAll(int file) {
    struct stat info {};
    if (fstat(file, &info) != 0 || !S_ISREG(info.st_mode)) return std::nullopt;
    std::string bytes(size_t(info.st_size), 0);
    size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t n = read(file, bytes.data() + done, bytes.size() - done);
        if (n < 0) return std::nullopt;
        if (n == 0) break;  // the file has become shorter
        done += size_t(n);
    }
    bytes.resize(done);
    return bytes;
}

std::optional<std::string> readPath(const std::string& path) {
    if (Entry entry = findInArchive(path); entry.archive) {
        std::lock_guard guard(entry.archive->reading);
        unzGoToFilePos(entry.archive->zip.get(), &entry.place);
        return readCurrentEntry(entry.archive->zip.get());
    }
    const int file = path.empty() ? -1 : open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file == -1) return std::nullopt;
    auto bytes = readAll(file);
    close(file);
    return bytes;
}

std::optional<std::string> readFile(const std::string& name) { return readPath(fullPath(name)); }

std::optional<std::string> readShipped(const std::string& name) { return readPath(shipped + name); }

std::optional<std::string> readZipEntry(const std::string& zip, const std::string& name) {
    constexpr int caseSensitive = 1;
    std::unique_ptr<void, CloseZip> file(unzOpen(zip.c_str()));
    if (!file || unzLocateFile(file.get(), name.c_str(), caseSensitive) != UNZ_OK) return std::nullopt;
    return readCurrentEntry(file.get());
}

bool staysInside(const std::string& name) {
    // On some systems backslashes separate folders. A null ends the name.
    constexpr std::string_view forbidden("\\\0", 2);
    const fs::path path(name);
    return !name.empty() && path.is_relative() && name.find_first_of(forbidden) == std::string::npos &&
           std::find(path.begin(), path.end(), "..") == path.end();
}

static bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t n = write(file, bytes.data(), bytes.size());
        if (n <= 0) return false;
        bytes.remove_prefix(size_t(n));
    }
    return true;
}

bool writeFile(const std::string& path, std::string_view bytes) {
    const std::string beside = path + ".new";
    int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file == -1) return false;
    const bool isWritten = writeAll(file, bytes) && fsync(file) == 0;
    const bool isClosed = close(file) == 0;
    if (isWritten && isClosed && std::rename(beside.c_str(), path.c_str()) == 0) return true;
    unlink(beside.c_str());
    return false;
}

bool appendFile(const std::string& path, std::string_view bytes) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    if (file == -1) return false;
    const off_t oldLength = lseek(file, 0, SEEK_END);
    const bool isWritten = writeAll(file, bytes);
    if (!isWritten && ftruncate(file, oldLength) != 0) log("file ends in the middle: %s", path.c_str());
    const bool isClosed = close(file) == 0;
    return isWritten && isClosed;
}

bool makeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

bool removeFile(const std::string& path) {
    std::error_code error;
    return fs::remove(path, error);
}

bool renameFile(const std::string& path, const std::string& to) {
    return std::rename(path.c_str(), to.c_str()) == 0;
}

int64_t fileSize(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    return error ? -1 : int64_t(size);
}

std::vector<std::string> filesIn(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error))
        if (std::error_code unknown; file->is_regular_file(unknown)) names.push_back(file->path().filename());
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
