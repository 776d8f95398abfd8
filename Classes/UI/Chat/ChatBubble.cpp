#include "Classes/UI/Chat/ChatBubble.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextMe = 13;
constexpr Color3 OwnWords{59, 74, 24}, Words{52, 44, 74};
// In units of layouts.
constexpr float Edge = 10, MuteButton = 50, Margin = 18, Gap = 10, Narrowest = 58;

// Makes the label as wide as its text, but not wider than `room`: then it gets several lines. Returns the
// width.
float fitText(D_Label* label, const std::string& text, float room) {
    const Size size = label->getContentSize();
    label->SetMultline(false);
    label->setContentSize({room * 10, size.height});
    label->SetText(text, true);
    const float width = std::ceil(label->getFontContentSize().width) + 1;
    label->setContentSize({std::min(width, room), size.height});
    label->SetMultline(width > room);
    label->SetText(text, true);
    return std::min(width, room);
}

// Returns the number of the emoji that a bubble shows. 0 if it shows none, or if another player has sent a
// number that this game doesn't have.
int emojiOf(const ChatBubble& bubble) {
    if (bubble.kind != ChatContent::Emoji) return 0;
    const int64_t number = parseNumber(bubble.text.c_str());
    return number >= 1 && number <= Emojis && std::to_string(number) == bubble.text ? int(number) : 0;
}

// Places a control at `x`, counted from the side where reading begins.
void put(D_Canvas* row, D_Control* control, float x) {
    const float width = row->getContentSize().width;
    control->setPositionX(IsArial() ? width - x - control->getContentSize().width : x);
}

// Fills a bubble. Returns its visible controls: first the text or emoji, then what can be tapped.
std::vector<D_Control*> fill(D_Canvas* row, const ChatBubble& bubble) {
    const T_HeroInfo* hero = bubble.hero.hero ? heroTables().GetHeroInfo(bubble.hero.hero) : nullptr;
    const int emoji = emojiOf(bubble);
    auto* words = row->Find<D_Label>("LabelContent");
    auto* picture = row->Find<D_Image>("ImgEmoji");
    if (emoji) {
        picture->SetImage("icon/emoji/" + std::to_string(emoji) + ".png");
    } else {
        words->SetColor(bubble.own ? OwnWords : Words);
        const std::string text = bubble.voice >= 0 ? std::to_string(bubble.voice) + "\""
                                 : hero            ? "[" + GetTextInfo(uint32_t(hero->NameID)) + "]"
                                                   : bubble.text;
        fitText(words, text, row->getContentSize().width - 2 * (Edge + MuteButton + Margin) * uiScaled(1));
    }
    const std::pair<D_Control*, bool> parts[] = {{words, !emoji},
                                                 {picture, emoji != 0},
                                                 {row->Find("ImgHero"), hero != nullptr},
                                                 {row->Find("CanvasVoice"), bubble.voice >= 0}};
    std::vector<D_Control*> shown;
    for (auto [control, isSeen] : parts) {
        control->setVisible(isSeen);
        if (isSeen) shown.push_back(control);
    }
    return shown;
}

void layOut(D_Canvas* row, const std::vector<D_Control*>& content, bool own) {
    const float s = uiScaled(1), gap = Gap * s;
    float inside = -gap;
    for (const D_Control* part : content) inside += gap + part->getContentSize().width;
    const float whole = std::max(inside + 2 * Margin * s, Narrowest * s);
    const float left = own ? row->getContentSize().width - whole - Edge * s : (Edge + MuteButton) * s;
    D_Control* ground = row->Find("ImgContent");
    ground->setContentSize({whole, ground->getContentSize().height});
    ground->SetBackground(ImgFile, own ? "ui/res/chat/bubble_own.png" : "ui/res/chat/bubble.png");
    put(row, ground, left);
    float x = left + (whole - inside) / 2;
    for (D_Control* part : content) {
        put(row, part, x);
        x += part->getContentSize().width + gap;
    }
}

void showSpeaker(D_Canvas* row, const ChatBubble& bubble) {
    const float s = uiScaled(1), width = row->getContentSize().width;
    const auto side = bubble.own == IsArial() ? AlignLeft : AlignRight;
    auto* name = row->Find<D_Label>("LabelName");
    name->SetHorizontalAlignment(side);
    name->SetText(bubble.own ? GetTextInfo(TextMe) : bubble.name, true);
    const float nameWidth = name->getFontContentSize().width;
    put(row, name,
        bubble.own ? width - name->getContentSize().width - 2 * Edge * s : (MuteButton + 2 * Edge) * s);
    auto* time = dynamic_cast<D_Label*>(row->GetControl("LabelTime"));
    if (!time) return;
    time->SetText(bubble.time ? FormateDateTime(bubble.time) : "");
    time->SetHorizontalAlignment(side);
    put(row, time,
        bubble.own ? width - nameWidth - time->getContentSize().width - 3 * Edge * s
                   : (MuteButton + 3 * Edge) * s + nameWidth);
}

}  // namespace

void showBubble(D_Canvas* row, const ChatBubble& bubble) {
    layOut(row, fill(row, bubble), bubble.own);
    showSpeaker(row, bubble);
}
