#include "Classes/UI/Chat/ChatLines.h"

#include <algorithm>

#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/VoiceBar.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

// The most messages in the list; `MostWithNews` if the newest one is a guild's notice.
constexpr size_t MostLines = 51, MostWithNews = 50;

// The button that mutes a message's sender. Its tag is the state that its picture shows: `Muted` or `Heard`.
constexpr const char* MuteButton = "ImgMsg";
enum { Muted = 0, Heard = 1 };

}  // namespace

void ChatLines::attach(BaseFrame* frame, const std::string& list, Taps taps) {
    m_frame = frame;
    m_list = frame->get<D_ListBox>(list);
    m_taps = std::move(taps);
}

// If more messages wait than the list can show, drops the oldest.
void ChatLines::add(ChatLine line) {
    m_waiting.push_back(std::move(line));
    if (m_waiting.size() <= MostLines) return;
    voiceClips->forget(m_waiting.front().clip);
    m_waiting.pop_front();
}

bool ChatLines::has(const ChatLine& line) const {
    const auto isSame = [&](const ChatLine& other) {
        return other.sender == line.sender && other.bubble.time == line.bubble.time &&
               other.bubble.text == line.bubble.text;
    };
    return std::ranges::any_of(m_shown, isSame) || std::ranges::any_of(m_waiting, isSame);
}

void ChatLines::showNext() {
    if (m_waiting.empty()) return;
    m_shown.push_back(std::move(m_waiting.front()));
    m_waiting.pop_front();
    const size_t most = m_shown.back().isFromGuild ? MostWithNews : MostLines;
    if (m_shown.size() > most) drop(0);
    const ChatLine& line = m_shown.back();
    // The list always scrolls to the player's own message, but to another one only if he reads the last rows.
    constexpr bool scrollToEnd = true;
    fill(line.bubble.own ? m_list->Append(scrollToEnd) : appendInPlace(m_list), line);
}

// Removes a row, and its message with the voice clip.
void ChatLines::drop(int index) {
    voiceClips->forget(m_shown[size_t(index)].clip);
    m_shown.erase(m_shown.begin() + index);
    m_list->Remove(index);
}

void ChatLines::removeOf(int64_t sender) {
    std::erase_if(m_waiting, [=](const ChatLine& line) { return line.sender == sender; });
    for (int i = int(m_shown.size()) - 1; i >= 0; --i)
        if (m_shown[size_t(i)].sender == sender) drop(i);
}

void ChatLines::clear() {
    m_waiting.clear();
    while (!m_shown.empty()) drop(0);
}

void ChatLines::fill(D_Canvas* item, const ChatLine& line) {
    auto *row = item->Find<D_Canvas>("CanvasItem"), *notice = item->Find<D_Canvas>("CanvasNotice");
    const bool isNotice = !line.notice.empty();
    row->setVisible(!isNotice);
    notice->setVisible(isNotice);
    if (isNotice) return fillNotice(notice, line);

    showBubble(row, line.bubble);
    onTap(
        row, m_frame, [=, this] { m_taps.bubble(row, line); }, Silent);
    onTap(row->Find("ImgHero"), m_frame,
          [=, this] { ChatHeroInfoFrame::Instance()->Show(line.bubble.hero, m_frame); });
    auto* voice = row->Find<D_Canvas>("CanvasVoice");
    onTap(voice, m_frame, [=] { VoicePlayer::play(line.clip, voice); });
    D_Control* more = row->Find("ImgMoreContent");
    more->setVisible(!line.fullText.empty());
    onTap(more, m_frame, [=, this] { m_taps.more(row, line); });
    const D_Control* bubble = row->Find("ImgContent");
    more->setPositionX(line.bubble.own ? bubble->getPositionX() - more->getContentSize().width
                                       : bubble->getPositionX() + bubble->getContentSize().width);
    showMute(row, line.sender);
    row->Show(MuteButton, !line.bubble.own);
    onTap(row->Find(MuteButton), m_frame, [=, this] { toggleMute(row, line.sender); });
}

// Mutes a sender, or stops muting him. If he was muted in another row and this button doesn't show it yet, a
// tap only updates the button.
void ChatLines::toggleMute(D_Canvas* row, int64_t sender) {
    const bool isMuted = VoiceClips::muted().contains(sender);
    const bool looksMuted = row->Find(MuteButton)->getTag() == Muted;
    if (!isMuted)
        VoiceClips::muted().insert(sender);
    else if (looksMuted)
        VoiceClips::muted().erase(sender);
    showMute(row, sender);
}

void ChatLines::showMute(D_Canvas* row, int64_t sender) {
    const bool isMuted = VoiceClips::muted().contains(sender);
    row->Find(MuteButton)->setTag(isMuted ? Muted : Heard);
    row->SetPicture(MuteButton,
                    isMuted ? "ui/res/chat/chat_msg_disenable.png" : "ui/res/chat/chat_msg_enable.png");
}

void ChatLines::fillNotice(D_Canvas* row, const ChatLine& line) {
    const bool mayJoin = line.joins > 0 && line.joins != Guild::record().guildId;
    auto* name = row->Find<D_Label>("LabelName");
    constexpr bool drawNow = true;  // `placeBehind` needs the width of the text
    name->SetText(line.bubble.name, drawNow);
    row->SetText("LabelTime", line.bubble.time ? FormateDateTime(line.bubble.time) : "");
    constexpr float gap = 12;
    placeBehind(name, row->Find("LabelTime"), gap);
    row->SetText("LabelContent", line.notice);
    showBanner(row->Find<D_Image>("MarkImg"), line.banner);
    row->Show("BattlePowerCanvas", line.neededPower > 0);
    row->SetText("BattlePowerCanvas.LabelNum", std::to_string(line.neededPower));
    row->Show("JionCanvs", mayJoin);
    row->SetText("JionCanvs.Label", Texts::Join);
    onTap(row->Find("JionCanvs"), m_frame, [=, this] { m_taps.join(row, line); });
}
