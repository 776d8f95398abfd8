#include "host/GalleryPictures.h"

#include <cmath>
#include <functional>
#include <numbers>

#include "engine/base/Color.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"

using namespace engine;

namespace {

// How far a point lies outside a shape, in pixels; below 0 inside. The middle is (0, 0), y points up.
using Shape = std::function<float(float x, float y)>;

struct Paint {
    Shape shape;
    Color3 color;
};

Shape circle(float x0, float y0, float radius) {
    return [=](float x, float y) { return std::hypot(x - x0, y - y0) - radius; };
}

Shape box(float x0, float y0, float halfWidth, float halfHeight, float corner) {
    return [=](float x, float y) {
        float dx = std::abs(x - x0) - halfWidth + corner, dy = std::abs(y - y0) - halfHeight + corner;
        return std::hypot(std::max(dx, 0.f), std::max(dy, 0.f)) + std::min(std::max(dx, dy), 0.f) - corner;
    };
}

// A star with five points, one of them up. By symmetry, only the distance to one line counts: from a point to
// the notch beside it.
Shape star(float radius) {
    constexpr float fifth = 2 * std::numbers::pi_v<float> / 5;
    float notchX = 0.5f * radius * std::sin(fifth / 2), notchY = 0.5f * radius * std::cos(fifth / 2);
    float length = std::hypot(notchX, radius - notchY);
    return [=](float x, float y) {
        float angle = std::atan2(x, y), distance = std::hypot(x, y);
        angle = std::abs(angle - fifth * std::round(angle / fifth));
        float px = distance * std::sin(angle), py = distance * std::cos(angle);
        return (px * (radius - notchY) + (py - radius) * notchX) / length;
    };
}

// Later paints cover earlier ones.
Image* draw(int width, int height, const std::vector<Paint>& paints) {
    Image* image = Image::create(width, height, 4);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            float x = float(column) + 0.5f - float(width) / 2, y = float(height) / 2 - float(row) - 0.5f;
            float r = 0, g = 0, b = 0, alpha = 0;
            for (const Paint& paint : paints) {
                float cover = std::clamp(0.5f - paint.shape(x, y), 0.f, 1.f);
                auto over = [&](float& under, float value) { under = value * cover + under * (1 - cover); };
                over(r, paint.color.r), over(g, paint.color.g), over(b, paint.color.b), over(alpha, 255);
            }
            float k = alpha > 0 ? 255 / alpha : 0;
            uint8_t* p = image->pixels() + (size_t(row) * width + column) * 4;
            p[0] = uint8_t(r * k), p[1] = uint8_t(g * k), p[2] = uint8_t(b * k), p[3] = uint8_t(alpha);
        }
    return image;
}

constexpr Color3 edge{59, 42, 58}, gold{242, 182, 50}, red{216, 105, 60}, blue{63, 127, 191},
    white{255, 255, 255}, dark{37, 42, 66}, green{124, 194, 78};

// Two frames side by side: the flag as it is, and turned clockwise, as packers store some.
Image* drawSheet(const Image& flag) {
    int size = flag.getWidth();
    Image* sheet = Image::create(size * 2, size, 4);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const uint8_t* from = flag.pixels() + (size_t(y) * size + x) * 4;
            std::copy_n(from, 4, sheet->pixels() + (size_t(y) * size * 2 + x) * 4);
            std::copy_n(from, 4, sheet->pixels() + (size_t(x) * size * 2 + size + size - 1 - y) * 4);
        }
    return sheet;
}

const char* sheetList = R"(<plist version="1.0"><dict>
<key>frames</key><dict>
<key>flag.png</key><dict><key>frame</key><string>{{0,0},{48,48}}</string><key>rotated</key><false/></dict>
<key>turned.png</key><dict><key>frame</key><string>{{48,0},{48,48}}</string><key>rotated</key><true/></dict>
</dict>
<key>metadata</key><dict><key>textureFileName</key><string>sheet.png</string></dict>
</dict></plist>)";

const char* sparksList = R"(<plist version="1.0"><dict>
<key>maxParticles</key><integer>60</integer><key>duration</key><real>-1</real>
<key>particleLifespan</key><real>1.2</real><key>particleLifespanVariance</key><real>0.3</real>
<key>angle</key><real>90</real><key>angleVariance</key><real>25</real>
<key>speed</key><real>70</real><key>speedVariance</key><real>20</real><key>gravityy</key><real>-70</real>
<key>startParticleSize</key><real>14</real><key>startParticleSizeVariance</key><real>4</real>
<key>finishParticleSize</key><real>4</real><key>rotationEnd</key><real>180</real>
<key>startColorRed</key><real>1</real><key>startColorGreen</key><real>0.9</real><key>startColorBlue</key><real>0.4</real>
<key>startColorAlpha</key><real>1</real><key>finishColorRed</key><real>1</real><key>finishColorGreen</key><real>0.3</real>
<key>blendFuncSource</key><integer>770</integer><key>blendFuncDestination</key><integer>1</integer>
<key>textureFileName</key><string>star.png</string></dict></plist>)";

}  // namespace

void drawGalleryPictures(const std::string& folder) {
    makeFolder(folder);
    auto save = [&](const std::string& name, const Image* image) { image->savePng(folder + name); };
    save("ball.png",
         draw(48, 48, {{circle(0, 0, 23), edge}, {circle(0, 0, 20), red}, {circle(-7, 8, 5), white}}));
    save("star.png", draw(48, 48, {{star(23), edge}, {star(19), gold}}));
    save("panel.png",
         draw(48, 48,
              {{box(0, 0, 24, 24, 10), gold}, {box(0, 0, 21, 21, 8), edge}, {box(0, 0, 19, 19, 6), dark}}));
    // An F looks different in each rotation and reflection.
    Image* flag = draw(48, 48,
                       {{box(0, 0, 23, 23, 8), edge},
                        {box(0, 0, 20, 20, 6), blue},
                        {box(-7, 0, 3, 13, 0), white},
                        {box(1, 10, 11, 3, 0), white},
                        {box(-1, 0, 9, 3, 0), white}});
    save("flag.png", flag);
    save("sheet.png", drawSheet(*flag));
    for (int i = 0; i < 4; ++i) {
        // The eyes look left, ahead, right, and ahead again.
        float look = float(i == 3 ? 1 : i) * 5 - 5;
        save("face_" + std::to_string(i) + ".png", draw(48, 48,
                                                        {{circle(0, 0, 23), edge},
                                                         {circle(0, 0, 20), green},
                                                         {circle(-8, 4, 6), white},
                                                         {circle(8, 4, 6), white},
                                                         {circle(-8 + look / 2, 4, 3), edge},
                                                         {circle(8 + look / 2, 4, 3), edge},
                                                         {box(0, -10, 7, 2, 2), edge}}));
    }
    writeFile(folder + "sheet.plist", sheetList);
    writeFile(folder + "sparks.plist", sparksList);
}
