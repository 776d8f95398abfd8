// Posts on the notice board are chosen, not written. A post is the id of a text and what is filled into it,
// so that every reader sees it in his own language.
#pragma once

#include <optional>
#include <string>

#include "Classes/Data/EventTables.h"

class D_Label;

namespace Board {

// The text of a post in the reader's language. What isn't a post stays as it is.
std::string textOf(const std::string& post);
std::optional<BoardCategory> categoryOf(const std::string& post);  // nothing if it isn't a post

}  // namespace Board

// The post that the player is about to send.
class BoardComposer {
public:
    void attach(D_Label* label) { m_label = label; }  // the label that shows the post
    // Chooses a random text of the category, if possible another than the last one.
    void choose(BoardCategory category);
    void reset();                                       // removes the post, and shows a hint
    const std::string& post() const { return m_post; }  // "": none was chosen

private:
    D_Label* m_label = nullptr;
    std::string m_post;
};
