// The screens of the guardians' steps.
#pragma once

void InstallCampScreens();
