// The guide that introduces players to the heroes' championship: see ChampionshipGuide.cpp.
#pragma once

void InstallChampionshipGuide();
