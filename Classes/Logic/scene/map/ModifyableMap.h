// A map on which buildings can be moved and new ones placed. Not built yet: it is a map like all others.
#pragma once

#include "Classes/Logic/scene/map/NormalMap.h"

class ModifyableMap : public NormalMap {};
