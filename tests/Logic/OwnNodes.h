// The figures of a test's own descriptions. Those of the town, which may still stand, keep theirs.
#pragma once

#include "Classes/Logic/scene/node/NodeManager.h"

class OwnNodes {
public:
    OwnNodes() = default;
    ~OwnNodes() { NodeManager::Exchange(std::move(m_before)); }
    OwnNodes(const OwnNodes&) = delete;

    // The next figure reads its description again. None may be left.
    static void forget() { NodeManager::Exchange({}); }

private:
    std::unique_ptr<NodeManager> m_before = NodeManager::Exchange({});
};
