// Lists the units that both sides have lost. The servers send "id,count#id,count;…" for the defender, the
// attacker, his spells and his guild's buffs. An entry has the layout base/fallen.xml.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <set>
#include <string>

class D_Canvas;
class D_Control;
class D_ListBox;

// Sets the titles of both lists, which are panels of base/fallen_list.xml.
void nameFallenLists(D_Canvas* own, D_Canvas* theirs);

// Moves the lists close to the result, from which they are far away on long phones.
void gatherFallenLists(std::initializer_list<D_Control*> lists, const D_Control* result);

// Makes each list as high as its rows, up to six, and places it beside the middle of the result. Call it once
// they are filled.
void fitFallenLists(std::initializer_list<D_Canvas*> lists, D_Canvas* result);

// Fills both lists. `asDefender`: the player was the defender. Returns by how many percent the guild's buffs
// have raised the loot.
int listFallen(const std::string& units, D_ListBox* own, D_ListBox* theirs, bool asDefender = false);

// Lists a whole line-up: the kinds of heroes with their levels. Heroes who aren't in `standing` have fallen,
// and are grey.
void listHeroes(D_ListBox* list, const std::map<uint16_t, int>& heroes, const std::set<uint16_t>& standing);

// Shows the units that the player has lost as the defender, heroes first, in a row of base/own_losses.xml,
// which is centred in its panel.
void showLosses(const std::string& units, D_Canvas* row);
// Both show what the player has lost in the battle that just ends, since the server sends no list of it.
// `showOwnLosses` fills a row like that of `showLosses`, `listOwnLosses` a list of base/fallen_list.xml.
// `swept`: a sweep costs no units.
void showOwnLosses(D_Canvas* row, bool swept = false);
void listOwnLosses(D_ListBox* list);
