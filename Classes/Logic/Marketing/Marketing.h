// Which external offers are open to the player, such as videos of advertisers and the publisher's web pages
// (Offers.cpp). Events.cpp reports his progress to analytics services, and needs no calls.
#pragma once

#include "Classes/Platform/base/Signal.h"

// --- Videos of advertisers, for which the player gets sparks
bool IsTapJoyPlacementContentVideoOfferOpen();  // whether there can be a video for him
void MyReqTapJoyPlacementVideoOffer();          // plays a video, if there can be one
// Called by the device with the state of the videos. 1: one is still being loaded; 2: there is none.
void OnPlacementContentStatus(int status);
void ResetTapJoyStatus();  // forgets this state
// Sent when screens have to update their buttons for videos. True: there is no video, or that is unknown.
inline Signal<bool> offersChanged;

// --- Pages outside of the game: whether their buttons are shown
bool IsLiveWebcastOpen();
bool IsInstagrameOpen();
bool IsHeroPropWebShowOpen();  // a page that shows where to find missing things
void GotoHeroPropWebShow();    // opens that page
