// Reports the player's progress to external analytics services, and checks which external offers are open to
// him.
#pragma once

#include "Classes/Platform/base/Signal.h"

// --- Offers
bool IsTapJoyPlacementContentVideoOfferOpen();
void MyReqTapJoyPlacementVideoOffer();
// Called with the state of the video offer. 1: a video is still being loaded; 2: there is none.
void OnPlacementContentStatus(int status);
void ResetTapJoyStatus();
// Sent when screens have to update their buttons for offers. True: there is no video, or that is unknown.
inline Signal<bool> offersChanged;

bool IsLiveWebcastOpen();
bool IsHeroPropWebShowOpen();
void GotoHeroPropWebShow();
bool IsInstagrameOpen();
