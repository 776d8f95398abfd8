// Tells the outside analytics services what is worth knowing about a player's way, and which of the outside
// offers are open to him.
#pragma once

#include "Classes/Platform/base/Signal.h"

// --- Offers
bool IsTapJoyPlacementContentVideoOfferOpen();
void MyReqTapJoyPlacementVideoOffer();
// 1: a video waits, 2: there is none.
void OnPlacementContentStatus(int status);
void ResetTapJoyStatus();
// The screens with offers refresh their buttons. Gone: what was offered is offered no longer.
inline Signal<bool> offersChanged;

bool IsLiveWebcastOpen();
bool IsHeroPropWebShowOpen();
void GotoHeroPropWebShow();
bool IsInstagrameOpen();
