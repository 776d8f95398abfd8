// Shows the item that a battle has brought for a festival: its picture jumps up on the screen with the
// result, and flies into the bag.
#pragma once

namespace engine {
class Node;
}

// Plays the effect in the middle of the node. Does nothing if the last battle has brought no item.
void PlayFestivalItemEffect(engine::Node* node);
void StopFestivalRewardEffect();
