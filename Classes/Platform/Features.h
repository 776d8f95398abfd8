// Installs all features; called once, before the first frame.
#pragma once

void InstallFeatures();
