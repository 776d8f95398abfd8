#include "tests/support/DataTest.h"

#include <fstream>

#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {
void put(const fs::path& path, const std::string& bytes) {
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << bytes;
}
// Forgets what an earlier test has read from files, and the language that it has chosen.
void forgetFiles() {
    Tinyxml_loader::Forget();
    EffectPlayer2::GetInstance()->ForgetScripts();
    g_Lang = 0;
}
}  // namespace

DataTest::DataTest() {
    std::string pattern = fs::temp_directory_path() / "data-test-XXXXXX";
    const fs::path folder = mkdtemp(pattern.data());
    m_shipped = folder / "assets";
    m_writable = folder / "data";
    fs::create_directories(m_shipped);
    fs::create_directories(m_writable);
    engine::hostFolders(m_shipped, m_writable);
    forgetFiles();
}

DataTest::~DataTest() {
    fs::remove_all(m_shipped.parent_path());
    forgetFiles();
}

void DataTest::ship(const std::string& name, const std::string& bytes) { put(m_shipped / name, bytes); }
void DataTest::write(const std::string& name, const std::string& bytes) { put(m_writable / name, bytes); }
