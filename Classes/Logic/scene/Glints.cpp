#include "Classes/Logic/scene/Glints.h"

#include <algorithm>
#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr float ShineSeconds = 0.96f, RestSeconds = 0.8f;

// Lets one star after the other shine, with a rest between them.
class Turns : public Ref {
public:
    void join(INode* star) {
        star->setVisible(false);
        m_stars.emplace_back(star);
        Scheduler::schedule(bind(this, &Turns::pass));
    }
    bool isShining(const INode* star) const {
        return star && star->isVisible() &&
               std::ranges::find(m_stars, star, &Weak<INode>::get) != m_stars.end();
    }

private:
    void pass(float dt) {
        std::erase_if(m_stars, [](const Weak<INode>& star) { return !star; });
        if (m_stars.empty()) return Scheduler::unschedule(bind(this, &Turns::pass));
        if ((m_left -= dt) > 0) return;
        m_left = m_shines ? RestSeconds : ShineSeconds;
        for (const Weak<INode>& star : m_stars) star->setVisible(false);
        if (std::exchange(m_shines, false)) return;
        // The first visible star shines, and is then moved to the end of the list.
        const auto next = std::ranges::find_if(m_stars, [](const Weak<INode>& star) {
            return star->isEntered() && star->getParent()->isVisibleInTree();
        });
        if (next == m_stars.end()) return;
        m_shines = true;
        (*next)->setVisible(true);
        (*next)->Replay((*next)->GetStatus());
        std::rotate(next, next + 1, m_stars.end());
    }

    std::vector<Weak<INode>> m_stars;
    float m_left = 0;       // seconds until a star begins or ends to shine
    bool m_shines = false;  // whether a star shines now
};

Turns& turns() {
    static auto* turns = new Turns;
    return *turns;
}

}  // namespace

bool Glints::isShining(const INode* star) { return turns().isShining(star); }

void Glints::add(INode* star, const Node* on, bool repeats) {
    if (repeats) turns().join(star);
    // `inCorner`: distance from the corner; `ofControl`: largest size. Both are parts of the control's
    // shorter side. `most`: largest size on the screen. `starSize`: the size of the star's picture.
    constexpr float inCorner = 0.3f, ofControl = 0.5f, most = 44, starSize = 44;
    const Size size = on->getContentSize();
    const float side = std::min(size.width, size.height);
    if (side <= 1) return;
    const Point corner{side * inCorner, size.height - side * inCorner};
    star->setPosition(star->getParent()->toLocal(on->toWorld(corner)));
    star->setScale(std::min({star->getScaleX(), side * ofControl / starSize, uiScaled(most) / starSize}));
}
