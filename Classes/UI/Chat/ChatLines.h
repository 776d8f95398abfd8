// One list of the chat, with its latest messages. New ones wait in a queue, from which one is laid out in
// each frame, so that many messages at once don't slow the game down.
#pragma once

#include <deque>
#include <functional>

#include "Classes/UI/Chat/ChatBubble.h"

class BaseFrame;
class D_ListBox;

struct ChatLine {
    int64_t sender = 0;
    ChatBubble bubble;
    int32_t clip = 0;   // the number of a voice clip
    std::string whole;  // the whole text, if the bubble shows only its beginning
    bool seeksGuild = false;

    // Instead of a message: a notice of the game, or of a guild with its banner.
    std::string notice;
    bool isFromGuild = false;
    int banner = 0;
    // The guild that "Join" leads to, and the battle power that it asks for.
    int32_t joins = 0, neededPower = 0;
};

class ChatLines {
public:
    // What the rows call: for a tap on the sender, on the sign for a longer text, or on "Join".
    struct Taps {
        std::function<void(D_Canvas*row, const ChatLine&)> person, whole, join;
    };
    void attach(BaseFrame* frame, const std::string& list, Taps taps);

    void add(ChatLine line);
    bool has(const ChatLine& line) const;  // whether a message with the same sender, time and text is there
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
    std::deque<ChatLine> m_lines, m_waiting;  // `m_lines`: those shown, in the order of the list
};
