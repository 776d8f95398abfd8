#include "Classes/UI/Chat/ChatBubble.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextMe = 13;
constexpr Color3 OwnWords{59, 74, 24}, Words{52, 44, 74};
// In design units.
constexpr float Edge = 10, MuteButton = 50, Margin = 18, Gap = 10, Narrowest = 58;

// As wide as the text; what is wider than the room takes two lines.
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

// Only our own pictures: the number comes from somebody else.
int emojiOf(const ChatBubble& bubble) {
    if (bubble.kind != ChatContent::Emoji) return 0;
    const int64_t number = parseNumber(bubble.text.c_str());
    return number >= 1 && number <= Emojis && std::to_string(number) == bubble.text ? int(number) : 0;
}

}  // namespace

void showBubble(D_Canvas* row, const ChatBubble& bubble) {
    const float s = uiScaled(1), width = row->getContentSize().width;
    // All places count from the side at which the player begins to read; his own words stand at the other
    // one.
    const auto put = [width](D_Control* control, float x) {
        control->setPositionX(IsArial() ? width - x - control->getContentSize().width : x);
    };
    const auto near = IsArial() ? AlignRight : AlignLeft, far = IsArial() ? AlignLeft : AlignRight;
    const T_HeroInfo* hero = bubble.hero.hero ? heroTables().GetHeroInfo(bubble.hero.hero) : nullptr;
    const int emoji = emojiOf(bubble);

    auto* words = row->Find<D_Label>("LabelContent");
    auto* picture = row->Find<D_Image>("ImgEmoji");
    D_Control *shown = row->Find("ImgHero"), *voice = row->Find("CanvasVoice");
    D_Control* ground = row->Find("ImgContent");
    words->setVisible(!emoji);
    picture->setVisible(emoji);
    shown->setVisible(hero);
    voice->setVisible(bubble.voice >= 0);

    // First what is said, and what there is to tap.
    float inside = 0;
    if (emoji) {
        picture->SetImage("icon/emoji/" + std::to_string(emoji) + ".png");
        inside = picture->getContentSize().width;
    } else {
        words->SetColor(bubble.own ? OwnWords : Words);
        const std::string text = bubble.voice >= 0 ? std::to_string(bubble.voice) + "\""
                                 : hero            ? "[" + GetTextInfo(uint32_t(hero->NameID)) + "]"
                                                   : bubble.text;
        inside = fitText(words, text, width - (2 * (Edge + MuteButton + Margin)) * s);
    }
    const float first = inside;
    for (const D_Control* extra : {shown, voice})
        if (extra->isVisible()) inside += Gap * s + extra->getContentSize().width;

    const float whole = std::max(inside + 2 * Margin * s, Narrowest * s);
    const float left = bubble.own ? width - whole - Edge * s : (Edge + MuteButton) * s;
    ground->setContentSize({whole, ground->getContentSize().height});
    put(ground, left);
    ground->SetBackground(ImgFile, bubble.own ? "ui/res/chat/bubble_own.png" : "ui/res/chat/bubble.png");
    float x = left + (whole - inside) / 2;
    put(emoji ? static_cast<D_Control*>(picture) : words, x);
    x += first;
    for (D_Control* extra : {shown, voice})
        if (extra->isVisible()) {
            put(extra, x + Gap * s);
            x += Gap * s + extra->getContentSize().width;
        }

    auto* name = row->Find<D_Label>("LabelName");
    name->SetHorizontalAlignment(bubble.own ? far : near);
    name->SetText(bubble.own ? GetTextInfo(TextMe) : bubble.name, true);
    const float nameWidth = name->getFontContentSize().width;
    put(name, bubble.own ? width - name->getContentSize().width - 2 * Edge * s : (MuteButton + 2 * Edge) * s);
    if (auto* time = dynamic_cast<D_Label*>(row->GetControl("LabelTime"))) {
        time->SetText(bubble.time ? FormateDateTime(bubble.time) : "");
        time->SetHorizontalAlignment(bubble.own ? far : near);
        put(time, bubble.own ? width - nameWidth - time->getContentSize().width - 3 * Edge * s
                             : (MuteButton + 3 * Edge) * s + nameWidth);
    }
}
