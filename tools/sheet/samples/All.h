// The parts of `samples()` and `pages()`.
#pragma once

#include "tools/sheet/Samples.h"

Samples townSamples();
Pages townPages();
Samples thingsSamples();
Pages thingsPages();
Samples peopleSamples();
Samples heroesSamples();
Pages heroesPages();
Samples clubsSamples();
Samples journeysSamples();
Pages journeysPages();
Samples battlesSamples();
Pages battlesPages();
Samples teamsSamples();
Pages teamsPages();
