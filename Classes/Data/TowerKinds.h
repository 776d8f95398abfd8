// How heroes who live in a tower strengthen it depends on the way in which it fights.
#pragma once

// -1: heroes do nothing for it.
constexpr int towerKind(int subType) {
    switch (subType) {
        case 2: return 0;
        case 5: return 1;
        case 3: return 2;
        default: return -1;
    }
}
