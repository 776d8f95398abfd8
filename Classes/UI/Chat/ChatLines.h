// One list of the chat, with its latest messages. New ones wait in a queue, from which one is shown in each
// frame, so that many messages at once don't slow the game down.
#pragma once

#include <deque>
#include <functional>

#include "Classes/UI/Chat/ChatBubble.h"

class BaseFrame;
class D_ListBox;

// A message in a bubble, or a notice of the game or of a guild.
struct ChatLine {
    int64_t sender = 0;  // 0: none
    ChatBubble bubble;
    int32_t clip = 0;         // the number of a voice clip (VoiceClips.h); 0: none
    std::string fullText;     // only set if the bubble shows just the beginning of the text
    bool seeksGuild = false;  // a post by which the sender looks for a guild

    // A notice is shown in place of the bubble; `bubble` has its title and time.
    std::string notice;
    bool isFromGuild = false;
    int banner = 0;                      // of the guild; 0: no banner
    int32_t joins = 0, neededPower = 0;  // the guild that "Join" leads to, and the battle power that it needs
};

class ChatLines {
public:
    using Tapped = std::function<void(D_Canvas* row, const ChatLine& line)>;
    // What is called for taps in the rows.
    struct Taps {
        Tapped bubble;
        Tapped more;  // the sign beside a text that is cut: `fullText` should be shown
        Tapped join;  // the button of a guild's call for members
    };
    // `list`: the path of the list in the screen's layout.
    void attach(BaseFrame* frame, const std::string& list, Taps taps);

    void add(ChatLine line);               // appends a message to the queue
    bool has(const ChatLine& line) const;  // whether a message with the same sender, time and text is there
    void showNext();                       // shows the first message of the queue; call it in each frame
    void removeOf(int64_t sender);         // removes all messages of a player
    void clear();
    D_ListBox* list() const { return m_list; }  // null before `attach`

private:
    void fill(D_Canvas* item, const ChatLine& line);
    void fillNotice(D_Canvas* row, const ChatLine& line);
    void toggleMute(D_Canvas* row, int64_t sender);
    void showMute(D_Canvas* row, int64_t sender);
    void drop(int index);

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    Taps m_taps;
    std::deque<ChatLine> m_shown, m_waiting;  // `m_shown`: in the order of the list's rows
};
