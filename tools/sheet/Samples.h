// Opens screens that need some data before they have something to show. Each part of the game has a file for
// its screens in samples/.
#pragma once

#include <functional>
#include <map>
#include <string>

// Functions that open a screen, by its name. All other screens can be opened without data.
using Samples = std::map<std::string, void (*)()>;
const Samples& samples();

// Founds a guild for the sample account.
void foundGuild();

// Pages that no tab opens, by the name of their screen. Each has a function that opens it after the screen.
struct Page {
    std::string name;
    std::function<void()> open;
};
using Pages = std::multimap<std::string, Page>;
const Pages& pages();
