#include "host/Options.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

namespace {

template <class Number>
bool parse(const std::string& text, Number& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

std::string readSize(const std::string& text, Options& options) {
    const size_t x = text.find('x');
    if (x != std::string::npos && parse(text.substr(0, x), options.width) &&
        parse(text.substr(x + 1), options.height) && options.width >= 64 && options.height >= 64 &&
        options.width <= 8192 && options.height <= 8192)
        return {};
    return "--size wants width and height such as 1280x720, not \"" + text + "\"";
}

std::string readTouches(const std::string& file, Options& options) {
    if (file == "-") return options.live = true, "";
    std::ifstream in(file);
    if (!in) return "--touch " + file + ": no such file";
    std::stringstream text;
    text << in.rdbuf();
    const std::string problem = options.touches.read(text.str());
    return problem.empty() ? problem : file + ": " + problem;
}

}  // namespace

const char* Options::help() {
    return R"(./run [options]
  --headless        real pixels, but no window; every frame counts as a thirtieth of a second, however long it
                    takes, while the servers' clocks are real
  --size 1280x720   of the game; a window takes it from the screen, all else is 1024x768. Whoever makes the
                    window larger sees the same game larger; F11 fills the screen
  --cutout PIXELS   as if a camera sat in the screen's left edge; below 0 in its right one
  --assets DIR      the game's files, in place of those of this build
  --data DIR        what the game may write, in place of a folder in the build
  --no-server       start no sample servers
  --beside DIR      play with the game that runs with --data DIR, in its valley and as its second player;
                    it wants a --data folder of its own
  --anew            the town, its purse and all neighbours begin anew, as they do for --until and --shot
                    without a --data folder
  --quiet           neither guides nor notices come by themselves
  --quick           nothing in the town takes longer than five seconds
  --ahead HOURS     as if it were later already: 24 is tomorrow. The town keeps it, and goes on from there
                    at the next start
  --new             play for the first time, on an empty hill; nothing is kept of it
                    without a --data folder
  --tour            the same an hour later: the town stands, and everything in it is still to be shown
  --later           months later: what strong towns have is still to be shown
  --language N      1 Chinese, 2 English, 3 French, 4 German, 15 Arabic
  --store           as the edition of a store, whose players choose their language in the settings
  --until STATE     ends well when that game state is reached (its number)
  --seconds N       ends then; badly when --until was given and not reached
  --slow MS         names each frame for which the game itself, without the driver, works longer
  --shot FILE       the last frame as PNG
  --touch FILE      taps and drags by frame numbers, one a line:
                        30 tap 512 384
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
        if (option == "--headless") {
            headless = true;
            continue;
        }
        if (option == "--quiet") {
            quiet = true;
            continue;
        }
        if (option == "--thumbs") {
            thumbs = true;
            continue;
        }
        if (option == "--store") {
            store = true;
            continue;
        }
        if (option == "--no-server") {
            server = false;
            continue;
        }
        if (option == "--anew" || option == "--quick") {
            (option == "--anew" ? anew : quick) = true;
            continue;
        }
        if (option == "--new" || option == "--tour" || option == "--later") {
            beginner = option.substr(2);
            continue;
        }
        if (option.starts_with("--") &&
            std::find(viewers.begin(), viewers.end(), option.substr(2)) != viewers.end()) {
            show = option.substr(2);
            continue;
        }

        const char* known[] = {"--size",  "--assets", "--data", "--until",    "--seconds", "--shot",
                               "--touch", "--ahead",  "--slow", "--language", "--beside",  "--cutout"};
        if (std::find(std::begin(known), std::end(known), option) == std::end(known))
            return "unknown option \"" + option + "\"; --help names them all";
        if (i + 1 == arguments.size()) return option + " wants a value";
        const std::string& value = arguments[++i];
        std::error_code error;
        if (option == "--size") {
            if (std::string problem = readSize(value, *this); !problem.empty()) return problem;
        } else if (option == "--assets") {
            if (!fs::is_directory(value, error)) return "--assets " + value + ": no such folder";
            assets = value;
        } else if (option == "--data") {
            data = value;
        } else if (option == "--beside") {
            if (!fs::is_directory(value + "/servers", error))
                return "--beside " + value + ": no game plays there";
            beside = value;
            server = false;
        } else if (option == "--until") {
            if (!parse(value, until.emplace()))
                return "--until wants the number of a game state, not \"" + value + "\"";
        } else if (option == "--seconds") {
            if (!parse(value, seconds) || !(seconds > 0))
                return "--seconds wants a number above 0, not \"" + value + "\"";
        } else if (option == "--ahead") {
            if (!parse(value, ahead) || !(ahead >= 0 && ahead < 1e5))
                return "--ahead wants a number of hours, not \"" + value + "\"";
        } else if (option == "--cutout") {
            if (!parse(value, cutout) || std::abs(cutout) > 512)
                return "--cutout wants a number of pixels, not \"" + value + "\"";
        } else if (option == "--language") {
            if (!parse(value, language) || language < 1 || language > 18)
                return "--language wants a number of font/lang.xml, not \"" + value + "\"";
        } else if (option == "--slow") {
            if (!parse(value, slow) || !(slow > 0))
                return "--slow wants a number of milliseconds, not \"" + value + "\"";
        } else if (option == "--shot") {
            const fs::path folder = fs::absolute(value).parent_path();
            if (!fs::is_directory(folder, error)) return "--shot " + value + ": no such folder";
            shot = value;
        } else if (std::string problem = readTouches(value, *this); !problem.empty()) {
            return problem;
        }
    }
    // Scripts name places.
    if (!width && (headless || live || !touches.isEmpty())) width = 1024, height = 768;
    return {};
}
