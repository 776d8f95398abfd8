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
// Rows and cards don't lose their colour, which is that of their window: if `gray`, they become darker.
// Returns false for all other pictures, which the caller has to show in grey.
bool shadeCard(engine::TintedNode* card, const std::string& picture, bool gray);
}  // namespace ColorUtils
