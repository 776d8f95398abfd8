// Turns a label of a layout into a text that can be scrolled.
#pragma once

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/ScrollCanvas.h"

class QZScrollLabel : public ScrollCanvas {
public:
    // Built on a copy of the label, at its size. Null without a label.
    static QZScrollLabel* create(D_Label* label);
    ~QZScrollLabel() override;

    // Takes over the label's position and horizontal alignment.
    void follow(const D_Label& label);
    // Shows the text from its beginning; true when it is taller than the area.
    bool SetText(const std::string& text, bool force = false);
    engine::ScrollView* view() const { return m_view; }

    void ReflashFont() override;
    void releaseTexture() override;
    void reloadTexture() override;

private:
    QZScrollLabel(float width, float height) : ScrollCanvas(width, height, CtrlCanvas) {}

    engine::Ptr<D_Label> m_label;
    bool m_isInMiddle = false;  // a text that is lower than the area is centred in it
};
