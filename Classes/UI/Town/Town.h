// The main city's display.
#pragma once

// Whether a new house is in the player's hands, not paid yet.
bool isPlacingBuilding();
