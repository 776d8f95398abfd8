// The pop-ups that every feature uses: alerts, toasts, tips and help.
#pragma once

void InstallCommonScreens();
