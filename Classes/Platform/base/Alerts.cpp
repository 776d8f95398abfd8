#include "Classes/Platform/base/Alerts.h"

#include <map>

#include "Classes/Platform/base/AlertKinds.h"
#include "engine/base/Log.h"

namespace {

std::map<int, Alerts::Actions>& all() {
    static std::map<int, Alerts::Actions> kinds;
    return kinds;
}

template <class Part>
void install(int kind, Part Alerts::Actions::*part, const char* name, Part action) {
    if (!findAlertKind(kind)) return engine::log("alert %d: there is no such kind", kind);
    Part& place = all()[kind].*part;
    if (place) engine::log("alert %d: two features say what \"%s\" does", kind, name);
    place = std::move(action);
}

}  // namespace

void Alerts::shown(int kind, AlertAction action) {
    install(kind, &Actions::shown, "shown", std::move(action));
}
void Alerts::ok(int kind, AlertAction action) { install(kind, &Actions::ok, "ok", std::move(action)); }
void Alerts::closeButton(int kind, AlertAction action) {
    install(kind, &Actions::closeButton, "close button", std::move(action));
}
void Alerts::closed(int kind, AlertAction action) {
    install(kind, &Actions::closed, "closed", std::move(action));
}
void Alerts::text(int kind, AlertText text) { install(kind, &Actions::text, "text", std::move(text)); }

const Alerts::Actions& Alerts::actions(int kind) {
    static const Actions none;
    auto found = all().find(kind);
    return found == all().end() ? none : found->second;
}

std::vector<MissingRow> Alerts::missing() {
    std::vector<MissingRow> result;
    for (int number = 1; const AlertKind* kind = findAlertKind(number); ++number) {
        const Actions& installed = actions(number);
        const auto need = [&](bool isNeeded, bool isInstalled, const char* part) {
            if (isNeeded && !isInstalled)
                result.push_back({kind->feature, "alert " + std::to_string(number) + ": " + part});
        };
        need(kind->needsOk(), bool(installed.ok), "ok");
        need(kind->flags & AlertKind::CloseButton, bool(installed.closeButton), "close button");
        need(kind->flags & AlertKind::Closed, bool(installed.closed), "closed");
        need(kind->textFrom == AlertKind::Computed, bool(installed.text), "text");
    }
    return result;
}
