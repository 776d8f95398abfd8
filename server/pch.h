// What many features of the servers include.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/RoleInfo.h"
#include "server/Bag.h"
#include "server/Heroes.h"
#include "server/Town.h"
