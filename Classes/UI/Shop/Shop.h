// The shop, and the windows in which the player pays.
#pragma once

void InstallShop();
