// Finds and reads data files: plain ones, encrypted ones, entries of the packed archive, and updated copies.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "Classes/Data/DataFile.h"

class Tinyxml_loader {
public:
    using Document = std::unique_ptr<DataFile>;

    // Returns null if the file is missing. A damaged file gives a document without rows, whose Error() is
    // true. `noticeMissing`: a missing file is logged.
    static Document LoadTiXmlCodument(const std::string& path, bool noticeMissing = true);
    // Reads the updated copy: the file with the same name in "tmp/" of the writable folder.
    static Document LoadTiXmlCodumentOnTmp(const std::string& path, bool noticeMissing = true);
    // Reads a file whose contents are in memory already.
    static Document LoadTiXmlCodumentOnData(std::string bytes) {
        return std::make_unique<DataFile>(std::move(bytes));
    }

    // Decrypts a data file in place, with its key from the index. A file without a key isn't encrypted.
    static void EncryptXML2(const std::string& path, std::string& bytes);

    // Return an entry of the packed archive of descriptions, or nothing if the archive doesn't contain it.
    // The archive stays in memory until `ReleaseSBData` or `Forget` is called.
    static std::optional<std::string> LoadDataFromSBData(const std::string& entry);
    static Document LoadTiXmlCodumentFromData(const std::string& entry);
    static void ReleaseSBData();

    // Return a description from the archive, or from a plain file if the archive doesn't contain it, as in
    // tests. `LoadDescription` logs a missing or damaged one, and returns null.
    static std::optional<std::string> ReadDescription(const std::string& path);
    static Document LoadDescription(const std::string& path);

    // Called after an update was installed: keys and archive are read again.
    static void Forget();
};
