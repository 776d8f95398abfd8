#include "Classes/Widgets/ColorUtils.h"

#include "engine/render/NineSlice.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr const char *grayShader = "ShaderPositionTextureGray", *colorShader = "ShaderPositionTextureColor";

// Makes a row or card darker, or light again. Returns false for all other pictures.
bool shadeCard(TintedNode* picture, const std::string& file, bool gray) {
    constexpr Color3 dark{158, 158, 158}, light{255, 255, 255};
    if (!file.starts_with("ui/base/row")) return false;
    picture->setColor(gray ? dark : light);
    return true;
}

}  // namespace

void ColorUtils::AddColorGray(Sprite* sprite) { sprite->setShader(grayShader); }
void ColorUtils::RemoveColorGray(Sprite* sprite) { sprite->setShader(colorShader); }

void ColorUtils::shade(Sprite* picture, const std::string& file, bool gray) {
    if (shadeCard(picture, file, gray)) return;
    if (gray)
        AddColorGray(picture);
    else
        RemoveColorGray(picture);
}

void ColorUtils::shade(NineSlice* picture, const std::string& file, bool gray) {
    if (!shadeCard(picture, file, gray)) picture->setShader(gray ? grayShader : colorShader);
}
