// How a battle ends on the screen that tells of it: something shines over the result, the music changes, and
// whoever is left on the ground cheers.
#pragma once

class Effects;
namespace engine {
class Node;
}

namespace BattleFinale {

// What shines over a victory, by its number among the effects. All defeats look alike.
enum Victory { OverGuards = 71, InPoints = 80, OfTheNight = 246 };
void show(Effects& effects, engine::Node* on, bool won, Victory victory, bool repeatsMusic = false);
// Without music and cheers, for a report that comes back from another window.
void shine(Effects& effects, engine::Node* on, bool won, Victory victory);

// A flag with its three stars, or one that lies in the dust.
void raiseFlag(Effects& effects, engine::Node* flag, bool won, bool repeatsMusic = false);

}  // namespace BattleFinale
