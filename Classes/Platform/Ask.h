// A question that the device has for the player, in a window of the game and in his language.
#pragma once

#include <cstdint>
#include <functional>

// By the number of its text; what follows waits for his OK.
void askPlayer(uint32_t question, const std::function<void()>& then);
