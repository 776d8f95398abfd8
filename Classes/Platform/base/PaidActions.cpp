#include "Classes/Platform/base/PaidActions.h"

#include <map>

#include "engine/base/Log.h"

namespace {
struct Entry {
    size_t leastValues = 0;
    PaidActions::Action run;
    PaidActions::Question question;
};
std::map<int, Entry>& all() {
    static std::map<int, Entry> actions;
    return actions;
}
}  // namespace

void PaidActions::on(int action, size_t leastValues, Action run) {
    all()[action].leastValues = leastValues;
    all()[action].run = std::move(run);
}

void PaidActions::ask(int action, Question question) { all()[action].question = std::move(question); }

std::string PaidActions::question(int action, const PaidArgs& args, int price) {
    auto entry = all().find(action);
    const bool own = entry != all().end() && entry->second.question;
    return own ? entry->second.question(args, price) : std::string();
}

void PaidActions::run(int action, const PaidArgs& args) {
    auto entry = all().find(action);
    if (entry == all().end() || !entry->second.run)
        return engine::log("paid actions: nobody does %d yet", action);
    if (args.values.size() >= entry->second.leastValues) entry->second.run(args);
}
