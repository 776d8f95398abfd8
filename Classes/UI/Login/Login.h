// The screens from the first picture to the player's name.
#pragma once

void InstallPartnerLogin();
