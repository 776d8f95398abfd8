// Files that are found, read and written, also inside zip files.
#include <zip.h>

#include <cstring>
#include <filesystem>

#include "engine/files/Files.h"
#include "engine/files/UserDefaults.h"

namespace {

struct FilesTest : testing::Test {
    std::string root = testing::TempDir() + "files/";
    std::vector<std::string> before = engine::searchPaths();

    FilesTest() {
        for (const char* folder : {"a/deep", "b"}) engine::makeFolder(root + folder);
    }
    ~FilesTest() override {
        engine::setSearchPaths(before);
        std::filesystem::remove_all(root);
    }
};

TEST_F(FilesTest, a_file_is_read_from_the_first_search_path_that_has_it) {
    engine::writeFile(root + "a/deep/x", "shipped");
    constexpr bool front = true;
    engine::setSearchPaths({root + "a/"});
    engine::addSearchPath(root + "b", front);
    EXPECT_EQ(engine::readFile("deep/x"), "shipped");
    engine::makeFolder(root + "b/deep");
    engine::writeFile(root + "b/deep/x", "");
    EXPECT_EQ(engine::readFile("deep/x"), "");  // empty, but there
    EXPECT_EQ(engine::readFile("deep"), std::nullopt);
    EXPECT_EQ(engine::fullPath("none"), "");
}

TEST_F(FilesTest, a_failed_write_leaves_the_old_file) {
    EXPECT_TRUE(engine::writeFile(root + "x", "old"));
    engine::makeFolder(root + "x.new");  // a folder with the name of the temporary file
    EXPECT_FALSE(engine::writeFile(root + "x", "new"));
    EXPECT_EQ(engine::readFile(root + "x"), "old");
    EXPECT_FALSE(engine::writeFile(root + "no/folder/x", "new"));
}

TEST_F(FilesTest, files_can_be_appended_to_renamed_and_listed) {
    for (const char* name : {"b/two", "b/one"}) EXPECT_TRUE(engine::appendFile(root + name, "a")) << name;
    EXPECT_TRUE(engine::appendFile(root + "b/one", "bc"));
    EXPECT_EQ(engine::readFile(root + "b/one"), "abc");
    engine::makeFolder(root + "b/folder");
    EXPECT_EQ(engine::filesIn(root + "b"), (std::vector<std::string>{"one", "two"}));
    EXPECT_TRUE(engine::renameFile(root + "b/one", root + "b/two"));
    EXPECT_EQ(engine::fileSize(root + "b/two"), 3);
    EXPECT_EQ(engine::fileSize(root + "b/one"), -1);
    EXPECT_EQ(engine::filesIn(root + "none"), std::vector<std::string>());
    EXPECT_FALSE(engine::appendFile(root + "none/file", "a"));
}

TEST_F(FilesTest, a_folder_in_a_zip_file_can_be_a_search_path) {
    const std::string file = root + "base.apk";
    zipFile zip = zipOpen(file.c_str(), APPEND_STATUS_CREATE);
    for (const char* entry : {"assets/build.json", "assets/a/deep", "secret"}) {
        zipOpenNewFileInZip(zip, entry, nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 6);
        zipWriteInFileInZip(zip, entry, unsigned(std::strlen(entry)));
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);

    engine::setSearchPaths({file + "/assets/"});
    EXPECT_EQ(engine::fullPath("a/deep"), file + "/assets/a/deep");
    EXPECT_EQ(engine::readFile("a/deep"), "assets/a/deep");
    EXPECT_EQ(engine::readFile("secret"), std::nullopt);
    EXPECT_EQ(engine::readZipEntry(file, "secret"), "secret");
    EXPECT_EQ(engine::readZipEntry(file, "none"), std::nullopt);
    EXPECT_EQ(engine::readZipEntry(root + "none.zip", "secret"), std::nullopt);
}

// If the writable folder has changed, the values are read from the file there.
struct UserDefaultsTest : FilesTest {
    const std::string writable = engine::writablePath();

    UserDefaultsTest() { engine::hostFolders(root, root); }
    ~UserDefaultsTest() override { engine::hostFolders(root, writable); }

    void readAgain() {
        engine::hostFolders(root, root + "b");  // another folder has no such values
        EXPECT_EQ(engine::UserDefaults::text("name"), "");
        engine::hostFolders(root, root);
    }
};

TEST_F(UserDefaultsTest, values_are_saved_by_flush) {
    EXPECT_EQ(engine::UserDefaults::number("version"), 0);
    engine::UserDefaults::set("version", 12.5);
    engine::UserDefaults::set("name", "Fogwick");
    EXPECT_TRUE(engine::UserDefaults::flush());
    readAgain();
    EXPECT_EQ(engine::UserDefaults::number("version"), 12.5);
    EXPECT_EQ(engine::UserDefaults::text("name"), "Fogwick");

    // An unreadable file counts as an empty one.
    engine::writeFile(root + "UserDefaults.json", std::string(5'000, '['));
    readAgain();
    EXPECT_EQ(engine::UserDefaults::text("name"), "");
}

}  // namespace
