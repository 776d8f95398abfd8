// Shared by the screens of soul arms: draws a soul arm, its skill, and the heroes who can wear it.
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
struct SoulArmsBaseInfo;
struct SoulArmsInfoNode;
struct SoulArmsSkillInfo;

// Return null for an unknown id, and for 0.
const SoulArmsBaseInfo* soulArmsKind(uint16_t id);
const SoulArmsInfoNode* ownSoulArms(uint16_t id);  // also null if the player doesn't have the soul arm
const SoulArmsSkillInfo* soulArmsSkill(uint16_t id);

// Fills "IconImg" and "IconFrame". The frame shows the level that the player's own soul arm has.
void showSoulArms(D_Canvas* canvas, const SoulArmsBaseInfo& kind, bool gray = false);
// Fills "IconImg", "NameLabel" and "LvlLabel"; null: there is no skill. Returns the skill's text.
std::string showSoulArmsSkill(D_Canvas* canvas, const SoulArmsSkillInfo* skill);
// Shows the families of heroes who can wear the soul arm in "HeroCanvsTop0" and so on. Until the player has
// it, families of which he has no awakened hero are grey.
void ShowHeroGray(D_Canvas* canvas, const SoulArmsBaseInfo& kind);
