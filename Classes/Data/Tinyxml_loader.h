// Turns data files into XML documents.
#pragma once

#include <memory>
#include <string_view>

#include <tinyxml2.h>

class Tinyxml_loader {
public:
    using Document = std::unique_ptr<tinyxml2::XMLDocument>;

    // Null for a file that isn't there. One that doesn't parse gives what stands before the error.
    static Document LoadTiXmlCodument(const std::string& path, bool noticeMissing = true);
    static Document LoadTiXmlCodumentOnData(std::string_view bytes);
};
