// Shows a sprite in grey, or in colour again.
#pragma once

#include <string>

namespace engine {
class Sprite;
class TintedNode;
}  // namespace engine

namespace ColorUtils {
void AddColorGray(engine::Sprite* sprite);
void RemoveColorGray(engine::Sprite* sprite);
// Greyed, what rows and cards are made of keeps the colour of its window and lies in the dark. False for all other
// pictures, which lose their colour.
bool shadeCard(engine::TintedNode* card, const std::string& picture, bool gray);
}  // namespace ColorUtils
