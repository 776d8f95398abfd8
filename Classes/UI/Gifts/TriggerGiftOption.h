// One way to buy a limited pack: its rewards, and its price on the button.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/TriggerGiftMessages.h"
#include "Classes/Platform/base/PaidActions.h"

class D_Canvas;
class FormBase;

// Fills the "Rewards" of `canvas`, and the price on "Btn" for money or "Btn_1" for sparks. A tap on either
// calls `tapped`.
void showTriggerGiftOption(D_Canvas* canvas, const TriggerGiftSubInfo& option, FormBase* screen,
                           std::function<void()> tapped);
// Buys an option of the pack with the id `gift`, and disables the buttons in `canvas` meanwhile. If the player
// has too few sparks or too many parcels, it shows a message. `action` is the paid action for options that
// cost sparks.
void buyTriggerGiftOption(uint16_t gift, const TriggerGiftSubInfo& option, E_PayAlertType action,
                          D_Canvas* canvas, FormBase* screen);
