#include "engine/actions/Action.h"

namespace engine {

void FiniteAction::step(float dt) {
    m_elapsed += dt;
    float duration = getDuration();
    float t = m_elapsed < duration ? m_elapsed / duration : 1;
    m_done = t >= 1;
    update(t);
}

}  // namespace engine
