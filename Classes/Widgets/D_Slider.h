// A slider for a number from 0 to 5. Layouts can't contain it.
#pragma once

#include "Classes/Widgets/D_Control.h"

namespace engine {
class Slider;
}

class D_Slider : public D_Control {
public:
    D_Slider();
    bool doesSomething() const override { return true; }

    engine::Slider* slider() const { return m_slider; }

private:
    engine::Slider* m_slider;  // a child, so it lives as long as this control
};
