// The map of the house, kept true: which room may include which.
#include <filesystem>
#include <fstream>
#include <regex>

namespace fs = std::filesystem;

namespace {

struct Room {
    const char* folder;  // the longest match counts
    std::vector<const char*> mayInclude;
};

const std::vector<Room> rooms = {
    {"engine/", {"engine/"}},
    {"host/", {"engine/", "host/"}},
    {"host/main.cpp", {"engine/", "host/", "Classes/Platform/"}},  // joins the two
    {"Classes/Platform/base/", {"engine/base/", "engine/files/", "Classes/Platform/base/"}},
    {"Classes/Encrypt/", {"Classes/Encrypt/"}},
    {"Classes/Data/", {"engine/base/", "engine/files/", "Classes/Platform/base/", "Classes/Data/"}},
    {"Classes/Net/", {"engine/base/", "Classes/Platform/base/", "Classes/Encrypt/", "Classes/Net/"}},
    {"Classes/Net/NetCenter/", {"engine/", "Classes/"}},
    {"Classes/Battle/kernel/", {"Classes/Data/", "Classes/Battle/kernel/"}},
    {"Classes/Auth/",
     {"engine/", "Classes/Platform/base/", "Classes/Encrypt/", "Classes/Net/", "Classes/Auth/"}},
    {"Classes/Widgets/", {"engine/", "Classes/Platform/base/", "Classes/Data/", "Classes/Widgets/"}},
};

const Room* roomOf(const std::string& file) {
    const Room* best = nullptr;
    for (const Room& room : rooms)
        if (file.starts_with(room.folder) &&
            (!best || std::string_view(room.folder).size() > std::string_view(best->folder).size()))
            best = &room;
    return best;
}

}  // namespace

TEST(House, rooms_include_only_what_lies_below_them) {
    const std::regex include(R"re(^\s*#\s*include\s+"([^"]+)")re");
    int files = 0;
    for (const char* top : {"engine", "host", "Classes"}) {
        if (!fs::exists(top)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(top)) {
            std::string file = entry.path().generic_string();
            const Room* room = roomOf(file);
            if (!room || (!file.ends_with(".h") && !file.ends_with(".cpp"))) continue;
            ++files;
            std::ifstream in(entry.path());
            std::string line;
            for (int number = 1; std::getline(in, line); ++number) {
                std::smatch match;
                if (!std::regex_search(line, match, include)) continue;
                std::string target = match[1];
                bool allowed = std::any_of(room->mayInclude.begin(), room->mayInclude.end(),
                                           [&](const char* folder) { return target.starts_with(folder); });
                EXPECT_TRUE(allowed) << file << ":" << number << " reaches " << target
                                     << ": go through a hook in Classes/Platform/base";
            }
        }
    }
    EXPECT_GT(files, 0);
}
