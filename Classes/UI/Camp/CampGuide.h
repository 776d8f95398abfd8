// The guide to the Folk paths, which lends the player some heroes for his first battle there.
#pragma once

void addCampGuide();
