// Used by Login.cpp, which installs the screens from the start of the game to the choice of a name.
#pragma once

void InstallPartnerLogin();  // in PartnerLogin.cpp: the login of the partner's edition
