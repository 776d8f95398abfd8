// Posts on the notice board are chosen, not written: each is the number of a text and what stands in it, and
// every reader sees it in his own language.
#pragma once

#include <string>

class D_Canvas;
class D_Label;

enum BoardCategory { BoardTalk = 1, BoardSeeksGuild = 2, BoardSeeksMembers = 3 };

namespace Board {

// Of a post that somebody has sent; what is none stays as it is.
std::string textOf(const std::string& post);
int categoryOf(const std::string& post);  // 0: it is none

}  // namespace Board

class BoardComposer {
public:
    void attach(D_Label* label) { m_label = label; }
    // Another text than the last one.
    void choose(BoardCategory category);
    void reset();
    const std::string& post() const { return m_post; }

private:
    D_Label* m_label = nullptr;
    std::string m_post;
};
