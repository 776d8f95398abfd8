#include "Classes/Widgets/ColorUtils.h"

#include "engine/render/Sprite.h"

void ColorUtils::AddColorGray(engine::Sprite* sprite) { sprite->setShader("ShaderPositionTextureGray"); }
void ColorUtils::RemoveColorGray(engine::Sprite* sprite) { sprite->setShader("ShaderPositionTextureColor"); }
