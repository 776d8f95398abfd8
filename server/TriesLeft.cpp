#include "server/TriesLeft.h"

#include "server/Feature.h"

namespace sample {

static std::vector<void (*)(Account&, TriesLeft&)> parts;

void inTriesLeft(void (*fill)(Account&, TriesLeft&)) { parts.push_back(fill); }

void InstallTriesLeft() {
    on(1054, [](Account& me) {
        TriesLeft m{};
        for (auto fill : parts) fill(me, m);
        me.send(m);
    });
}

}  // namespace sample
