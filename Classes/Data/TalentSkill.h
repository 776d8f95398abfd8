#pragma once

#include <cstdint>

struct T_SkillInfo;

// What a talent does; null for one that there isn't.
const T_SkillInfo* skillOfTalent(uint16_t talent);
