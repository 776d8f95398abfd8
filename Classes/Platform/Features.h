// Installs all features; called once, before they are used.
#pragma once

void InstallFeatures();
