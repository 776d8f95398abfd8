// The guide to the heroes' championship.
#pragma once

void InstallChampionshipGuide();
