// A message as a bubble with the sender's name above it: a text, an emoji, a hero whom he shows, or a voice
// clip. The player's own messages are at the right, in Arabic at the left.
//
//     <Canvas Name="CanvasItem" … W="560" H="96" Style="base/chat_bubble.xml"/>
//     showBubble(row->Find<D_Canvas>("CanvasItem"), {.name = "Otto Lid", .text = "Is that your sofa?"});
#pragma once

#include <string>

#include "Classes/Net/NetCenter/ChatMessages.h"

class D_Canvas;

constexpr int Emojis = 56;

struct ChatBubble {
    std::string name;
    bool own = false;
    ChatContent kind = ChatContent::Words;
    std::string text;
    SOCIAL_HEROINFO hero{};  // its `hero` is 0 if none is shown
    int voice = -1;          // the seconds of a voice clip; -1: none
    // When the message was sent, in seconds. Its time of day is shown beside the name; 0: no time is shown.
    uint32_t time = 0;
};

// "ImgHero" and "CanvasVoice" are shown only when there is something to see or hear.
void showBubble(D_Canvas* row, const ChatBubble& bubble);
