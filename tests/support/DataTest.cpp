#include "tests/support/DataTest.h"

#include <filesystem>
#include <fstream>

#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {
void put(const fs::path& path, const std::string& bytes) {
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << bytes;
}
}  // namespace

DataTest::DataTest() {
    std::string folder = (fs::temp_directory_path() / "data-test-XXXXXX").string();
    m_folder = std::string(mkdtemp(folder.data())) + "/";
    fs::create_directories(m_folder + "assets");
    fs::create_directories(m_folder + "data");
    engine::hostFolders(m_folder + "assets", m_folder + "data");
    Tinyxml_loader::Forget();
    g_Lang = 0;
}

DataTest::~DataTest() {
    fs::remove_all(m_folder);
    Tinyxml_loader::Forget();
    g_Lang = 0;
}

void DataTest::ship(const std::string& name, const std::string& bytes) {
    put(m_folder + "assets/" + name, bytes);
}
void DataTest::write(const std::string& name, const std::string& bytes) {
    put(m_folder + "data/" + name, bytes);
}
