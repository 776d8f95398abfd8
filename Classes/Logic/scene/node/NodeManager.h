// Makes nodes by id and level from their descriptions.
#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

class NodeManager {
public:
    static NodeManager* GetInstance();
    // Replaces the instance and returns the old one. With null, the next `GetInstance` reads the list again.
    // Nodes need the manager that made them.
    static std::unique_ptr<NodeManager> Exchange(std::unique_ptr<NodeManager> other);

    // In all functions except `GetNodeInfo`, levels count from 1.

    // Makes a node. If the id or level is missing, it takes the nearest lower level or a related figure, else
    // a node that shows nothing. Null only for unknown types.
    INode* GetNode(int id, int level = 1);
    // Preloads the pictures of a node that will soon be made.
    void preload(int id, int level = 1);
    // Returns the description of the nearest level at or below `level`, and sets `level` to the level found.
    // If there is none, returns null and sets `level` to -1. Here, levels count from 0.
    const NodeInfo* GetNodeInfo(int id, int& level);

    // Change a node to another level or another id. The node stays where it is. Both return false if nothing
    // has changed. `old`: the description that counts as the node's present one; null: its own.
    bool UpdateNodeLevel(INode* node, int id, int level, const NodeInfo* old = nullptr);
    bool UpdateNodeId(INode* node, int id, int level);

    // If an animation is longer than `seconds`, it is made faster, for all nodes with the same id and level.
    void FitStatus(const INode* node, int status, float seconds);

    // Called again and again while the game loads: goes on to the next `count` descriptions and reads them,
    // except those of nodes that are rarely shown. False when none is left.
    bool CheckNodeTest2(int count);
    int CheckCount() const { return int(m_infos.size()); }  // how many descriptions there are
    // Returns all ids with their levels, as `GetNode` takes them.
    std::vector<std::pair<int, int>> allNodes() const;

    // Frees the pictures of statuses that no node shows.
    void ReleaseUnusedTexture();

    // The factor by which pictures are enlarged on maps, and its inverse.
    float scaleBase() const { return m_scaleBase; }
    float inverseScale() const { return 1 / m_scaleBase; }
    // Returns the scale that the node's description gives it. In battles, fighters have another one.
    float usualScale(const INode& node) const;

private:
    NodeManager();
    static int keyOf(int id, int level) { return level * 10'000'000 + id; }  // the level counts from 0
    NodeInfo* find(int id, int& level);  // as `GetNodeInfo`, but doesn't read the description's file
    // Returns the description from which `GetNode` makes a node, and preloads its pictures. Null if neither
    // the id nor a related one exists.
    NodeInfo* prepare(int id, int level);
    void InitMixNode(const NodeInfo& info, INode* node);  // adds the parts of a composite

    float m_scaleBase = 1;
    int m_depth = 0;                  // how many composites are being built inside each other
    std::map<int, NodeInfo> m_infos;  // by `keyOf`
    int m_lastChecked = -1;           // key of the last description that `CheckNodeTest2` has reached
    bool m_allChecked = false;
};
