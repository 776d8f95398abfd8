// To add an option, add a row to one of the tables, and describe it in `help`.
#include "host/Options.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

namespace {

// What is wrong with an option's value, as the end of a sentence that begins with the option; empty if it is
// right.
using Problem = std::string;

template <class Number>
bool parse(const std::string& text, Number& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

Problem wants(const char* what, const std::string& value, bool right) {
    return right ? "" : std::string("wants ") + what + ", not \"" + value + "\"";
}

bool isFolder(const fs::path& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

Problem readSize(const std::string& text, Options& options) {
    constexpr int least = 64, most = 8192;
    const size_t x = text.find('x');
    const auto isLength = [](const std::string& part, int& length) {
        return parse(part, length) && length >= least && length <= most;
    };
    return wants("width and height such as 1280x720", text,
                 x != std::string::npos && isLength(text.substr(0, x), options.width) &&
                     isLength(text.substr(x + 1), options.height));
}

Problem readTouches(const std::string& file, Options& options) {
    if (file == "-") {
        options.live = true;
        return {};
    }
    std::ifstream in(file);
    if (!in) return file + ": no such file";
    std::stringstream text;
    text << in.rdbuf();
    const std::string problem = options.touches.read(text.str());
    return problem.empty() ? problem : file + ": " + problem;
}

struct Switch {
    const char* name;
    bool Options::*what;
    bool turnsTo = true;
};
constexpr Switch switches[] = {{"--headless", &Options::headless}, {"--no-server", &Options::server, false},
                               {"--anew", &Options::anew},         {"--quiet", &Options::quiet},
                               {"--quick", &Options::quick},       {"--store", &Options::store},
                               {"--thumbs", &Options::thumbs}};

constexpr const char* beginners[] = {"--new", "--tour", "--later"};

struct Valued {
    const char* name;
    Problem (*read)(const std::string& value, Options& options);
};
constexpr Valued valued[] = {
    {"--size", readSize},
    {"--cutout",
     [](const std::string& value, Options& o) {
         return wants("a number of pixels", value, parse(value, o.cutout) && std::abs(o.cutout) <= 512);
     }},
    {"--assets",
     [](const std::string& value, Options& o) {
         o.assets = value;
         return isFolder(value) ? "" : value + ": no such folder";
     }},
    {"--released",
     [](const std::string& value, Options& o) {
         o.released = value;
         return isFolder(value) ? "" : value + ": no such folder";
     }},
    {"--data",
     [](const std::string& value, Options& o) {
         o.data = value;
         return Problem();
     }},
    {"--beside",
     [](const std::string& value, Options& o) {
         o.beside = value;
         o.server = false;
         return isFolder(value + "/servers") ? "" : value + ": no game plays there";
     }},
    {"--ahead",
     [](const std::string& value, Options& o) {
         return wants("a number of hours", value, parse(value, o.ahead) && o.ahead >= 0 && o.ahead < 1e5);
     }},
    {"--language",
     [](const std::string& value, Options& o) {
         return wants("a number of font/lang.xml", value,
                      parse(value, o.language) && o.language >= 1 && o.language <= 18);
     }},
    {"--until",
     [](const std::string& value, Options& o) {
         return wants("the number of a game state", value, parse(value, o.until.emplace()));
     }},
    {"--seconds",
     [](const std::string& value, Options& o) {
         return wants("a number above 0", value, parse(value, o.seconds) && o.seconds > 0);
     }},
    {"--slow",
     [](const std::string& value, Options& o) {
         return wants("a number of milliseconds", value, parse(value, o.slow) && o.slow > 0);
     }},
    {"--shot",
     [](const std::string& value, Options& o) {
         o.shot = value;
         return isFolder(fs::absolute(value).parent_path()) ? "" : value + ": no such folder";
     }},
    {"--touch", readTouches}};

}  // namespace

const char* Options::help() {
    return R"(./run [options]
  --headless        real pixels, but no window; every frame counts as a thirtieth of a second, however long it
                    takes, while the servers' clocks are real
  --size 1280x720   of the game; a window takes it from the screen, all else is 1024x768. Whoever makes the
                    window larger sees the same game larger; F11 fills the screen
  --cutout PIXELS   as if a camera sat in the screen's left edge; below 0 in its right one
  --assets DIR      the game's files, in place of those of this build
  --released DIR    the same, while the servers have this build's and offer their tables as an update:
                    see tools/update
  --data DIR        what the game may write, in place of a folder in the build
  --no-server       start no sample servers
  --beside DIR      play with the game that runs with --data DIR, in its valley and as its second player;
                    it wants a --data folder of its own
  --anew            delete the saved town and its neighbours, and start again; to keep it, use --new.
                    --until and --shot start again, too, but delete nothing, without a --data folder
  --quiet           neither guides nor notices come by themselves
  --quick           nothing in the town takes longer than five seconds
  --ahead HOURS     as if it were later already: 24 is tomorrow. The town keeps it, and goes on from there
                    at the next start
  --new             play the first hour on an empty hill, in a separate town; the saved one stays as it is.
                    Nothing is kept of the new one without a --data folder
  --tour            the same an hour later: the town stands, and everything in it is still to be shown
  --later           months later: what strong towns have is still to be shown
  --language N      1 Chinese, 2 English, 3 French, 4 German, 15 Arabic
  --store           as the edition of a store, whose players choose their language in the settings
  --until STATE     ends well when that game state is reached (its number)
  --seconds N       ends then; badly when --until was given and not reached
  --slow MS         names each frame for which the game itself, without the driver, works longer
  --shot FILE       the last frame as PNG
  --touch FILE      taps and drags by frame numbers, one a line:
                        30 tap 512 384    (pixels from the upper left)
                        40 tap BagFrame.CloseImg    (BagFrame.ItemListBox.0 is the first of a list)
                        45 tap Hand    (where a guide points)
                        50 open HeroFrame           (- closes every window)
                        60 drag 100 600 900 600 20
                        90 text Hello
                        95 key back
                        97 away 60    (seconds in another application)
                        99 shot picture.png
                    what is named or opened waits for the town, and all that follows waits along (a shot
                    before that shows the way there);
                    the game goes on after the last line, until --seconds or --until end it;
                    with - for FILE they come from standard input, each line's frames count from the one
                    before, and the game stands still while there is none
  --thumbs          every touch lands up to 2 mm beside its target and rolls by 1 mm, as on a phone of six
                    inches; in the same way each time
  --gallery         everything that the engine draws
  --nodes           everything that stands on maps; arrow keys turn the pages and change what it does,
                    and 1/11 typed shows the Great Lamp of level 11 alone
  --grounds         what the game states are played on; 24 typed shows that of state 24, and 24/11 the same
                    state on map 11
)";
}

std::string Options::read(const std::vector<std::string>& arguments,
                          const std::vector<std::string>& viewers) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        if (const auto* found = std::ranges::find(switches, option, &Switch::name);
            found != std::end(switches)) {
            this->*found->what = found->turnsTo;
        } else if (std::ranges::find(beginners, option) != std::end(beginners)) {
            beginner = option.substr(2);
        } else if (std::ranges::any_of(viewers, [&](auto& viewer) { return option == "--" + viewer; })) {
            show = option.substr(2);
        } else {
            const auto* known = std::ranges::find(valued, option, &Valued::name);
            if (known == std::end(valued)) return "unknown option \"" + option + "\"; --help names them all";
            if (++i == arguments.size()) return option + " wants a value";
            const Problem problem = known->read(arguments[i], *this);
            if (!problem.empty()) return option + " " + problem;
        }
    }
    // Touch scripts contain positions, so the size has to be fixed.
    if (!width && (headless || live || !touches.isEmpty())) width = 1024, height = 768;
    return {};
}
