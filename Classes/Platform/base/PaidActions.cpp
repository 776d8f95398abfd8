#include "Classes/Platform/base/PaidActions.h"

#include <map>

#include "engine/base/Log.h"

namespace {
struct Entry {
    size_t leastValues;
    PaidActions::Action run;
};
std::map<int, Entry>& all() {
    static std::map<int, Entry> actions;
    return actions;
}
}  // namespace

void PaidActions::on(int action, size_t leastValues, Action run) {
    all()[action] = {leastValues, std::move(run)};
}

void PaidActions::run(int action, const PaidArgs& args) {
    auto entry = all().find(action);
    if (entry == all().end()) return engine::log("paid actions: nobody does %d yet", action);
    if (args.values.size() >= entry->second.leastValues) entry->second.run(args);
}
