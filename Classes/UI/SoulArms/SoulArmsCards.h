// What the screens of soul arms share: the piece in its frame, its skill, and for whom it was made.
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
struct SoulArmsBaseInfo;
struct SoulArmsInfoNode;
struct SoulArmsSkillInfo;

const SoulArmsBaseInfo* soulArmsKind(uint16_t id);
const SoulArmsInfoNode* ownSoulArms(uint16_t id);
const SoulArmsSkillInfo* soulArmsSkill(uint16_t id);

// "IconImg" and "IconFrame".
void showSoulArms(D_Canvas* canvas, const SoulArmsBaseInfo& kind, bool gray = false);
// "IconImg", "NameLabel", "LvlLabel"; null for one without a skill. The text is for the screen to show.
std::string showSoulArmsSkill(D_Canvas* canvas, const SoulArmsSkillInfo* skill);
// The families that it takes, in the middle of the canvas: "HeroCanvsTop0" and so on. Those whom the player
// lacks are grey until it is his.
void ShowHeroGray(D_Canvas* canvas, const SoulArmsBaseInfo& kind);
