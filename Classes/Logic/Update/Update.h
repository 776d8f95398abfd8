// New resources and files for an installed client.
#pragma once

void InstallUpdate();

// Installed packages come first wherever files are looked for. UpdateFrame keeps them.
void InitPackages();
