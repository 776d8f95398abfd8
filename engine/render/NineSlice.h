// A picture that grows in its middle while its edges keep their width: panels, buttons, bars. Each edge is a
// third of the picture. The pictures are drawn for a window of 1280 x 720, and grow with it as layouts do.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class NineSlice : public TintedNode {
public:
    // Return null when the picture is missing. `name`: of a frame in `SheetCache`.
    static NineSlice* create(const std::string& file);
    static NineSlice* createWithFrame(const std::string& name);

    NineSlice();
    // Can be called again later. If the picture is missing, return false.
    bool init(const std::string& file);
    bool initWithFrame(const std::string& name);
    // Sets how many units of the box a pixel of the edges takes: 1 for a picture on a map, which is scaled
    // already.
    void setUnit(float unit) { m_unit = unit; }
    void setShader(const std::string& key) { m_picture->setShader(key); }
    void draw(Renderer& renderer) override;

private:
    bool adoptPicture();  // takes over the picture's size and blending; false without a picture
    float unit() const;
    Ptr<Sprite> m_picture;  // not a child: provides the texture and its corners
    float m_unit = 0;       // 0: depends on the window
};

}  // namespace engine
