// Finds the skill of a talent, for files that need nothing else of TalentTables.h. TalentTables.cpp defines
// the function.
#pragma once

#include <cstdint>

struct T_SkillInfo;

// Returns the first skill of a talent, or null if the talent is unknown.
const T_SkillInfo* skillOfTalent(uint16_t talent);
