// Checks addresses before they are opened.
#pragma once

#include <string>
#include <string_view>

// The host of an http or https address in small letters, as a browser would read it; empty for anything else.
std::string webHost(std::string_view address);
inline bool isWebPage(std::string_view address) { return !webHost(address).empty(); }

// Whether an address is on a host of the publisher's own services, as the configuration has them.
bool isOwnPage(std::string_view address);
