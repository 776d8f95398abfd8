// What the game and the servers agree on about backups of a town's layouts.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Encrypt/MD5.h"

// Values of request 1056. The answer to both is MSG_RESP_BUILDINGBACKTIME.
constexpr int32_t BackupWasMade = 0,  // the server notes the time
    AskLastBackup = 1;

// The name of the player's backup, without ".gz".
inline std::string backupNameOf(int64_t userId) { return CMD5::MDString(std::to_string(userId) + "_qz"); }
