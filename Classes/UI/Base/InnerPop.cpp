#include "Classes/UI/Base/InnerPop.h"

#include "Classes/UI/Base/FormBase.h"

using namespace engine;

namespace {

std::vector<InnerPop*>& shownPops() {
    static auto* pops = new std::vector<InnerPop*>;  // never destroyed, since screens use it until the end
    return *pops;
}

}  // namespace

InnerPop::~InnerPop() { std::erase(shownPops(), this); }

void InnerPop::hideAll(const D_Canvas* window) {
    const std::vector<InnerPop*> pops = shownPops();
    for (InnerPop* pop : pops)
        if (pop->m_window == window) pop->hide();
}

bool InnerPop::hideLast(const D_Canvas* window) {
    const auto& pops = shownPops();
    const auto last = std::find_if(pops.rbegin(), pops.rend(),
                                   [=](InnerPop* pop) { return pop->m_window == window && pop->isShown(); });
    if (last == pops.rend()) return false;
    (*last)->hide();
    return true;
}

void InnerPop::attach(BaseFrame* frame, const std::string& canvas, const std::string& shade) {
    m_canvas = frame->get<D_Canvas>(canvas);
    if (!shade.empty()) {
        m_shade = frame->get(shade);
        // Several pop-ups can use the same shade; only the one that is shown reacts.
        const auto beside = [this] {
            if (isShown()) hide();
        };
        onTap(m_shade, frame, beside, Silent);
    }
    if (D_Control* close = m_canvas->GetControl("CloseImg")) onTap(close, frame, [this] { hide(); });
    hide();
}

void InnerPop::show() {
    if (!m_canvas) return;
    const D_Canvas* window = m_canvas->GetMainCanvas();
    if (!std::exchange(m_window, window ? window : m_canvas)) shownPops().push_back(this);
    if (m_shade && m_resting.empty()) rest(m_canvas->GetMainCanvas());
    if (m_shade) m_shade->setVisible(true);
    m_canvas->setVisible(true);
    playBounce(m_canvas);
}

// Disables the lists below the pop-up, since lists get touches before other controls.
void InnerPop::rest(D_Canvas* window) {
    if (!window || window == m_canvas) return;
    for (D_Control* control : window->controls()) {
        if (auto* canvas = dynamic_cast<D_Canvas*>(control)) {
            rest(canvas);
        } else if (control->GetType() == CtrlListBox && control->IsEnabled()) {
            control->SetEnabled(false);
            m_resting.emplace_back(control);
        }
    }
}

void InnerPop::showBelow(const D_Control* control) {
    const D_Canvas* window = m_canvas ? m_canvas->GetCanvas() : nullptr;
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
    if (std::exchange(m_window, nullptr)) std::erase(shownPops(), this);
    for (const Weak<D_Control>& list : std::exchange(m_resting, {}))
        if (list) list->SetEnabled(true);
    if (m_shade) m_shade->setVisible(false);
    if (m_canvas) m_canvas->setVisible(false);
}

bool InnerPop::isShown() const { return m_canvas && m_canvas->isVisible(); }
