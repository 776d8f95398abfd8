// A composite: several nodes, its parts, that play and move as one.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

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
    void each(F&& f);  // calls `f` for each part
    void playAll(int status, const std::function<void(INode*)>& play);
    // Called with each new part. Some parts decide how the composite flies to a target.
    void takeFlightMode(const INode& part);
    void measure();  // widens `m_box`, so that it contains all parts
    bool partEnded(INode* part);
    bool partArrived(INode* part);

    std::vector<INode*> m_parts;      // also children
    std::vector<INode*> m_reporting;  // all parts except pictures, which never report the end of a play
    int m_finished = 0;               // how many parts in `m_reporting` have reported the end
    bool m_hasDecider = false;        // whether a part has decided how the composite flies
    // The box around the parts. It never becomes smaller. Before it is measured, its left and bottom are
    // larger than those of any part.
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
    engine::Point GetTipPoint(int node) const;  // (0, 0) for nodes without an offset

private:
    NodePointMgr();
    std::map<int, Point16> m_points;  // offsets of tips, by the node's id
};
