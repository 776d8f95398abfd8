// The league.
#pragma once

void InstallLeague();
