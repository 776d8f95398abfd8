// One way to buy a limited pack: what it brings, and its price on the button.
#pragma once

#include "Classes/Net/NetCenter/TriggerGiftMessages.h"
#include "Classes/Platform/base/PaidActions.h"

class D_Canvas;
class FormBase;

// "Rewards", and "Btn" for money or "Btn_1" for sparks. A tap on either calls.
void showTriggerGiftOption(D_Canvas* canvas, const TriggerGiftSubInfo& option, FormBase* screen,
                           std::function<void()> tapped);
// Its buttons rest meanwhile. When it can't be bought now, the player hears why.
void buyTriggerGiftOption(uint16_t gift, const TriggerGiftSubInfo& option, E_PayAlertType action,
                          D_Canvas* canvas, FormBase* screen);
