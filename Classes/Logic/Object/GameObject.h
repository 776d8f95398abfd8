// The base of all objects on a map that matter to the rules: a kind, an id, a cell, and a node that shows the
// object.
#pragma once

#include <cstdint>

#include "Classes/Logic/Object/INode.h"
#include "engine/base/Ref.h"

// What a node shows. `INode::SetData` connects the two.
class NodeData {
public:
    // Null until a scene sets a node, and after the node was deleted.
    INode* GetNode() const { return m_node; }
    void SetNode(INode* node) { m_node = node; }

protected:
    ~NodeData() = default;

private:
    engine::Weak<INode> m_node;
};

enum E_GameObjectType : int32_t {
    ObjectCorpse = 0,
    ObjectCreature = 1,
    ObjectBuilding = 2,
    ObjectSoldier = 3,
    ObjectHero = 4,
    ObjectMagic = 5,
    ObjectSandTableField = 7,
    ObjectUnchartedField = 8,
    ObjectGoblin = 9,
};

// Created and deleted by `GameObjectManager`, except the fields of the sand table and of the uncharted lands.
class GameObject : public NodeData {
public:
    GameObject(const GameObject&) = delete;
    GameObject& operator=(const GameObject&) = delete;
    // The node stays on the map, without an object.
    virtual ~GameObject();

    // The object's kind: its row in the tables.
    virtual void SetBaseID(uint16_t id) { m_baseId = id; }
    virtual uint8_t GetSkinMarkID() const { return 1; }  // 1 is `PlainLook`, since only buildings have skins

    E_GameObjectType GetType() const { return m_type; }
    uint16_t GetBaseID() const { return m_baseId; }
    // Unique among the buildings or heroes of an owner. Soldiers of a town have the id of their barracks.
    int32_t GetID() const { return m_id; }
    void SetID(int32_t id) { m_id = id; }

    uint16_t GetX() const { return m_x; }
    uint16_t GetY() const { return m_y; }
    void SetPos(uint16_t x, uint16_t y) { m_x = x, m_y = y; }

protected:
    explicit GameObject(E_GameObjectType type) : m_type(type) {}

private:
    E_GameObjectType m_type;
    uint16_t m_baseId = 0;
    int32_t m_id = 0;
    uint16_t m_x = 0, m_y = 0;
};

// A spell cast on the map.
class Magic : public GameObject {
public:
    Magic() : GameObject(ObjectMagic) {}
    int level = 0;
};

class Corpse : public GameObject {
public:
    Corpse() : GameObject(ObjectCorpse) {}
};
