// A table with a value for each node, for as long as the node lives.
#pragma once

#include <unordered_map>
#include <vector>

#include "Classes/Logic/Object/INode.h"

template <class T>
class NodeTable {
public:
    // Null for a node that isn't in the table.
    T* find(const INode* node) {
        auto entry = m_entries.find(node);
        if (entry == m_entries.end()) return nullptr;
        if (entry->second.node) return &entry->second.value;
        m_entries.erase(entry);  // the entry's node was deleted, and the new node has its address
        return nullptr;
    }
    // Returns the node's value. If the node isn't in the table, first adds it with an empty value.
    T& operator[](INode* node) {
        if (T* value = find(node)) return *value;
        return m_entries.emplace(node, Entry{node, T()}).first->second.value;
    }
    // Removes the node's value and returns it; an empty value if there is none.
    T take(const INode* node) {
        T* found = find(node);
        T value = found ? std::move(*found) : T();
        m_entries.erase(node);
        return value;
    }
    void erase(const INode* node) { m_entries.erase(node); }
    void clear() { m_entries.clear(); }
    // Calls `f` for each value. `f` must not change the table.
    template <class F>
    void each(F&& f) {
        for (auto& [key, entry] : m_entries)
            if (entry.node) f(entry.value);
    }
    // Returns all nodes, for loops that may change the table.
    std::vector<engine::Ptr<INode>> nodes() const {
        std::vector<engine::Ptr<INode>> all;
        for (const auto& [key, entry] : m_entries)
            if (entry.node) all.emplace_back(entry.node.get());
        return all;
    }

private:
    struct Entry {
        engine::Weak<INode> node;
        T value;
    };
    std::unordered_map<const INode*, Entry> m_entries;
};
