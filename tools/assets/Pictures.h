// Turns drawings into pictures.
#pragma once

#include <string>

// Returns the content of the picture file: PNG, JPEG or packed PVR, by the ending of `path`.
std::string drawPicture(const std::string& svg, const std::string& path);
