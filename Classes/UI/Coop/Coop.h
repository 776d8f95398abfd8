// The screens for two players against one dungeon.
#pragma once

void InstallCoopScreens();
