// A node whose statuses can be shown by nodes of different types.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Object/INode.h"

class DataNode : public INode {
public:
    void Play(int status) override;
    void PlayAndStop(int status, int frame, bool loop) override;
    void stop() override;
    void stopAt(int frame) override;
    float MoveTo(float speedFactor, float x, float y) override;
    bool IsMoving() const override { return m_current && m_current->IsMoving(); }
    bool NodeTouched(engine::Point point) override { return m_current && m_current->NodeTouched(point); }
    void MoveEndCallback() override { reportMoveEnd(); }
    void ResumeActions() override;
    void RunFlashing() override;
    void StopFlashing() override;
    engine::Size getContentSize() const override;
    engine::Sprite* GetTextureBase() override { return m_current ? m_current->GetTextureBase() : nullptr; }
    const std::vector<INode*>* GetNodeList() override { return &m_shown; }

private:
    // Shows the node for this status in place of the one that is shown now.
    void SetCurNode(int status);
    // Returns the node for statuses of this `NodeType`, and makes it if needed.
    INode* inner(int type);

    INode* m_current = nullptr;   // the node that is shown, a child; null: nothing was played yet
    std::vector<INode*> m_shown;  // contains only `m_current`, for the animator
    std::map<int, engine::Ptr<INode>> m_inner;  // by `NodeType`, to be used again
};
