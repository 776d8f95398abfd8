// Turns drawings into pictures.
#pragma once

#include <string>

// The bytes of the file that `path` names by its ending: PNG, or packed PVR.
std::string drawPicture(const std::string& svg, const std::string& path);
