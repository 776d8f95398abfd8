// The road from the first frame to the main city.
#pragma once

void InstallAccount();
void InstallPlayerReplies();

// The partner's edition: out of his account, and back to the buttons that lead into one.
void PartnerLogout();
