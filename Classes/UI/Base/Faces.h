// Whoever has no picture of his own wears a hero's, and always the same one.
#pragma once

#include <cstdint>
#include <string>

std::string borrowedFace(int64_t userId);
