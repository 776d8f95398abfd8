// What a house is for, asked of the house itself. False for one that the tables don't know.
#pragma once

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"

inline bool isA(const Building& house, HouseKind kind) {
    return house.GetBuildInfo() && kindOf(*house.GetBuildInfo()) == kind;
}
inline bool isA(const Building& house, HouseType type) {
    return house.GetBuildInfo() && typeOf(*house.GetBuildInfo()) == type;
}
// Heroes may live in it, who strengthen it.
inline bool takesCrew(const Building& house) {
    return house.GetBuildInfo() && towerKind(kindOf(*house.GetBuildInfo())) >= 0;
}
