#include "tools/sheet/Samples.h"

#include "tools/sheet/samples/All.h"

template <class All>
static All together(std::initializer_list<All (*)()> parts) {
    All all;
    for (auto part : parts) all.merge(part());
    return all;
}

const Samples& samples() {
    static const Samples all =
        together<Samples>({townSamples, thingsSamples, peopleSamples, heroesSamples, clubsSamples,
                           journeysSamples, battlesSamples, teamsSamples});
    return all;
}

const Pages& pages() {
    static const Pages all =
        together<Pages>({townPages, thingsPages, heroesPages, journeysPages, battlesPages, teamsPages});
    return all;
}
