// Whom both sides have lost, as the servers write it down: "id,count#id,count;…" for the defender, the
// attacker, his spells and his guild's buffs. Each looks like base/fallen.xml.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <set>
#include <string>

class D_Canvas;
class D_Control;
class D_ListBox;

// The titles over both lists, in panels of base/fallen_list.xml.
void nameFallenLists(D_Canvas* own, D_Canvas* theirs);

// Also on a long phone the fallen of both sides stand beside the result.
void gatherFallenLists(std::initializer_list<D_Control*> lists, const D_Control* result);

// Each as high as its own rows, beside the middle of the result. Call it once they have been listed.
void fitFallenLists(std::initializer_list<D_Canvas*> lists, D_Canvas* result);

// By how many percent the buffs have raised the loot.
int listFallen(const std::string& units, D_ListBox* own, D_ListBox* theirs, bool asDefender = false);

// A whole line-up, by kind with their levels: whoever has fallen is grey.
void listHeroes(D_ListBox* list, const std::map<uint16_t, int>& heroes, const std::set<uint16_t>& standing);

// Whom the player has lost as the defender, the heroes first, in a row of base/own_losses.xml; it stands in the middle
// of its panel.
void showLosses(const std::string& units, D_Canvas* row);
// And in the battle that ends, where no server writes it down. A sweep costs nobody.
void showOwnLosses(D_Canvas* row, bool swept = false);
void listOwnLosses(D_ListBox* list);
