// What a battle has brought for a festival: its picture jumps up on the result's screen, and flies into the
// bag.
#pragma once

namespace engine {
class Node;
}

// In the middle of the node. Nothing happens when the last battle brought nothing.
void PlayFestivalItemEffect(engine::Node* node);
void StopFestivalRewardEffect();
