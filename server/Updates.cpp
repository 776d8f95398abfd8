#include "server/Updates.h"

#include <zip.h>

#include "engine/files/Files.h"

namespace sample {

static void add(zipFile zip, const std::string& name, const std::string& bytes) {
    zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                        Z_DEFAULT_COMPRESSION);
    zipWriteInFileInZip(zip, bytes.data(), unsigned(bytes.size()));
    zipCloseFileInZip(zip);
}

void packUpdate(const std::string& file, const std::string& now, const std::string& released) {
    zipFile zip = zipOpen64(file.c_str(), APPEND_STATUS_CREATE);
    std::string list = "<Files>";
    for (const std::string& name : engine::filesIn(now)) {
        const std::string table = engine::readFile(now + "/" + name).value_or("");
        const auto before = engine::readFile(released + "/" + name);
        // The keys of encrypted files can't be updated. So a new file couldn't be read; it needs new code anyway.
        if (name == "sb.data" || !before || table == *before) continue;
        add(zip, name, table);
        list += "<File File=\"" + name + "\"/>";
    }
    add(zip, "info.xml", list + "</Files>");
    zipClose(zip, nullptr);
}

}  // namespace sample
