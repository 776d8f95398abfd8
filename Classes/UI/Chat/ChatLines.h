// One list of the chat: what has been said there lately. Whatever comes waits its turn, and a row is laid out
// in each frame, so that many who talk at once don't slow the town.
#pragma once

#include <deque>
#include <functional>

#include "Classes/UI/Chat/ChatBubble.h"

class BaseFrame;
class D_ListBox;

struct ChatLine {
    int64_t sender = 0;
    ChatBubble bubble;
    int32_t clip = 0;   // the number of his voice
    std::string whole;  // of a text that is cut
    bool seeksGuild = false;

    // A notice instead: of the game, or of a guild, under its banner.
    std::string notice;
    bool isFromGuild = false;
    int banner = 0;
    int32_t joins = 0, neededPower = 0;
};

class ChatLines {
public:
    // What its rows do.
    struct Taps {
        std::function<void(D_Canvas*row, const ChatLine&)> person, whole, join;
    };
    void attach(BaseFrame* frame, const std::string& list, Taps taps);

    void add(ChatLine line);
    bool has(const ChatLine& line) const;  // said by the same one at the same time
    void layOutOne();
    void removeOf(int64_t sender);
    void clear();
    size_t count() const { return m_lines.size() + m_waiting.size(); }
    D_ListBox* list() const { return m_list; }

private:
    void fill(D_Canvas* row, const ChatLine& line);
    void fillNotice(D_Canvas* row, const ChatLine& line);
    void toggleMute(D_Canvas* row, int64_t sender);
    void showMute(D_Canvas* row, int64_t sender);
    void drop(int index);

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    Taps m_taps;
    std::deque<ChatLine> m_lines, m_waiting;  // shown ones as in the list
};
