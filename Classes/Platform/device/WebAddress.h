// What an address leads to, before the player is sent there.
#pragma once

#include <string>
#include <string_view>

// The host of an http or https address in small letters, as a browser would read it; empty for anything else.
std::string webHost(std::string_view address);
inline bool isWebPage(std::string_view address) { return !webHost(address).empty(); }

// On one of the hosts where the configuration has services of ours.
bool isOwnPage(std::string_view address);
