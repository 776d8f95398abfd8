// The main city's display.
#pragma once

void InstallCity();
