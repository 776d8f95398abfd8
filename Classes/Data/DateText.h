// Returns date and time, such as "2026-07-01 12:05", in the player's time zone and in the format of his
// language.
#pragma once

#include <ctime>
#include <string>

std::string dateText(time_t time);
