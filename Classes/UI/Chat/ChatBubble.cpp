#include "Classes/UI/Chat/ChatBubble.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

constexpr uint32_t TextMe = 13;
constexpr Color3 OwnWords{59, 74, 24}, Words{52, 44, 74};
// In units of layouts. `Margin` and `Gap` are inside the bubble: at its sides, and between its parts.
constexpr float Edge = 10, MuteButton = 50, Margin = 18, Gap = 10, Narrowest = 58;
constexpr bool DrawNow = true;  // for `D_Label::SetText`, so that the text's width is known

// Makes the label as wide as its text, but not wider than `room`: then it gets several lines.
void fitText(D_Label* label, const std::string& text, float room) {
    constexpr float enoughForOneLine = 10;  // times `room`
    const Size size = label->getContentSize();
    label->SetMultline(false);
    label->setContentSize({room * enoughForOneLine, size.height});
    label->SetText(text, DrawNow);
    const float width = std::ceil(label->getFontContentSize().width) + 1;
    label->setContentSize({std::min(width, room), size.height});
    label->SetMultline(width > room);
    label->SetText(text, DrawNow);
}

// Returns the number of the emoji that a bubble shows. 0 if it shows none, or if another player has sent a
// number that this game doesn't have.
int emojiOf(const ChatBubble& bubble) {
    if (bubble.kind != ChatContent::Emoji) return 0;
    const int64_t number = parseNumber(bubble.text.c_str());
    return number >= 1 && number <= Emojis && std::to_string(number) == bubble.text ? int(number) : 0;
}

// `hero`: the hero whom the bubble shows, or null.
std::string wordsOf(const ChatBubble& bubble, const T_HeroInfo* hero) {
    if (bubble.voice >= 0) return std::to_string(bubble.voice) + "\"";
    return hero ? "[" + GetTextInfo(uint32_t(hero->NameID)) + "]" : bubble.text;
}

// Fills a bubble. Returns its visible controls: first the text or emoji, then what can be tapped.
std::vector<D_Control*> fill(D_Canvas* row, const ChatBubble& bubble) {
    const T_HeroInfo* hero = bubble.hero.kind ? heroTables().GetHeroInfo(bubble.hero.kind) : nullptr;
    const int emoji = emojiOf(bubble);
    auto* words = row->Find<D_Label>("LabelContent");
    auto* picture = row->Find<D_Image>("ImgEmoji");
    if (emoji) {
        picture->SetImage("icon/emoji/" + std::to_string(emoji) + ".png");
    } else {
        // As much space is left free at both sides, though only one has a button to mute the sender.
        const float aside = uiScaled(Edge + MuteButton + Margin);
        words->SetColor(bubble.own ? OwnWords : Words);
        fitText(words, wordsOf(bubble, hero), row->getContentSize().width - 2 * aside);
    }
    const std::pair<D_Control*, bool> parts[] = {{words, !emoji},
                                                 {picture, emoji != 0},
                                                 {row->Find("ImgHero"), hero != nullptr},
                                                 {row->Find("CanvasVoice"), bubble.voice >= 0}};
    std::vector<D_Control*> shown;
    for (auto [control, isShown] : parts) {
        control->setVisible(isShown);
        if (isShown) shown.push_back(control);
    }
    return shown;
}

// Places a control at this distance, in pixels, from the side where reading begins.
void place(D_Control* control, float distance) { control->setPositionX(xFromStart(control, distance)); }

// Places the bubble, and `content` side by side in its middle.
void layOut(D_Canvas* row, const std::vector<D_Control*>& content, bool own) {
    const float gap = uiScaled(Gap);
    float contentWidth = -gap;  // there is one gap less than controls
    for (const D_Control* part : content) contentWidth += part->getContentSize().width + gap;
    const float width = std::max(contentWidth + uiScaled(2 * Margin), uiScaled(Narrowest));
    const float begin =
        own ? row->getContentSize().width - width - uiScaled(Edge) : uiScaled(Edge + MuteButton);
    D_Control* bubble = row->Find("ImgContent");
    bubble->setContentSize({width, bubble->getContentSize().height});
    bubble->SetBackground(ImgFile, own ? "ui/res/chat/bubble_own.png" : "ui/res/chat/bubble.png");
    place(bubble, begin);
    float at = begin + (width - contentWidth) / 2;
    for (D_Control* part : content) {
        place(part, at);
        at += part->getContentSize().width + gap;
    }
}

// Shows the sender's name above the bubble, and beside it the time.
void showSender(D_Canvas* row, const ChatBubble& bubble) {
    const float rowWidth = row->getContentSize().width;
    // The player's own messages are at the right, in Arabic at the left. Those of others are opposite.
    const auto side = bubble.own == IsArial() ? AlignLeft : AlignRight;
    auto* name = row->Find<D_Label>("LabelName");
    name->SetHorizontalAlignment(side);
    name->SetText(bubble.own ? GetTextInfo(TextMe) : bubble.name, DrawNow);
    place(name, bubble.own ? rowWidth - name->getContentSize().width - uiScaled(2 * Edge)
                           : uiScaled(MuteButton + 2 * Edge));
    auto* time = dynamic_cast<D_Label*>(row->GetControl("LabelTime"));
    if (!time) return;  // private chats show no times
    time->SetText(bubble.time ? FormateDateTime(bubble.time) : "");
    time->SetHorizontalAlignment(side);
    const float nameWidth = name->getFontContentSize().width;
    place(time, bubble.own ? rowWidth - nameWidth - time->getContentSize().width - uiScaled(3 * Edge)
                           : uiScaled(MuteButton + 3 * Edge) + nameWidth);
}

}  // namespace

void showBubble(D_Canvas* row, const ChatBubble& bubble) {
    layOut(row, fill(row, bubble), bubble.own);
    showSender(row, bubble);
}
