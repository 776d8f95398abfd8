// The services over HTTP: pages that features write, and files that games upload.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "server/World.h"

namespace sample {

// The values of a request by name, also those of a form. `query["name"]` is empty if there is no such value.
using Query = std::map<std::string, std::string>;

// --- For the install functions of features

// Sets the function that returns the page at a path; "": the page doesn't exist.
void onPage(const std::string& path, std::function<std::string(World& world, Query& query)> page);

// --- For the server
Query queryOf(const std::string& url);
// Returns the page at an address; empty if it doesn't exist. `form`: the body of an upload.
std::string pageAt(World& world, const std::string& url, const std::string& form = {});

}  // namespace sample
