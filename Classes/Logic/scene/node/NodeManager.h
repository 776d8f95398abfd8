// Makes display nodes by id and level, from their descriptions.
#pragma once

#include <map>
#include <memory>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

class NodeManager {
public:
    static NodeManager* GetInstance();
    // Another one takes over; without it the next call reads the list again. Figures need the one that made
    // them.
    static std::unique_ptr<NodeManager> Exchange(std::unique_ptr<NodeManager> other);

    // Never null for an id of a known kind: the nearest level or relative, else a node that shows nothing.
    INode* GetNode(int id, int level);
    // Soon there will be one: its pictures are read meanwhile.
    void preload(int id, int level);
    // Levels count from 0 here. Answers the nearest one at or below, and which it was; null and -1 for none.
    const NodeInfo* GetNodeInfo(int id, int& level);

    // Another level, or another id, for a node that stays where it is.
    bool UpdateNodeLevel(INode* node, int id, int level, const NodeInfo* old = nullptr);
    bool UpdateNodeId(INode* node, int id, int level);

    // A status whose play lasts longer than this gets shorter frames, for everybody of this figure.
    void FitStatus(const INode* node, int status, float seconds);

    // Reads so many more descriptions ahead; false when all have been read.
    bool CheckNodeTest2(int count);
    int CheckCount() const { return int(m_infos.size()); }
    // Ids and levels, as they may be asked for.
    std::vector<std::pair<int, int>> allNodes() const;

    // Drops the pictures that no node shows any more.
    void ReleaseUnusedTexture();

    // Pictures are drawn smaller than maps show them.
    float scaleBase() const { return m_scaleBase; }
    float inverseScale() const { return 1 / m_scaleBase; }
    // As its description has it; some nodes are larger for a while, as fighters are.
    float usualScale(const INode& node) const;

private:
    NodeManager();
    static int keyOf(int id, int level) { return level * 10'000'000 + id; }
    NodeInfo* find(int id, int& level);
    NodeInfo* prepare(int id, int level);
    static INode* build(const NodeInfo& info);
    void InitMixNode(const NodeInfo& info, INode* node);

    float m_scaleBase = 1;
    int m_depth = 0;  // composites being built within each other
    std::map<int, NodeInfo> m_infos;
    int m_nextCheck = -1;  // key
    bool m_checked = false;
};
