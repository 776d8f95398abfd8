// What screens need before they have something to show: whom they are for, and how they are opened then.
#pragma once

#include <functional>
#include <map>
#include <string>

// By the name of the screen; all others open by themselves.
const std::map<std::string, void (*)()>& samples();

// The sample account's own club.
void foundClub();

// Pages that have no tab: how one comes from the screen as it opens to each of them.
struct Page {
    std::string name;
    std::function<void()> open;
};
const std::multimap<std::string, Page>& pages();
