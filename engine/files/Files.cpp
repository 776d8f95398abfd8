#include "engine/files/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace engine {

namespace {

std::string writable = "./";
std::vector<std::string> paths = {"./"};

std::string folder(std::string path) {
    if (path.empty() || path.back() != '/') path += '/';
    return path;
}

}  // namespace

void hostFolders(const std::string& assets, const std::string& writableFolder) {
    writable = folder(writableFolder);
    paths = {folder(assets)};
}

const std::string& writablePath() { return writable; }
const std::vector<std::string>& searchPaths() { return paths; }
void setSearchPaths(std::vector<std::string> list) { paths = std::move(list); }
void addSearchPath(const std::string& path, bool front) {
    paths.insert(front ? paths.begin() : paths.end(), folder(path));
}

std::string fullPath(const std::string& name) {
    std::error_code error;
    if (name.starts_with('/')) return fs::exists(name, error) ? name : std::string();
    for (const std::string& path : paths)
        if (fs::exists(path + name, error)) return path + name;
    return {};
}

bool exists(const std::string& name) { return !fullPath(name).empty(); }

std::optional<std::string> readFile(const std::string& name) {
    std::string path = fullPath(name);
    std::error_code error;
    if (path.empty() || !fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream in(path, std::ios::binary);
    if (!in) return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(in), {});
}

bool writeFile(const std::string& path, std::string_view bytes) {
    const std::string beside = path + ".new";
    int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file == -1) return false;
    bool written = true;
    for (size_t done = 0; written && done < bytes.size();) {
        ssize_t n = write(file, bytes.data() + done, bytes.size() - done);
        written = n > 0;
        done += written ? size_t(n) : 0;
    }
    written = written && fsync(file) == 0;
    written = close(file) == 0 && written;
    if (written && std::rename(beside.c_str(), path.c_str()) == 0) return true;
    unlink(beside.c_str());
    return false;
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

}  // namespace engine
