// The figures of those who take part in a battle: made when a mode or the player brings somebody, and put on
// the map of the present state. What they do there is the display's.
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

// A record that lives as long as the battle. Null for an id that the tables don't know.
Soldier* soldier(uint16_t id);

// --- Figures, standing; a hero's pet beside him. Without a map or a picture there are none; the battle goes
// on without them.
INode* add(Hero& hero, battle::Point at, int facing);
// On a ground where the player is only going.
INode* add(NormalMap& map, Hero& hero, battle::Point at, int facing);
INode* add(Soldier& soldier, int level, battle::Point at);
// With a puff of dust.
constexpr int CurrentMap = 0;
void arrive(int map, Hero& hero, battle::Point at, int facing);
// The dust alone, where the device can bear it.
void showLanding(NormalMap& map, battle::Point at);
// The figure of a unit; null without one, and when its record is gone.
INode* of(const CBaseObject& unit);
// To the unit's place.
void place(const CBaseObject& unit);
// Off the map, until it returns.
void remove(const CBaseObject& unit);
// Lightning for whoever of them still stands: he is gone then. How many that were.
int strike(const std::vector<const Hero*>& heroes);

// Where a figure stands, in whole map units.
battle::Point positionOf(const INode& node);

// --- Replays
void prepareScene(int map);
// Makes the record and the figure of somebody whom a video shows.
GameObject* showRecorded(const CBaseObject& unit, const video::Init& entry);

}  // namespace BattleNodes
