// Objects that read data files, and read them again after an update.
#pragma once

#include <memory>
#include <vector>

// Called when an update has replaced data files: whatever was read from them is read again when it is next
// needed.
void readDataAgain();
extern int dataEdition;  // how often that has happened since the game began

// The newest object of a class that reads data files. After `readDataAgain`, the next use makes a new one. The
// old ones stay in memory, since other objects may have pointers to their rows.
template <class T>
class Newest {
public:
    T* get() {
        if (m_edition != dataEdition) {
            m_edition = dataEdition;
            m_all.push_back(std::make_unique<T>());
        }
        return m_all.back().get();
    }

private:
    int m_edition = -1;  // the edition in which the last of `m_all` was made
    std::vector<std::unique_ptr<T>> m_all;
};
