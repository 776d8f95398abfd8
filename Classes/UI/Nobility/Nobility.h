// The screens of the ranks.
#pragma once

void InstallNobility();
