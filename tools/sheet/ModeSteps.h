// The steps by which a player gets into a mode. Each returns whether it is done, and is repeated until it is.
#pragma once

#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "tools/sheet/Modes.h"

namespace steps {

using Step = Mode::Step;

bool canBeTouched(engine::Node* node);

// --- Taps
Step press(GuideTarget target);
Step press(const char* screen, const char* path);
// Presses a control in the first row of a list in which it can be touched.
Step pressRow(const char* screen, const char* list, const char* path);
// Opens a mode by a button of a building, by an entry of the game's guide, or by an item of the bag.
Step go(From door, int number);
Step open(const char* screen, int tab);
Step menu(const char* entry);
std::vector<Step> toDungeon(const char* tab);  // to the last open stage

// --- Line-ups that a mode requires at the first visit
bool lineUpThree();
bool lineUpChampionship();
bool planDefence();
bool layHouses();  // buildings for the defence, with a hero in one of them
bool lineUpForts();

// --- Opponents in a mode
bool fightAtNight();
bool wakeBoss();
bool watchFort();
// Walks to a field of this kind. The window of a monster or boss then opens; a shared field only offers its
// buttons.
bool meetAtTable(SandTableField::Kind kind);
bool meetOnMoor(UnchartedField::Kind kind);

}  // namespace steps
