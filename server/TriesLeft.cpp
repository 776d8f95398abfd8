#include "server/TriesLeft.h"

#include <vector>

#include "server/Feature.h"

namespace sample {

static std::vector<void (*)(Account&, TriesLeft&)> fillers;

void inTriesLeft(void (*fill)(Account&, TriesLeft&)) { fillers.push_back(fill); }

void InstallTriesLeft() {
    on(1054, [](Account& me) {  // a request without data
        TriesLeft m{};
        for (auto fill : fillers) fill(me, m);
        me.send(m);
    });
}

}  // namespace sample
