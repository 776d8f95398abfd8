// Turns a label of a layout into a text that can be dragged and paged.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/views/ScrollView.h"

class QZScrollLabel : public D_Canvas {
public:
    // Built on a copy of the label, at its size. Null without a label.
    static QZScrollLabel* create(D_Label* label);
    ~QZScrollLabel() override;

    // Shows the text from its beginning; true when it is taller than the area.
    bool SetText(const std::string& text, bool force = false);
    bool IsScrollable() const { return m_scrollable; }
    // One page towards the end, or back.
    void ScrollStep(bool forward);
    engine::ScrollView* view() const { return m_view; }

    void ReflashFont() override;
    void releaseTexture() override;
    void reloadTexture() override;
    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;

private:
    QZScrollLabel(float width, float height) : D_Canvas(width, height) {}

    engine::Ptr<D_Label> m_label;
    engine::Ptr<engine::ScrollView> m_view;
    bool m_scrollable = false;
};
