// The races' screens and what their messages do on them.
#pragma once

void InstallRacingScreens();
