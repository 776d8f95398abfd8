// The settings window and the language screen.
#pragma once

void InstallSettings();
