// The screens of the uncharted lands.
#pragma once

void InstallUnchartedScreens();
