// Since when something has been there for the player. Who is gone for a moment, as a button is while the servers
// answer, hasn't been away.
#pragma once

#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"

class Presence {
public:
    void note(bool isThere) {
        if (isThere == m_isThere) return;
        m_isThere = isThere;
        const double now = engine::Time::now();
        if (!isThere)
            m_left = now;
        else if (now - m_left >= 1000 * engine::Glance)
            m_since = now;
    }
    // What is there now is other than before.
    void renew() { m_since = engine::Time::now(); }
    double since() const { return m_since; }

private:
    bool m_isThere = false;
    double m_since = 0, m_left = -1e9;
};
