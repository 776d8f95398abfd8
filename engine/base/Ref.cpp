#include "engine/base/Ref.h"

#include <climits>
#include <vector>

namespace engine {

namespace {
std::vector<Ref*>& pool() {
    static auto* objects = new std::vector<Ref*>;  // never destroyed: singletons may release things at exit
    return *objects;
}
}  // namespace

Ref::~Ref() {
    if (!m_link) return;
    m_link->target = nullptr;
    drop(m_link);
}

void Ref::release() {
    if (--m_count != 0) return;
    // From here on a Weak that points to the object is null, and a retain and release inside its destructor
    // does not destroy it again.
    if (m_link) m_link->target = nullptr;
    m_count = INT_MIN / 2;
    delete this;
}

Ref* Ref::autorelease() {
    pool().push_back(this);
    return this;
}

void Ref::update(float) {}

detail::WeakLink* Ref::link() {
    if (!m_link) m_link = new detail::WeakLink{this, 1};
    return m_link;
}

void Ref::drop(detail::WeakLink* link) {
    if (--link->holders == 0) delete link;
}

void emptyPool() {
    // Destructors may give more objects to the pool; these are released in the next round of the loop.
    std::vector<Ref*> objects;
    while (!pool().empty()) {
        objects.clear();
        objects.swap(pool());
        for (Ref* object : objects) object->release();
    }
}

}  // namespace engine
