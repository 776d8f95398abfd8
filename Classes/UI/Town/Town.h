// The state of the town's screen.
#pragma once

// Whether the player is choosing the place of a new building, which he hasn't paid for yet.
bool isPlacingBuilding();
