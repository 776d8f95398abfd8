// The screens of the sand table.
#pragma once

void InstallSandTableScreens();
