#include "Classes/Widgets/ColorUtils.h"

#include "engine/render/Sprite.h"

void ColorUtils::AddColorGray(engine::Sprite* sprite) { sprite->setShader("ShaderPositionTextureGray"); }
void ColorUtils::RemoveColorGray(engine::Sprite* sprite) { sprite->setShader("ShaderPositionTextureColor"); }

bool ColorUtils::shadeCard(engine::TintedNode* card, const std::string& picture, bool gray) {
    constexpr engine::Color3 dark{158, 158, 158}, light{255, 255, 255};
    if (!picture.starts_with("ui/base/row")) return false;
    card->setColor(gray ? dark : light);
    return true;
}
