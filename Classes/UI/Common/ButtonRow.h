// The row of buttons for what is chosen on a map: they rise one after the other, settle, and fall again.
#pragma once

#include <vector>

#include "engine/base/Callback.h"

class D_Control;
class D_Label;

namespace ButtonRow {

// Side by side in the middle of their canvas, which becomes visible, too. Its "Ground", if it has one, becomes as wide as
// they and their title are.
void show(const std::vector<D_Control*>& buttons, bool animated,
          const engine::Callback<void()>& settled = {});
// Of what lies behind so many of them and their title, if there is one.
float panelWidth(const D_Control& button, size_t count, D_Label* title);
void drop(const std::vector<D_Control*>& buttons, const engine::Callback<void()>& gone);

}  // namespace ButtonRow
