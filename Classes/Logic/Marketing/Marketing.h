// Tells the outside analytics services what is worth knowing about a player's way, and which of the outside
// offers are open to him.
#pragma once

#include <functional>
#include <vector>

// Listens on the event bus to ids 4000 to 4033.
void InstallMarketing();

// --- Offers
bool IsTapJoyPlacementContentVideoOfferOpen();
void MyReqTapJoyPlacementVideoOffer();
// 1: a video waits, 2: there is none. The screens with offers refresh their buttons.
void OnPlacementContentStatus(int status);
void ResetTapJoyStatus();
std::vector<std::function<void()>>& offersChanged();

bool IsLiveWebcastOpen();
bool IsHeroPropWebShowOpen();
void GotoHeroPropWebShow();
bool IsInstagrameOpen();
