// Which external offers are open to the player, such as videos of advertisers and the publisher's web pages
// (Offers.cpp). Events.cpp reports the player's progress to analytics services by itself.
#pragma once

#include "Classes/Platform/base/Signal.h"

// --- Videos of advertisers, for which the player gets sparks
bool IsTapJoyPlacementContentVideoOfferOpen();  // whether there can be a video for the player
void MyReqTapJoyPlacementVideoOffer();          // plays a video if there can be one for the player
// Called by the device with the state of the videos. 1: a video is still being loaded; 2: there is no video.
void OnPlacementContentStatus(int status);
void ResetTapJoyStatus();  // forgets the state of the videos
// Sent when screens have to update their buttons for videos. True: there is no video, or the game doesn't
// know.
inline Signal<bool> offersChanged;

// --- Pages outside of the game: whether their buttons are shown
bool IsLiveWebcastOpen();
bool IsInstagrameOpen();
bool IsHeroPropWebShowOpen();  // a page that shows where to find missing things
void GotoHeroPropWebShow();    // opens the page about missing things
