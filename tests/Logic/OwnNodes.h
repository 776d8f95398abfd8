// For tests that describe nodes of their own.
#pragma once

#include <memory>
#include <string>

#include "Classes/Logic/scene/node/NodeManager.h"

// While this object exists, the game uses the test's descriptions of nodes. The game's own descriptions are
// restored at the end, since nodes of the town may still use them.
class OwnNodes {
public:
    OwnNodes() = default;
    ~OwnNodes() { NodeManager::Exchange(std::move(m_before)); }
    OwnNodes(const OwnNodes&) = delete;

    // Forgets the loaded descriptions, so that the next node reads its own again. No node may be left.
    static void forget() { NodeManager::Exchange({}); }

private:
    std::unique_ptr<NodeManager> m_before = NodeManager::Exchange({});
};

// Returns the bytes of these values, one after the other, as in a binary description.
template <class... T>
std::string bytes(T... values) {
    std::string all;
    (all.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return all;
}
