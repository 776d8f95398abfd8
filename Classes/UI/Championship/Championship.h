// The screens of the heroes' championship, and the guide that leads there.
#pragma once

void InstallChampionshipGuide();
