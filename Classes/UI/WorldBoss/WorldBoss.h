// The screens of the world boss.
#pragma once

void InstallWorldBossScreens();
