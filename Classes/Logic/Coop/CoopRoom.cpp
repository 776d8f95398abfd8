#include "Classes/Logic/Coop/CoopRoom.h"

PerAccount<CoopRoom> coopRoom;
