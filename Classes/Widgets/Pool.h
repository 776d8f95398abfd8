// Nodes that wait to be used again.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Ref.h"

template <class T>
class Pool {
public:
    // The one that has waited longest, off its parent; null when none is free.
    T* take() {
        if (m_free.empty()) return nullptr;
        m_used.push_back(std::move(m_free.front()));
        m_free.erase(m_free.begin());
        m_used.back()->remove();
        return m_used.back();
    }
    T* add(T* fresh) {
        m_used.emplace_back(fresh);
        return fresh;
    }
    // A stranger only leaves its parent.
    void giveBack(T* node) {
        if (!node) return;
        auto at = std::find(m_used.begin(), m_used.end(), node);
        if (at != m_used.end()) {
            m_free.push_back(std::move(*at));
            m_used.erase(at);
        }
        node->remove();
    }

private:
    std::vector<engine::Ptr<T>> m_free, m_used;
};
