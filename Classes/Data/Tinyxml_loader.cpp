#include "Classes/Data/Tinyxml_loader.h"

#include <cstdint>
#include <cstring>
#include <map>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace {

const char* dataFolder = "qz_data/";
// How many bytes follow a name: in the index of keys its key; in the index of the archive its offset, its
// size and an unused byte.
constexpr size_t keyBytes = 1, placeBytes = 9;
constexpr int32_t overflowAt = 1'024'000;  // entries from this offset on are in the second file

int32_t int32At(std::string_view bytes, size_t at) {
    int32_t value = 0;
    if (at + 4 <= bytes.size()) std::memcpy(&value, bytes.data() + at, 4);
    return value;
}

// Calls `f` with the name and data of each entry in an index. An index begins with its length. An entry
// consists of the length of its name, the name, and `tail` bytes of data. The loop ends at the first entry
// that doesn't fit into the index.
template <class F>
void eachEntry(std::string_view file, size_t tail, F&& f) {
    if (file.size() < 4) return;
    size_t end = std::min<size_t>(size_t(std::max(0, int32At(file, 0))), file.size() - 4) + 4;
    for (size_t at = 4; at < end;) {
        size_t length = uint8_t(file[at]);
        if (at + 1 + length + tail > end) return;
        f(file.substr(at + 1, length), file.substr(at + 1 + length, tail));
        at += 1 + length + tail;
    }
}

struct Keys {
    bool read = false;
    std::map<std::string, char> byPath;
} keys;

struct Entry {
    int32_t offset, size;
};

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
    eachEntry(archive.first, placeBytes, [](std::string_view name, std::string_view place) {
        archive.entries[std::string(name)] = {.offset = int32At(place, 0),
                                              .size = int32At(place, sizeof(int32_t))};
    });
}

Tinyxml_loader::Document parse(const std::string& path, std::optional<std::string> bytes,
                               bool noticeMissing) {
    if (!bytes) {
        if (noticeMissing) engine::log("missing file: %s", path.c_str());
        return nullptr;
    }
    Tinyxml_loader::EncryptXML2(path, *bytes);
    return Tinyxml_loader::LoadTiXmlCodumentOnData(*std::move(bytes));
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
    if (!keys.read) {
        keys.read = true;
        std::string index = engine::readFile("qz_data/sb.data").value_or("");
        eachEntry(index, keyBytes, [](std::string_view name, std::string_view key) {
            std::string plain(name);  // the path, which is encrypted with the key of its file
            for (char& c : plain) c = char(c ^ key[0]);
            keys.byPath[plain] = key[0];
        });
    }
    auto found = keys.byPath.find(path);
    if (found == keys.byPath.end()) return;
    const char key = found->second;
    for (char& c : bytes) c = char(c ^ key);
}

std::optional<std::string> Tinyxml_loader::LoadDataFromSBData(const std::string& name) {
    if (!archive.read) readArchive();
    auto found = archive.entries.find(name);
    if (found == archive.entries.end()) return std::nullopt;
    auto [offset, size] = found->second;
    bool inSecond = offset >= overflowAt;
    std::string_view file = inSecond ? archive.second : archive.first;
    int64_t begin = inSecond ? int64_t(offset) - overflowAt : int64_t(offset) + 4 + int32At(archive.first, 0);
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
