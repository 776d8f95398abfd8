// The maker's services over HTTP: pages that features write, and files that games leave there.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "server/World.h"

namespace sample {

using Query = std::map<std::string, std::string>;  // values by name; those of a form stand among them

// --- A feature's front door installs:

// What a page says, by its path. "": there is none.
void onPage(const std::string& path, std::function<std::string(World& world, Query& query)> page);

// --- For the server
Query queryOf(const std::string& url);
std::string pageAt(World& world, const std::string& url, const std::string& form = {});

}  // namespace sample
