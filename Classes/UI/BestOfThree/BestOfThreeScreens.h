// Best of three.
#pragma once

void InstallBestOfThreeScreens();
