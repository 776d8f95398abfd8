#include "Classes/UI/Base/InnerPop.h"

#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/D_Canvas.h"

using namespace engine;

void InnerPop::attach(BaseFrame* frame, const std::string& canvas, const std::string& shade) {
    m_canvas = frame->get<D_Canvas>(canvas);
    if (!shade.empty()) {
        m_shade = frame->get(shade);
        onTap(
            m_shade, frame, [this] { hide(); }, Silent);
    }
    if (D_Control* close = m_canvas->GetControl("CloseImg")) onTap(close, frame, [this] { hide(); });
    hide();
}

void InnerPop::show() {
    if (m_shade) m_shade->setVisible(true);
    m_canvas->setVisible(true);
    playBounce(m_canvas);
}

void InnerPop::showBelow(const D_Control* control) {
    const D_Canvas* window = m_canvas->GetCanvas();
    if (!window) return;
    const Size size = m_canvas->getContentSize(), over = control->getContentSize();
    const Point low = window->toLocal(control->toWorld({over.width / 2, 0}));
    const Point high = window->toLocal(control->toWorld({over.width / 2, over.height}));
    const float right = std::max(0.f, float(window->Width()) - size.width);
    m_canvas->setPosition(std::clamp(low.x - size.width / 2, 0.f, right),
                          low.y >= size.height ? low.y - size.height : high.y);
    show();
}

void InnerPop::hide() {
    if (m_shade) m_shade->setVisible(false);
    m_canvas->setVisible(false);
}

bool InnerPop::isShown() const { return m_canvas && m_canvas->isVisible(); }
