// Posts on the notice board are chosen, not written. A post is the id of a text and what is filled into it,
// so that every reader sees it in his own language.
#pragma once

#include <string>

#include "Classes/Data/EventTables.h"

class D_Canvas;
class D_Label;

namespace Board {

// The text of a post that was received. What isn't a post stays as it is.
std::string textOf(const std::string& post);
int categoryOf(const std::string& post);  // a `BoardCategory`; 0: not a post

}  // namespace Board

class BoardComposer {
public:
    void attach(D_Label* label) { m_label = label; }
    // Chooses a random text of the category, if possible another than the last one.
    void choose(BoardCategory category);
    void reset();
    const std::string& post() const { return m_post; }

private:
    D_Label* m_label = nullptr;
    std::string m_post;
};
