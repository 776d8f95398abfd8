// The game's files in their shipped form, as this build made them.
#pragma once

#include <string>

std::string shippedAssets();
