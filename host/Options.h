// What ./run can be told.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "host/TouchScript.h"

struct Options {
    bool headless = false;
    int width = 0, height = 0;  // 0: as the screen allows
    int cutout = 0;            // pixels that a camera takes at the left; below 0 at the right
    std::string assets, data;  // the shipped files, and what the game may write
    bool server = true;        // start the sample servers, too
    std::string beside;        // the data folder of a game in whose valley this one plays
    bool anew = false;         // forgets what the servers remember
    bool quiet = false;        // neither guides nor notices come by themselves
    bool quick = false;        // nothing in town takes longer than five seconds
    double ahead = 0;          // hours that the calendar is ahead
    int language = 0;          // of font/lang.xml; 0: what the edition begins with
    bool store = false;        // a store's edition, whose players choose their language
    std::string beginner;      // somebody else in place of Tilda: "new", "tour" or "later"
    std::optional<int> until;  // a game state that ends the run well
    double seconds = 0;        // 0: until somebody closes the game
    double slow = 0;           // milliseconds: longer frames are named
    std::string shot;          // the last frame goes here
    TouchScript touches;
    bool thumbs = false;  // touches land beside their targets, as on a phone
    bool live = false;  // further touches come from standard input
    std::string show;   // a viewer in place of the game, such as "gallery"

    // Pictures, trials and beginners begin with the written accounts, unless somebody names a folder for what
    // they leave.
    bool remembers() const { return !data.empty() || (beginner.empty() && !until && shot.empty()); }

    // One line for each option.
    static const char* help();
    // Fills the options; else says in one line what is wrong.
    std::string read(const std::vector<std::string>& arguments, const std::vector<std::string>& viewers);
};
