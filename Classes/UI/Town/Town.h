// The screens of the player's town.
#pragma once

// Whether the player is choosing the place of a new building, which he hasn't paid for yet.
bool isPlacingBuilding();
