// Packages of files that an installed game has downloaded.
#pragma once

#include <string>

// Makes the game search for files in installed packages and updates first. UpdateFrame.cpp implements it.
void InitPackages();
// Sets the package that an update downloads; none if the address is empty.
void InitPackageUrl(const std::string& address, const std::string& version);
