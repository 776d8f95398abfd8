// A picture that grows in its middle while its edges keep their width: panels, buttons, bars.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class NineSlice : public TintedNode {
public:
    static NineSlice* create(const std::string& file);  // null when the picture is missing
    static NineSlice* createWithFrame(const std::string& name);

    NineSlice();
    bool init(const std::string& file);
    bool initWithFrame(const std::string& name);
    void setShader(const std::string& key) { m_picture->setShader(key); }
    void draw(Renderer& renderer) override;

private:
    bool adopt();
    Ptr<Sprite> m_picture;  // never in the tree: knows the texture and its corners
};

}  // namespace engine
