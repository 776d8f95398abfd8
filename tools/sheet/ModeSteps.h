// What a player does on his way into a mode. Each answers whether it is done, and is asked again until it is.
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
// In the first row that can be touched there.
Step pressRow(const char* screen, const char* list, const char* path);
// A button under a house, one of the town's menus, or something out of the bag that leads there.
Step go(Door door, int number);
Step open(const char* screen, int tab);
Step menu(const char* entry);
std::vector<Step> toDungeon(const char* tab);  // the last place that is open

// --- Line-ups that a mode asks for the first time
bool lineUpThree();
bool lineUpChampionship();
bool planDefence();
bool layHouses();  // for it, with somebody in them
bool lineUpForts();

// --- Whom he meets there
bool fightAtNight();
bool wakeBoss();
bool watchFort();
// He walks over to somebody, whose window then opens.
bool meetAtTable(SandTableField::Kind kind);
bool meetOnMoor(UnchartedField::Kind kind);

}  // namespace steps
