#include "Classes/Platform/base/Alerts.h"

#include <map>

namespace {
std::map<int, Alerts::Actions>& all() {
    static std::map<int, Alerts::Actions> kinds;
    return kinds;
}
}  // namespace

void Alerts::shown(int kind, AlertAction action) { all()[kind].shown = std::move(action); }
void Alerts::ok(int kind, AlertAction action) { all()[kind].ok = std::move(action); }
void Alerts::closeButton(int kind, AlertAction action) { all()[kind].closeButton = std::move(action); }
void Alerts::closed(int kind, AlertAction action) { all()[kind].closed = std::move(action); }
void Alerts::text(int kind, std::function<std::string(const AlertArgs&)> text) {
    all()[kind].text = std::move(text);
}

const Alerts::Actions& Alerts::actions(int kind) {
    static const Actions none;
    auto found = all().find(kind);
    return found == all().end() ? none : found->second;
}
