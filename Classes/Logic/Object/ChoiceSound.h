// Plays the sound of a building that was tapped.
#pragma once

#include "Classes/Data/Buildings.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Widgets/D_Control.h"

inline void playChoiceSound(const GameObject* object) {
    if (!object || object->GetType() != ObjectBuilding) return;
    const T_BuildInfo* row = static_cast<const Building*>(object)->GetBuildInfo();
    if (row && row->Choose_Sound) g_playClick(row->Choose_Sound);
}
