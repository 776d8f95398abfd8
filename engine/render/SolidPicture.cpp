#include "engine/render/SolidPicture.h"

#include "engine/render/PictureReader.h"
#include "engine/render/Sprite.h"

namespace engine {

bool isSolidAt(const Sprite& sprite, Point local) {
    constexpr size_t pixelBytes = 4, alpha = 3;  // `readPicture` gives each picture an alpha channel
    constexpr uint8_t half = 127;
    const Rect& box = sprite.pictureBox();
    const std::string path = TextureCache::pathOf(sprite.getTexture());
    if (path.empty() || !box.contains(local)) return false;
    const Ptr<Image> image = readPicture(path).image;
    if (!image) return false;
    const Point corner = sprite.textureCorner((local.x - box.minX()) / box.size.width,
                                              (local.y - box.minY()) / box.size.height);
    const int x = std::clamp(int(corner.x * float(image->getWidth())), 0, image->getWidth() - 1);
    const int y = std::clamp(int(corner.y * float(image->getHeight())), 0, image->getHeight() - 1);
    return image->pixels()[size_t(y) * image->rowBytes() + size_t(x) * pixelBytes + alpha] > half;
}

}  // namespace engine
