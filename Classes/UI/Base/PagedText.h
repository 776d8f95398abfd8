// A long text that can be dragged, with two arrows that page through it. Made from a label of the layout,
// which stays hidden behind it.
#pragma once

#include "Classes/Widgets/QZScrollLabel.h"

class PagedText : public engine::Ref {
public:
    // The arrows are found beside the label.
    void attach(D_Canvas* canvas, const std::string& label, const std::string& name, const std::string& up,
                const std::string& down);
    void SetText(const std::string& text);

private:
    engine::Ptr<D_Label> m_model;  // its place and alignment are those of the language
    engine::Ptr<QZScrollLabel> m_text;
    engine::Ptr<D_Control> m_up, m_down;
};
