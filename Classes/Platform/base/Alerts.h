// The kinds of the alert dialog by number: what it says, and what its buttons do. The texts of all kinds
// stand in AlertKinds.cpp; a feature adds what happens from its own front door:
//     Alerts::ok(110, [](const AlertArgs&) { Player_Npc::Instance()->ShowGoblinReceive(); });
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Platform/base/HubRow.h"

class FormBase;

// What the caller gave with the kind.
struct AlertArgs {
    std::vector<int64_t> values;
    std::string text;
    FormBase* caller = nullptr;
    int button = 0;  // tag of the button, where a kind offers several

    // 0 for a value that wasn't given.
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
    size_t size() const { return values.size(); }
};

// One that answers true shows the calling screen again.
using AlertAction = HubAction<AlertArgs, false>;

namespace Alerts {

// After the dialog has been laid out.
void shown(int kind, AlertAction action);
void ok(int kind, AlertAction action);
// Only the close image, not a dialog closed from elsewhere.
void closeButton(int kind, AlertAction action);
// Every way in which the dialog closes, OK included.
void closed(int kind, AlertAction action);
// Replaces the text of the table, for kinds that look at the player first.
void text(int kind, std::function<std::string(const AlertArgs&)> text);

// --- Asking. AlertFrame is what the player sees of it.

// The calling screen is shown again when the dialog is closed without OK.
void ask(int kind, const std::vector<int64_t>& values = {}, FormBase* caller = nullptr,
         const std::string& text = {});
void askAlone(int kind);  // closes the other windows
void ask(int kind, std::same_as<bool> auto alone) { alone ? askAlone(kind) : ask(kind); }
void setTip(const std::string& text);  // in place of the text that is shown
int shownKind();                       // 0 without a dialog
void close();

struct Actions {
    AlertAction shown, ok, closeButton, closed;
    std::function<std::string(const AlertArgs&)> text;
};
const Actions& actions(int kind);

std::vector<MissingRow> missing();

}  // namespace Alerts
