// Shows the item that a victory has brought for a festival: its picture jumps up on the screen with the
// result, and flies into the bag.
#pragma once

namespace engine {
class Node;
}

// Shows the item in the middle of the node, once. Nothing appears without an item, or if no festival is open.
void PlayFestivalItemEffect(engine::Node* node);
// Called when the screen with the result closes: removes the picture. If the picture has flown, a message
// names the item.
void StopFestivalRewardEffect();
