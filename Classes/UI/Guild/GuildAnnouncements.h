// Shows news about the player's guild on any screen: applications, a new leader, and the defence of the
// guild's hill.
#pragma once

void InstallGuildAnnouncements();
