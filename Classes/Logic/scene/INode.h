// A display node as the model records know it: it shows one record, and the two point at each other. The
// nodes themselves aren't built yet.
#pragma once

#include "engine/base/Ref.h"

class NodeData;

class INode : public engine::Ref {
public:
    // Null once the record is gone; the node itself stays until its map removes it.
    void SetData(NodeData* data) { m_data = data; }
    NodeData* GetData() const { return m_data; }

private:
    NodeData* m_data = nullptr;
};
