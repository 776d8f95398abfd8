// Finds data files and reads them: plain ones, scrambled ones, entries of the packed archive, updated
// copies.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Classes/Data/DataFile.h"

class Tinyxml_loader {
public:
    using Document = std::unique_ptr<DataFile>;

    // Null for a file that isn't there. One that doesn't parse gives a document without rows, whose Error()
    // tells.
    static Document LoadTiXmlCodument(const std::string& path, bool noticeMissing = true);
    // The updated copy: the path's bare name in "tmp/" of the writable folder.
    static Document LoadTiXmlCodumentOnTmp(const std::string& path, bool noticeMissing = true);
    static Document LoadTiXmlCodumentOnData(std::string bytes) {
        return std::make_unique<DataFile>(std::move(bytes));
    }

    // Unscrambles a data file in place, with the key that the index has for the path. Without one it is
    // plain.
    static void EncryptXML2(const std::string& path, std::string& bytes);

    // The packed archive of descriptions, held from the first look-up until it is released.
    static std::optional<std::string> LoadDataFromSBData(const std::string& entry);
    static Document LoadTiXmlCodumentFromData(const std::string& entry);
    // Descriptions ship in the archive; a plain file serves where it lacks one, as in tests.
    static std::optional<std::string> ReadDescription(const std::string& path);
    static Document LoadDescription(const std::string& path);
    static void ReleaseSBData();

    // After an update has been installed: keys and archive are read anew.
    static void Forget();
};
