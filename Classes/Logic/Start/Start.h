// The parts of the login that `InstallStart` (Start.cpp) installs, from Account.cpp and PlayerReplies.cpp.
#pragma once

void InstallAccount();
void InstallPlayerReplies();

// For the partner's edition: logs out of the partner's account, and shows the login buttons again.
// Classes/UI/Login/PartnerLogin.cpp implements it.
void PartnerLogout();
