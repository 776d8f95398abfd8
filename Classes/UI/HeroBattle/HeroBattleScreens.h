// Heroes who invade the town.
#pragma once

void InstallHeroBattle();
