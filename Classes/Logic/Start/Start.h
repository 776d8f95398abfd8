// The road from the first frame to the main city.
#pragma once

void InstallStart();
void InstallAccount();
void InstallPlayerReplies();

// Back to the login screen and in again, with a configuration asked for anew.
void LoginAgain();
// The partner's edition: out of his account, and back to the buttons that lead into one.
void PartnerLogout();
