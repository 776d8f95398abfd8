// What screens need before they have something to show: whom they are for, and how they are opened then. Each part of
// the game has a file of them in samples/.
#pragma once

#include <functional>
#include <map>
#include <string>

// By the name of the screen; all others open by themselves.
using Samples = std::map<std::string, void (*)()>;
const Samples& samples();

// The sample account's own club.
void foundGuild();

// Pages that have no tab: how one comes from the screen as it opens to each of them.
struct Page {
    std::string name;
    std::function<void()> open;
};
using Pages = std::multimap<std::string, Page>;
const Pages& pages();
