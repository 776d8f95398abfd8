// What somebody says, as a bubble with his name above it: words, a small picture, a hero whom he shows, or
// his voice. The player's own stand at the right.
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
    SOCIAL_HEROINFO hero{};  // nobody: 0
    int voice = -1;          // or seconds
    uint32_t time = 0;       // or the second of the day, for a clock beside the name
};

// "ImgHero" and "CanvasVoice" are shown only when there is something to see or hear.
void showBubble(D_Canvas* row, const ChatBubble& bubble);
