// New resources and files for an installed client.
#pragma once

void InstallUpdate();
