// The nights on the hedge.
#pragma once

void InstallDefence();
