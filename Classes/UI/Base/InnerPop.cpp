#include "Classes/UI/Base/InnerPop.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/Base/FormBase.h"

using namespace engine;

namespace {

// In the order in which they opened.
std::vector<InnerPop*>& shownPops() {
    static auto* pops = new std::vector<InnerPop*>;  // never destroyed, since screens use it until the end
    return *pops;
}

}  // namespace

InnerPop::~InnerPop() { std::erase(shownPops(), this); }

void InnerPop::hideAll(const D_Canvas* window) {
    for (InnerPop* pop : std::vector(shownPops()))  // a copy, since `hide` removes the pop-up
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
        const auto tappedBeside = [this] {
            if (isShown()) hide();
        };
        onTap(m_shade, frame, tappedBeside, Silent);
    }
    if (D_Control* close = m_canvas->GetControl("CloseImg")) {
        onTap(close, frame, [this] { hide(); });
        // Takes taps on grey buttons, which would otherwise reach the shade and close the pop-up.
        m_canvas->SetTouchEnable(true);
        m_canvas->SetZoomEnable(false);
    }
    hide();
}

void InnerPop::show() {
    if (!m_canvas) return;
    if (!m_window) shownPops().push_back(this);
    D_Canvas* window = m_canvas->GetMainCanvas();
    m_window = window ? window : m_canvas;  // a pop-up that the layout lacks has no window
    if (m_shade) {
        if (m_disabledLists.empty()) disableLists(window);
        m_shade->setVisible(true);
    }
    m_canvas->setVisible(true);
    playBounce(m_canvas);
}

// Disables the lists below the pop-up, since lists get touches before other controls.
void InnerPop::disableLists(D_Canvas* window) {
    if (!window || window == m_canvas) return;
    for (D_Control* control : window->controls()) {
        if (auto* canvas = dynamic_cast<D_Canvas*>(control)) {
            disableLists(canvas);
        } else if (control->GetType() == CtrlListBox && control->IsEnabled()) {
            control->SetEnabled(false);
            m_disabledLists.emplace_back(control);
        }
    }
}

void InnerPop::showBelow(const D_Control* control) {
    const D_Canvas* window = m_canvas ? m_canvas->GetCanvas() : nullptr;
    if (!window) return;
    const Size own = m_canvas->getContentSize(), its = control->getContentSize();
    const Point lower = window->toLocal(control->toWorld({its.width / 2, 0}));
    const Point upper = window->toLocal(control->toWorld({its.width / 2, its.height}));
    const float rightmost = std::max(0.f, float(window->Width()) - own.width);
    const bool fitsBelow = lower.y >= own.height;
    m_canvas->setPosition(std::clamp(lower.x - own.width / 2, 0.f, rightmost),
                          fitsBelow ? lower.y - own.height : upper.y);
    show();
}

void InnerPop::hide() {
    if (m_window) std::erase(shownPops(), this);
    m_window = nullptr;
    for (const Weak<D_Control>& list : std::exchange(m_disabledLists, {}))
        if (list) list->SetEnabled(true);
    if (m_shade) m_shade->setVisible(false);
    if (m_canvas) m_canvas->setVisible(false);
}

bool InnerPop::isShown() const { return m_canvas && m_canvas->isVisible(); }
