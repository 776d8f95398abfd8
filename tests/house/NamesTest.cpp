// What the sample servers remember of a player bears the name of its struct. Two of one name would meet only
// while somebody plays.
#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

TEST(House, what_the_servers_remember_has_a_name_of_its_own) {
    std::map<std::string, std::string> places;
    const std::regex definition(R"((?:^|\n)struct (\w+))");
    for (const auto& entry : std::filesystem::directory_iterator("server")) {
        std::stringstream text;
        text << std::ifstream(entry.path()).rdbuf();
        const std::string code = text.str(), file = entry.path().filename();
        for (std::sregex_iterator it(code.begin(), code.end(), definition), end; it != end; ++it) {
            const std::string name = (*it)[1];
            if (code.find("get<" + name + ">()") == std::string::npos) continue;
            const auto [place, fresh] = places.emplace(name, file);
            EXPECT_TRUE(fresh) << name << " stands in " << place->second << " and in " << file;
        }
    }
    EXPECT_GT(places.size(), 50u);
}
