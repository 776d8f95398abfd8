// One picture, or a part of one.
#pragma once

#include <string>

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/TintedNode.h"

namespace engine {

// A part of a texture, perhaps trimmed and turned when its sheet was packed.
class SpriteFrame : public Ref {
public:
    static SpriteFrame* create(Texture* texture, Rect rect, Point offset = {});
    static SpriteFrame* create(Texture* texture, Rect rect, Point offset, Size original, bool turned);

    Texture* getTexture() const { return m_texture; }
    const Rect& getRect() const { return m_rect; }  // from the top left, as if never turned
    Point getOffset() const { return m_offset; }    // of the trimmed picture's centre, y up
    Size getOriginalSize() const { return m_original; }
    bool isTurned() const { return m_turned; }

private:
    Ptr<Texture> m_texture;
    Rect m_rect;
    Point m_offset;
    Size m_original;
    bool m_turned = false;
};

class Sprite : public TintedNode {
public:
    // Always give a sprite: an empty one when the picture is missing.
    static Sprite* create();
    static Sprite* create(const std::string& file);
    static Sprite* create(const std::string& file, Rect rect);
    static Sprite* create(Texture* texture);
    static Sprite* create(Texture* texture, Rect rect);
    static Sprite* createWithFrame(const std::string& name);

    Sprite();
    // May be called again on a living sprite. False, and an empty sprite, when the picture is missing.
    bool init();
    bool init(const std::string& file);
    bool init(const std::string& file, Rect rect);
    bool init(Texture* texture);
    bool init(Texture* texture, Rect rect);
    bool initWithFrame(const std::string& name);

    // In texture pixels, from the top left. The content size follows.
    void setTextureRect(float left, float top, float width, float height);
    const Rect& getTextureRect() const { return m_rect; }
    void setFrame(SpriteFrame* frame);  // null keeps the old picture
    Texture* getTexture() const { return m_texture; }

    // "ShaderPositionTextureColor", the default, or "ShaderPositionTextureGray".
    void setShader(const std::string& key);
    Shader getShader() const { return m_shader; }

    // Only the diamond between the middles of its edges is drawn: half the work for tiles seen from the side.
    void setDiamond(bool on);

    void draw(Renderer& renderer) override;

    // Where the picture lies in the node, and where its corners are in the texture: for those who draw parts.
    const Rect& pictureBox() const { return m_box; }
    Point textureCorner(float x, float y) const;  // parts of the picture, y up

private:
    void show(Texture* texture, Rect rect, Point offset, Size original, bool turned);

    Ptr<Texture> m_texture;
    void trim();

    Rect m_rect, m_box;
    Rect m_drawn;                   // the part of the box in which there is something,
    Point m_drawnLow, m_drawnHigh;  // and its lower left and upper right corner in the texture
    bool m_diamond = false;
    float m_u0 = 0, m_v0 = 0, m_u1 = 0, m_v1 = 0;
    bool m_turned = false;
    Shader m_shader = Shader::Normal;
};

}  // namespace engine
