// Where the player has begun a visit or an attack. This decides which screens open, if any, when he comes
// home (GameStateScreens.cpp).
#pragma once

enum E_ChoosePlayerEntrance {
    EntranceNone = 0,  // no screen opens
    EntranceMail = 1,
    EntranceRanks = 2,
    EntranceChat = 3,
    EntranceGuild = 4,
    EntranceDefence = 5,
    EntrancePartner = 6,  // friends in the partner's network
    EntranceInvasion = 7,
    EntranceLeague = 8,
    EntranceCamp = 13,
    EntranceFriends = 14
};
