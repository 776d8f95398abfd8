// A long text that can be dragged, with two arrows that move it by a page: the one that points up moves it
// up, so that the next page appears. Made from a label of the layout, which stays hidden behind it.
#pragma once

#include "Classes/Widgets/QZScrollLabel.h"

class PagedText : public engine::Ref {
public:
    ~PagedText() override;

    struct Names {
        std::string label, text;                             // the layout's label, and the new text
        std::string up = "UpSignImg", down = "DownSignImg";  // the arrows
    };
    // Label and arrows are controls of `canvas`, to which the new text is added.
    void attach(D_Canvas* canvas, const Names& names);
    void SetText(const std::string& text);

private:
    engine::Ptr<D_Label> m_model;  // the layout's label; its position and alignment depend on the language
    engine::Ptr<QZScrollLabel> m_text;
    engine::Ptr<D_Control> m_up, m_down;
};
