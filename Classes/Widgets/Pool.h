// Stores nodes that aren't needed now, to use them again.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Ref.h"

template <class T>
class Pool {
public:
    // Returns the node that was given back first, which has no parent; null if none is free.
    T* take() {
        if (m_free.empty()) return nullptr;
        m_used.push_back(std::move(m_free.front()));
        m_free.erase(m_free.begin());
        return m_used.back();
    }
    // Adds a new node, which is in use from now on, and returns it.
    T* add(T* node) {
        m_used.emplace_back(node);
        return node;
    }
    // Removes the node from its parent. It can be used again if it is from this pool.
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
