// Whom both sides have lost, as the servers write it down: "id,count#id,count;…" for the defender, the
// attacker, his spells and his guild's buffs. A row of either list holds ImgBkg, ImgSoldier, ImgDead and
// LabelNum.
#pragma once

#include <string>

class D_Canvas;
class D_ListBox;

// By how many percent the buffs have raised the loot.
int listFallen(const std::string& units, D_ListBox* defender, D_ListBox* attacker);

// Only the defender's, the heroes first, in the places Fallen_1, Fallen_2, … that there are; false: nobody.
bool showFallen(const std::string& units, D_Canvas* places);
