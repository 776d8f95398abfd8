// Nodes made of other nodes.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

// A composite: several parts that play and move as one node.
class MixNode : public INode {
public:
    using INode::addChild;
    void addChild(engine::Node* child) override;  // adds it as a part
    void removePart(engine::Node* child);
    // Replaces a part by another node, which the caller has to play.
    void replacePart(INode* old, INode* part);
    void CustomAddNode(engine::Node* node, int z, int tag) override { engine::Node::addChild(node, z, tag); }
    engine::Size getContentSize() const override;

    void Play(int status) override;
    void Play(int status, float duration) override;
    void Play(int status, float duration, bool loop) override;
    void PlayAndStop(int status, int frame, bool loop) override;
    void stop() override;
    void stopAt(int frame) override;
    float MoveTo(float speedFactor, float x, float y) override;
    void ResumeActions() override;
    void RunFlashing() override;
    void StopFlashing() override;

    bool NodeTouched(engine::Point point) override;
    engine::Point GetTipPoint() override;
    bool GetAttackPoint(int& x, int& y) override;
    const std::vector<INode*>* GetNodeList() override { return &m_parts; }

private:
    template <class F>
    void each(F&& f);
    void playAll(int status, const std::function<void(INode*)>& play);
    void measure();
    bool partEnded(INode* part);
    bool partArrived(INode* part);

    std::vector<INode*> m_parts;      // also children
    std::vector<INode*> m_reporting;  // all parts except pictures, which never report the end of a play
    int m_finished = 0;
    bool m_decided = false;  // whether the part that decides `flightMode` was added
    // The box around the parts. It never becomes smaller.
    struct Box {
        static constexpr int NotMeasured = 999'999;
        bool isMeasured() const { return left != NotMeasured; }
        int left = NotMeasured, right = 0, top = 0, bottom = 9999;
    } m_box;
};

// Offsets of tips from their usual position above composites, from "xml/act/NodePointInfo.xml".
class NodePointMgr {
public:
    static NodePointMgr* GetInstance();
    engine::Point GetTipPoint(int node) const;

private:
    NodePointMgr();
    std::map<int, Point16> m_points;
};

// A node whose statuses can be shown by nodes of different types.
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
    void SetCurNode(int status);
    INode* inner(int kind);

    INode* m_current = nullptr;
    std::vector<INode*> m_shown;                // contains only `m_current`, for the animator
    std::map<int, engine::Ptr<INode>> m_inner;  // by `NodeType`, to be used again
};

// Shows several nodes at random points around its position: one at once, and the others after a delay.
class MixActionNode : public INode {
public:
    void Play(int status) override { Play(status, 0, true); }
    void Play(int status, float) override { Play(status, 0, true); }
    void Play(int status, float duration, bool loop) override;
    void stop() override;
    void PlayEndCallback() override { reportPlayStop(); }

private:
    void spawn(float dt);
    bool childEnded(INode* child);

    struct Item {
        int node;
        float delay;
        int x, y;
    };
    std::vector<Item> m_waiting;
    int m_pending = 0;
    float m_elapsed = 0, m_duration = 0;
    bool m_loop = true;
};
