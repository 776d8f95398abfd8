// Shows pictures in grey, or in colour again.
#pragma once

#include <string>

namespace engine {
class NineSlice;
class Sprite;
}  // namespace engine

namespace ColorUtils {
void AddColorGray(engine::Sprite* sprite);
void RemoveColorGray(engine::Sprite* sprite);
// Show the picture of a control in grey, or in colour again. Rows and cards become darker in place of grey,
// and keep the colour of their window. `file`: the picture's name, which tells whether it belongs to a row or
// card.
void shade(engine::Sprite* picture, const std::string& file, bool gray);
void shade(engine::NineSlice* picture, const std::string& file, bool gray);
}  // namespace ColorUtils
