// The first way down to the guardians, with heroes who know it.
#pragma once

void addCampGuide();
