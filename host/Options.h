// The options of ./run.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "host/TouchScript.h"

struct Options {
    bool headless = false;
    int width = 0, height = 0;  // 0: as the screen allows
    int cutout = 0;             // pixels that a camera takes at the left; below 0 at the right
    std::string assets, data;   // the shipped files, and what the game may write
    std::string released;       // the game's files if the servers have newer ones, which are `assets`
    bool server = true;         // start the sample servers, too
    std::string beside;         // data folder of another game, whose servers are used
    bool anew = false;          // deletes what the servers have saved
    bool quiet = false;         // no guides and notices open by themselves
    bool quick = false;         // work in the town takes at most five seconds
    double ahead = 0;           // hours that the calendar is ahead, at least
    int language = 0;           // number in font/lang.xml; 0: not given
    bool store = false;         // a store's edition, whose players choose their language
    std::string beginner;       // another account instead of Tilda's: "new", "tour" or "later"
    std::optional<int> until;   // a game state with which the run ends successfully
    double seconds = 0;         // length of the run; 0: no limit
    double slow = 0;            // milliseconds; longer frames are printed
    std::string shot;           // file for a picture of the last frame
    TouchScript touches;
    bool thumbs = false;  // touches land beside their targets, as on a phone
    bool live = false;    // further touches come from standard input
    std::string show;     // a viewer in place of the game, such as "gallery"

    // Whether the servers save the game. Without a data folder they don't for beginners, nor with `--until`
    // or `--shot`: these runs begin anew each time.
    bool remembers() const { return !data.empty() || (beginner.empty() && !until && shot.empty()); }

    // The text that --help prints.
    static const char* help();
    // Reads the arguments. Returns what is wrong with them in one line, or an empty text.
    std::string read(const std::vector<std::string>& arguments, const std::vector<std::string>& viewers);
};
