#include "Classes/Data/Tinyxml_loader.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"

Tinyxml_loader::Document Tinyxml_loader::LoadTiXmlCodument(const std::string& path, bool noticeMissing) {
    auto bytes = engine::readFile(path);
    if (!bytes) {
        if (noticeMissing) engine::log("missing file: %s", path.c_str());
        return nullptr;
    }
    return LoadTiXmlCodumentOnData(*bytes);
}

Tinyxml_loader::Document Tinyxml_loader::LoadTiXmlCodumentOnData(std::string_view bytes) {
    auto document = std::make_unique<tinyxml2::XMLDocument>(true, tinyxml2::COLLAPSE_WHITESPACE);
    document->Parse(bytes.data(), bytes.size());
    return document;
}
