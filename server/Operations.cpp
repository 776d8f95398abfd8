#include "server/Operations.h"

#include "server/Feature.h"

namespace sample {

static auto& listeners() {
    static std::vector<void (*)(Account&, const MSG_REQUEST_CLIENT_OPERATION&)> all;
    return all;
}

void onOperations(void (*handler)(Account&, const MSG_REQUEST_CLIENT_OPERATION&)) {
    listeners().push_back(handler);
}

void InstallOperations() {
    on(+[](Account& me, const MSG_REQUEST_CLIENT_OPERATION& batch) {
        for (auto handler : listeners()) handler(me, batch);
    });
}

}  // namespace sample
