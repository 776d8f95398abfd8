#include "server/Operations.h"

#include <vector>

#include "server/Feature.h"

namespace sample {

static std::vector<OperationsHandler>& handlers() {
    static std::vector<OperationsHandler> all;
    return all;
}

static void callAll(Account& me, const MSG_REQUEST_CLIENT_OPERATION& batch) {
    for (OperationsHandler handler : handlers()) handler(me, batch);
}

void onOperations(OperationsHandler handler) { handlers().push_back(handler); }

void InstallOperations() { on(callAll); }

}  // namespace sample
