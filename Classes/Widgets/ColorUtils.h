// Shows a sprite in grey, or in colour again.
#pragma once

namespace engine {
class Sprite;
}

namespace ColorUtils {
void AddColorGray(engine::Sprite* sprite);
void RemoveColorGray(engine::Sprite* sprite);
}  // namespace ColorUtils
