// Text from outline fonts, in any script and direction.
#pragma once

#include <string>

#include "engine/render/TintedNode.h"

namespace engine {

struct TextLayout;

// The content size is right directly after any setter, shown or not.
class Label : public TintedNode {
public:
    // "Arial" stands for our font set, which has glyphs for every language.
    static Label* create(const std::string& text, const std::string& font, float size);
    Label();
    ~Label() override;
    bool init(const std::string& text, const std::string& font, float size);

    virtual void setText(const std::string& text);
    const std::string& getText() { return m_text; }
    void setFontSize(float size);

    // (0, 0): free; (w, 0): wrapped at w, as wide as the widest line; (w, h): exactly that box.
    void setDimensions(Size dimensions);
    void setAlignment(int horizontal);        // 0 left, 1 centre, 2 right
    void setVerticalAlignment(int vertical);  // 0 top, 1 centre, 2 bottom

    using TintedNode::draw;
    void draw(Renderer& renderer) override;

protected:
    // What is drawn and measured; getText() stays as it was set.
    virtual std::string shownText() { return m_text; }
    void layOut();

private:
    std::string m_text;
    float m_fontSize = 20;
    Size m_dimensions;
    int m_alignment = 0, m_verticalAlignment = 0;
    std::unique_ptr<TextLayout> m_layout;
};

}  // namespace engine
