#include "Classes/Data/Tinyxml_loader.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <map>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace {

constexpr const char* dataFolder = "qz_data/";

Tinyxml_loader::Document parse(const std::string& path, std::optional<std::string> bytes,
                               bool noticeMissing) {
    if (!bytes) {
        if (noticeMissing) engine::log("missing file: %s", path.c_str());
        return nullptr;
    }
    Tinyxml_loader::EncryptXML2(path, *bytes);
    return Tinyxml_loader::LoadTiXmlCodumentOnData(*std::move(bytes));
}

int32_t int32At(std::string_view bytes, size_t at) {
    int32_t value = 0;
    if (at + sizeof value <= bytes.size()) std::memcpy(&value, bytes.data() + at, sizeof value);
    return value;
}

// An index begins with its length, which takes four bytes. These aren't counted in the length.
constexpr size_t lengthBytes = sizeof(int32_t);

// Calls `f` with the name and data of each entry in an index. An entry consists of the length of its name in
// one byte, the name, and `dataBytes` bytes of data. The loop ends at the first entry that doesn't fit into
// the index.
template <class F>
void eachEntry(std::string_view file, size_t dataBytes, F&& f) {
    if (file.size() < lengthBytes) return;
    const auto length = size_t(std::max(0, int32At(file, 0)));
    const size_t end = lengthBytes + std::min(length, file.size() - lengthBytes);
    for (size_t at = lengthBytes; at < end;) {
        const size_t nameAt = at + 1, nameLength = uint8_t(file[at]), dataAt = nameAt + nameLength;
        if (dataAt + dataBytes > end) return;
        f(file.substr(nameAt, nameLength), file.substr(dataAt, dataBytes));
        at = dataAt + dataBytes;
    }
}

// --- Encrypted files

void applyKey(std::string& bytes, char key) {
    for (char& c : bytes) c = char(c ^ key);
}

struct Keys {
    bool read = false;
    std::map<std::string, char> byPath;
} keys;

void readKeys() {
    keys.read = true;
    const std::string index = engine::readFile("qz_data/sb.data").value_or("");
    constexpr size_t keyBytes = 1;
    eachEntry(index, keyBytes, [](std::string_view name, std::string_view data) {
        const char key = data[0];
        std::string path(name);
        applyKey(path, key);  // the path is encrypted with the same key as its file
        keys.byPath[path] = key;
    });
}

// --- The packed archive

struct Entry {
    int32_t offset, size;
};

// The first file contains the index, and then the data of the first entries. The second contains only data.
struct Archive {
    bool read = false;
    std::string first, second;
    std::map<std::string, Entry, std::less<>> entries;
} archive;

void readArchive() {
    archive = {.read = true,
               .first = engine::readFile("xml/sb.data").value_or(""),
               .second = engine::readFile("xml/sb2.data").value_or(""),
               .entries = {}};
    constexpr size_t placeBytes = 2 * sizeof(int32_t) + 1;  // offset, size, and a byte that isn't used
    eachEntry(archive.first, placeBytes, [](std::string_view name, std::string_view place) {
        archive.entries[std::string(name)] = {.offset = int32At(place, 0),
                                              .size = int32At(place, sizeof(int32_t))};
    });
}

}  // namespace

Tinyxml_loader::Document Tinyxml_loader::LoadTiXmlCodument(const std::string& path, bool noticeMissing) {
    return parse(path, engine::readFile(path), noticeMissing);
}

Tinyxml_loader::Document Tinyxml_loader::LoadTiXmlCodumentOnTmp(const std::string& path, bool noticeMissing) {
    std::string copy = engine::writablePath() + "tmp/" + path.substr(path.rfind('/') + 1);
    return parse(path, engine::readFile(copy), noticeMissing);
}

void Tinyxml_loader::EncryptXML2(const std::string& path, std::string& bytes) {
    if (path.find(dataFolder) == path.npos) return;
    if (!keys.read) readKeys();
    auto key = keys.byPath.find(path);
    if (key != keys.byPath.end()) applyKey(bytes, key->second);
}

std::optional<std::string> Tinyxml_loader::LoadDataFromSBData(const std::string& entry) {
    if (!archive.read) readArchive();
    auto found = archive.entries.find(entry);
    if (found == archive.entries.end()) return std::nullopt;
    auto [offset, size] = found->second;
    constexpr int32_t secondFrom = 1'024'000;  // entries from this offset on are in the second file
    const bool inSecond = offset >= secondFrom;
    std::string_view file = inSecond ? archive.second : archive.first;
    const int64_t firstData = int64_t(lengthBytes) + int32At(archive.first, 0);  // behind the index
    const int64_t begin = inSecond ? int64_t(offset) - secondFrom : offset + firstData;
    if (offset < 0 || size < 0 || begin + size > int64_t(file.size())) return std::nullopt;
    return std::string(file.substr(size_t(begin), size_t(size)));
}

Tinyxml_loader::Document Tinyxml_loader::LoadTiXmlCodumentFromData(const std::string& entry) {
    auto bytes = LoadDataFromSBData(entry);
    return bytes ? LoadTiXmlCodumentOnData(*std::move(bytes)) : nullptr;
}

std::optional<std::string> Tinyxml_loader::ReadDescription(const std::string& path) {
    auto packed = LoadDataFromSBData(path);
    return packed ? packed : engine::readFile(path);
}

Tinyxml_loader::Document Tinyxml_loader::LoadDescription(const std::string& path) {
    auto bytes = ReadDescription(path);
    auto document = bytes ? LoadTiXmlCodumentOnData(*std::move(bytes)) : nullptr;
    if (document && !document->Error()) return document;
    engine::log("%s description: %s", document ? "damaged" : "missing", path.c_str());
    return nullptr;
}

void Tinyxml_loader::ReleaseSBData() { archive = {}; }

void Tinyxml_loader::Forget() {
    keys = {};
    archive = {};
}
