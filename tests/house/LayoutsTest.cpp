// Layouts read like wireframes, for eyes and for diffs.
#include <filesystem>
#include <fstream>
#include <regex>

TEST(House, each_element_of_a_layout_has_a_line_of_its_own) {
    const std::regex two(R"(>\s*<)");
    int lines = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/ui")) {
        if (entry.path().extension() != ".xml") continue;
        std::ifstream in(entry.path());
        std::string line;
        for (int number = 1; std::getline(in, line); ++number, ++lines)
            EXPECT_FALSE(std::regex_search(line, two))
                << entry.path().string() << ":" << number << " has several: tools/layouts parts them";
    }
    EXPECT_GT(lines, 0);
}
