// The row of buttons for what is selected on a map. They move up one after the other, and later down again.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/base/Callback.h"

class D_Control;
class D_Label;

namespace ButtonRow {

// Shows the buttons side by side in the middle of their canvas. Its "Ground", if it has one, becomes as wide
// as the buttons or their title. If `animated`, `settled` is called at the end.
void show(const std::vector<D_Control*>& buttons, bool animated,
          const engine::Callback<void()>& settled = {});
// The width of the panel behind `count` buttons and their title, which may be null.
float panelWidth(const D_Control& button, size_t count, D_Label* title);
// Moves the buttons down and out of their canvas. They stay visible, so `gone` has to hide them.
void drop(const std::vector<D_Control*>& buttons, const engine::Callback<void()>& gone);

}  // namespace ButtonRow
