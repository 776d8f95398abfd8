// Makes nodes by id and level from their descriptions.
#pragma once

#include <map>
#include <memory>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

class NodeManager {
public:
    static NodeManager* GetInstance();
    // Replaces the instance and returns the old one. With null, the next `GetInstance` reads the list again.
    // Nodes need the manager that made them.
    static std::unique_ptr<NodeManager> Exchange(std::unique_ptr<NodeManager> other);

    // Makes a node. If the id or level is missing, it takes the nearest lower level or a related figure, else
    // a node that shows nothing. Null only for unknown types.
    INode* GetNode(int id, int level = 1);
    // Preloads the pictures of a node that will soon be made.
    void preload(int id, int level = 1);
    // Returns the description of the nearest level at or below `level`, which counts from 0 here, and sets
    // `level` to it; null and -1 if there is none.
    const NodeInfo* GetNodeInfo(int id, int& level);

    // Change a node to another level or another id. It stays where it is. `UpdateNodeLevel` returns false if
    // nothing has changed. `old`: compared with the new description instead of the node's present one.
    bool UpdateNodeLevel(INode* node, int id, int level, const NodeInfo* old = nullptr);
    bool UpdateNodeId(INode* node, int id, int level);

    // If an animation is longer than `seconds`, it is made faster, for all nodes with the same id and level.
    void FitStatus(const INode* node, int status, float seconds);

    // Goes on to the next `count` descriptions while the game loads, and reads them, except those of nodes
    // that are rarely shown. False when none is left.
    bool CheckNodeTest2(int count);
    int CheckCount() const { return int(m_infos.size()); }
    // Returns all ids with their levels, as `GetNode` takes them.
    std::vector<std::pair<int, int>> allNodes() const;

    // Frees the pictures of statuses that no node shows.
    void ReleaseUnusedTexture();

    // Pictures are smaller in their files than on maps: the factor, and its inverse.
    float scaleBase() const { return m_scaleBase; }
    float inverseScale() const { return 1 / m_scaleBase; }
    // Returns a node's scale by its description. In battles, fighters have another one.
    float usualScale(const INode& node) const;

private:
    NodeManager();
    static int keyOf(int id, int level) { return level * 10'000'000 + id; }
    NodeInfo* find(int id, int& level);
    NodeInfo* prepare(int id, int level);
    void InitMixNode(const NodeInfo& info, INode* node);

    float m_scaleBase = 1;
    int m_depth = 0;  // how many composites are being built inside each other
    std::map<int, NodeInfo> m_infos;
    int m_nextCheck = -1;  // key of the last description that `CheckNodeTest2` has reached
    bool m_checked = false;
};
