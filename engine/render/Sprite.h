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
    const Rect& getRect() const { return m_rect; }  // from the top left; its size is that before turning
    Point getOffset() const { return m_offset; }    // from the whole picture's centre to the trimmed one's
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
    // Always return a sprite, which is empty if the picture is missing. `name`: of a frame in `SheetCache`.
    static Sprite* create();
    static Sprite* create(const std::string& file);
    static Sprite* create(const std::string& file, Rect rect);
    static Sprite* create(Texture* texture);
    static Sprite* create(Texture* texture, Rect rect);
    static Sprite* createWithFrame(const std::string& name);

    Sprite();
    // Show another picture; the first function shows none. If the picture is missing, they return false and
    // leave the sprite empty.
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

    // Draws only the diamond between the middles of the picture's edges: half the work for map tiles of that
    // shape.
    void setDiamond(bool on);

    void draw(Renderer& renderer) override;

    // The picture's box in the node, and positions in the texture: for classes that draw it in their own way.
    const Rect& pictureBox() const { return m_box; }
    Point textureCorner(float x, float y) const;  // x and y are parts of the picture, y up

private:
    void show(Texture* texture, Rect rect);  // shows a part that wasn't trimmed
    void show(Texture* texture, Rect rect, Point offset, Size original, bool turned);
    void trim();  // computes `m_drawn`

    Ptr<Texture> m_texture;
    // `m_rect`: the shown part of the texture, in the texture's pixels. `m_box`: where that part is in the
    // node.
    Rect m_rect, m_box;
    Rect m_drawn;  // the part of `m_box` that is drawn: without transparent edges, if these are known
    Point m_drawnLow, m_drawnHigh;  // texture positions of its lower left and upper right corner
    bool m_diamond = false;
    // The edges of the shown part, from 0 to 1 across the whole texture: left, top, right and bottom.
    float m_u0 = 0, m_v0 = 0, m_u1 = 0, m_v1 = 0;
    bool m_turned = false;
    Shader m_shader = Shader::Normal;
};

}  // namespace engine
