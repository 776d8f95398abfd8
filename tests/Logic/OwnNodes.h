// Lets a test load its own descriptions of nodes. The game's descriptions are restored at the end, since
// nodes of the town may still use them.
#pragma once

#include "Classes/Logic/scene/node/NodeManager.h"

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
