// What has been downloaded for an installed client.
#pragma once

#include <string>

// Installed packages come first wherever files are looked for. UpdateFrame keeps them.
void InitPackages();
// Which one an update fetches; none without an address.
void InitPackageUrl(const std::string& address, const std::string& version);
