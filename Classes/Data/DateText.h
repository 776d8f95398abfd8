// A moment as the player's language writes it, by the clocks where he is: "2026-07-01 12:05".
#pragma once

#include <ctime>
#include <string>

std::string dateText(time_t time);
