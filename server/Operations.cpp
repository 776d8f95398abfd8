#include "server/Operations.h"

#include "server/Feature.h"

namespace sample {

static auto& listeners() {
    static std::vector<void (*)(Account&, const MSG_REQUEST_CLIENT_OPERATION&)> all;
    return all;
}

void onOperations(void (*hear)(Account&, const MSG_REQUEST_CLIENT_OPERATION&)) {
    listeners().push_back(hear);
}

void InstallOperations() {
    on(+[](Account& me, const MSG_REQUEST_CLIENT_OPERATION& batch) {
        for (auto hear : listeners()) hear(me, batch);
    });
}

}  // namespace sample
