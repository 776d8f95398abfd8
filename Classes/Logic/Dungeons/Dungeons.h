// The player's way through the dungeons. So far only how well he has passed them.
#pragma once

void InstallDungeons();
