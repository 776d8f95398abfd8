// Turns a label of a layout into a text that can be scrolled.
#pragma once

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/ScrollCanvas.h"

class QZScrollLabel : public ScrollCanvas {
public:
    // Built on a copy of the label, at its size. Null without a label.
    static QZScrollLabel* create(D_Label* label);
    ~QZScrollLabel() override;

    // Takes over the label's position and horizontal alignment, which depend on the language.
    void follow(const D_Label& label);
    // Shows the text from its beginning. Returns whether it is taller than the area. `force` is that of
    // `D_Label::SetText`.
    bool SetText(const std::string& text, bool force = false);
    engine::ScrollView* view() const { return m_view; }

    void ReflashFont() override;
    void releaseTexture() override;
    void reloadTexture() override;

private:
    QZScrollLabel(float width, float height) : ScrollCanvas(width, height, CtrlCanvas) {}

    engine::Ptr<D_Label> m_label;  // a copy of the layout's label, inside the view
    bool m_isInMiddle = false;     // whether the layout centres the text vertically
};
