#pragma once

void InstallFestivals();
