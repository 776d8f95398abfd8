// Races on the contest green, as the home hill and other modes ask about them.
#pragma once

void InstallRacing();
