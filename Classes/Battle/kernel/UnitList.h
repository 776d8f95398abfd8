// Loops over lists of units that may grow meanwhile: a hero who strikes may summon others. Units that join
// are reached in the same loop. Results of battles depend on it.
#pragma once

#include <cstddef>
#include <map>
#include <vector>

namespace battle {

// for (CBaseSoldier* unit : inOrder(list)) …
template <class T>
class inOrder {
public:
    explicit inOrder(const std::vector<T>& list) : m_list(list) {}

    struct End {};
    class Iterator {
    public:
        explicit Iterator(const std::vector<T>& list) : m_list(list) {}
        T operator*() const { return m_list[m_at]; }
        Iterator& operator++() {
            ++m_at;
            return *this;
        }
        bool operator!=(End) const { return m_at < m_list.size(); }

    private:
        const std::vector<T>& m_list;
        size_t m_at = 0;
    };
    Iterator begin() const { return Iterator(m_list); }
    End end() const { return {}; }

private:
    const std::vector<T>& m_list;
};

// Calls f(key, value) in the order of the keys. Entries may be added or removed meanwhile, also the current
// one.
template <class Key, class Value, class F>
void eachByKey(std::map<Key, Value>& entries, F&& f) {
    for (auto at = entries.begin(); at != entries.end();) {
        const Key key = at->first;
        f(key, at->second);
        at = entries.upper_bound(key);
    }
}

// Removes a unit from a list, if it is there.
template <class T, class U>
void takeOut(std::vector<T*>& list, const U* unit) {
    for (auto at = list.begin(); at != list.end(); ++at)
        if (*at == unit) {
            list.erase(at);
            return;
        }
}

}  // namespace battle
