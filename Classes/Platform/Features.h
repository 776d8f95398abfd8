// Joins every feature to the game, once, before the first frame.
#pragma once

void InstallFeatures();
