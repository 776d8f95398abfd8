#include "Classes/Widgets/D_Slider.h"

#include "engine/views/Slider.h"

D_Slider::D_Slider()
    : D_Control(CtrlPlain),
      m_slider(engine::Slider::create("ui/base/sliderTrack.png", "ui/base/sliderProgress.png",
                                      "ui/base/sliderThumb.png")) {
    m_slider->setRange(0, 5);
    m_slider->setTag(1);  // for `findChild`
    setContentSize(m_slider->getContentSize());
    addChild(m_slider);
}
