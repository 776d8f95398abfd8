// What happens in the player's club is called out to him, wherever he is: who knocks, who leads it now, and how a night
// on its hill goes.
#pragma once

void InstallGuildAnnouncements();
