// A message as a bubble with the sender's name above it: a text, an emoji, a hero whom he shows, or a voice
// clip. The player's own messages are at the right, in Arabic at the left.
//
//     <Canvas Name="CanvasItem" … W="560" H="96" Style="base/chat_bubble.xml"/>
//     showBubble(row->Find<D_Canvas>("CanvasItem"), {.name = "Otto Lid", .text = "Is that your sofa?"});
#pragma once

#include <string>

#include "Classes/Net/NetCenter/ChatMessages.h"

class D_Canvas;

constexpr int Emojis = 56;  // they have the numbers 1 to 56

struct ChatBubble {
    std::string name;  // the sender's; for the player's own messages, "Me" is shown
    bool own = false;  // the player has sent it
    ChatContent kind = ChatContent::Words;
    std::string text;        // for an emoji, its number
    SOCIAL_HEROINFO hero{};  // the hero whom the message shows; `kind` 0: none
    int voice = -1;          // the seconds of a voice clip; -1: none
    // When the message was sent, in seconds. Its time of day is shown beside the name; 0: no time is shown.
    uint32_t time = 0;
};

// Fills a row of the layout above. The caller connects its "ImgHero" and "CanvasVoice", which are visible
// only if there is something to see or hear.
void showBubble(D_Canvas* row, const ChatBubble& bubble);
