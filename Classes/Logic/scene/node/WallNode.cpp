#include "Classes/Logic/scene/node/WallNode.h"

#include <algorithm>

using engine::Ptr;

void WallNode::AddWall(INode* piece) { m_walls.emplace_back(piece); }

void WallNode::Reorder() {
    if (m_walls.empty()) return;
    std::sort(m_walls.begin(), m_walls.end(), [](const Ptr<INode>& a, const Ptr<INode>& b) {
        return a->column + a->row < b->column + b->row;
    });
    INode* first = m_walls.front();
    m_vertical = first->row != m_walls.back()->row;
    // The pieces become children, whose positions are scaled with this node.
    if (m_walls.size() > 1) m_step = (m_walls[1]->getPosition() - first->getPosition()) * (1 / getScale());
    column = first->column;
    row = first->row;
    setPosition(first->getPosition());
    if (first->GetNodeInfo()) m_own.base = first->GetNodeInfo()->base;
    m_own.Type = NodeType::Composite;
    setFootprint();
    SetNode(&m_own);
    for (INode* piece : m_walls) {
        piece->remove();
        piece->setScale(piece->getScaleX() / getScaleX(), piece->getScaleY() / getScaleY());
        addChild(piece);
    }
    layOut();
}

void WallNode::setFootprint() {
    NodeBaseInfo& base = m_own.base;
    const auto length = uint8_t(Pitch * m_walls.size());
    base.baseWidth = base.fullWidth = m_vertical ? Pitch : length;
    base.baseHeight = base.fullHeight = m_vertical ? length : Pitch;
}

// Arranges the pieces; lower ones are drawn over higher ones.
void WallNode::layOut() {
    for (size_t i = 0; i < m_walls.size(); ++i) {
        m_walls[i]->setPosition(m_step * float(i));
        reorder(m_walls[i], int(i));
    }
}

void WallNode::SetCenterNode(const INode* piece) {
    const auto found = std::find(m_walls.begin(), m_walls.end(), piece);
    if (found != m_walls.end()) m_centre = int(found - m_walls.begin());
}

// The piece in the centre stays where it is. The right end of a line becomes its upper end, so that the order
// of the pieces is reversed; the upper end becomes the left one, and the order stays.
void WallNode::Rotate() {
    const int after = int(m_walls.size()) - 1 - m_centre;
    if (m_vertical) {
        column = int8_t(column - Pitch * m_centre);
        row = int8_t(row + Pitch * m_centre);
    } else {
        column = int8_t(column + Pitch * m_centre);
        row = int8_t(row - Pitch * after);
        m_centre = after;
        std::reverse(m_walls.begin(), m_walls.end());
    }
    m_vertical = !m_vertical;
    m_step.x = -m_step.x;  // columns and rows both lead down the screen, but to opposite sides
    setFootprint();
    layOut();
    // How each further piece is joined to the piece before it.
    const Look joined = m_vertical ? JoinedUp : JoinedLeft;
    for (const auto& piece : m_walls) piece->Play(piece == m_walls.front() ? Alone : joined);
}

void WallNode::placePieces() {
    for (size_t i = 0; i < m_walls.size(); ++i) {
        const int along = Pitch * int(i);
        m_walls[i]->column = int8_t(column + (m_vertical ? 0 : along));
        m_walls[i]->row = int8_t(row + (m_vertical ? along : 0));
    }
}

std::vector<Ptr<INode>> WallNode::takeApart() {
    for (INode* piece : m_walls) {
        removePart(piece);
        piece->setScale(piece->getScaleX() * getScaleX(), piece->getScaleY() * getScaleY());
    }
    return std::exchange(m_walls, {});
}
