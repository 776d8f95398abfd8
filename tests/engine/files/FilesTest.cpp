#include "engine/files/Files.h"

#include <unistd.h>

#include <filesystem>

namespace {

struct FilesTest : testing::Test {
    std::string root = testing::TempDir() + "files-" + std::to_string(getpid()) + "/";
    std::vector<std::string> before = engine::searchPaths();

    FilesTest() { engine::makeFolder(root + "a/deep"), engine::makeFolder(root + "b"); }
    ~FilesTest() override {
        engine::setSearchPaths(before);
        std::filesystem::remove_all(root);
    }
};

TEST_F(FilesTest, the_first_search_path_that_has_a_file_counts) {
    engine::writeFile(root + "a/deep/x", "shipped");
    engine::setSearchPaths({root + "a/"});
    engine::addSearchPath(root + "b", true);
    EXPECT_EQ(engine::readFile("deep/x"), "shipped");
    engine::makeFolder(root + "b/deep");
    engine::writeFile(root + "b/deep/x", "");
    EXPECT_EQ(engine::readFile("deep/x"), "");  // empty, but there
    EXPECT_EQ(engine::readFile("deep"), std::nullopt);
    EXPECT_EQ(engine::fullPath("none"), "");
}

TEST_F(FilesTest, a_failed_write_leaves_the_old_file) {
    EXPECT_TRUE(engine::writeFile(root + "x", "old"));
    engine::makeFolder(root + "x.new");  // in the way of the new file
    EXPECT_FALSE(engine::writeFile(root + "x", "new"));
    EXPECT_EQ(engine::readFile(root + "x"), "old");
    EXPECT_FALSE(engine::writeFile(root + "no/folder/x", "new"));
}

}  // namespace
