// The screens of the Fog Road.
#pragma once

void InstallDungeonScreens();
