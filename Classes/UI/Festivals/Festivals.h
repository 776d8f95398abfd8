// The festivals at the fair, and their screens.
#pragma once

void InstallFestivals();
