// Makes the figures of a battle's units, and puts them on a map. `BattleShow` animates them.
#pragma once

#include <vector>

#include "Classes/Battle/kernel/Units.h"

class Hero;
class INode;
class NormalMap;
class Soldier;
namespace video {
struct Init;
}

namespace BattleNodes {

// Makes a record that is deleted when the player is home again. Null for unknown ids.
Soldier* soldier(uint16_t id);

// --- Adding figures, heroes with their pets. Null without a map or a picture; battles go on without figures.
// `facing`: a `Facing` (Classes/Logic/Object/INode.h).
INode* add(Hero& hero, battle::Point at, int facing);
// Adds the hero to this map, even if the player hasn't entered it yet.
INode* add(NormalMap& map, Hero& hero, battle::Point at, int facing);
INode* add(Soldier& soldier, int level, battle::Point at);
constexpr int CurrentMap = 0;  // in place of a map's number
// Adds a hero's figure with a puff of dust. `map`: the map's number, or `CurrentMap`.
void arrive(int map, Hero& hero, battle::Point at, int facing);
// Shows the dust with its sound; does nothing on slow devices.
void showLanding(NormalMap& map, battle::Point at);
// The figure of a unit; null if it has none or its record is deleted.
INode* of(const CBaseObject& unit);
// Moves the figure to the unit's position.
void place(const CBaseObject& unit);
// Takes the figure off the map until the unit returns.
void remove(const CBaseObject& unit);
// Strikes the heroes that are visible with lightning, which hides them. Returns their number.
int strikeByLightning(const std::vector<const Hero*>& heroes);

// Where a figure stands, in whole map units.
battle::Point positionOf(const INode& node);

// --- Replays
void prepareScene(int map);  // makes the scene for battles, with this map, unless there is one
// Makes the record and the figure of a unit in a replay.
GameObject* showRecorded(const CBaseObject& unit, const video::Init& entry);

}  // namespace BattleNodes
