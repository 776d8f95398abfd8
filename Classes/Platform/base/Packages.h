// What has been downloaded for an installed client.
#pragma once

// Installed packages come first wherever files are looked for. UpdateFrame keeps them.
void InitPackages();
