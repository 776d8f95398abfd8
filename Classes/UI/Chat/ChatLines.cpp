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
enum { Muted = 0, Heard = 1 };

}  // namespace

void ChatLines::attach(BaseFrame* frame, const std::string& list, Taps taps) {
    m_frame = frame;
    m_list = frame->get<D_ListBox>(list);
    m_taps = std::move(taps);
}

// If more messages wait than the list can show, the oldest is dropped.
void ChatLines::add(ChatLine line) {
    m_waiting.push_back(std::move(line));
    if (m_waiting.size() <= MostLines) return;
    voiceClips->forget(m_waiting.front().clip);
    m_waiting.pop_front();
}

bool ChatLines::has(const ChatLine& line) const {
    const auto isIt = [&](const ChatLine& other) {
        return other.sender == line.sender && other.bubble.time == line.bubble.time &&
               other.bubble.text == line.bubble.text;
    };
    return std::ranges::any_of(m_lines, isIt) || std::ranges::any_of(m_waiting, isIt);
}

void ChatLines::layOutOne() {
    if (m_waiting.empty()) return;
    m_lines.push_back(std::move(m_waiting.front()));
    m_waiting.pop_front();
    if (m_lines.size() > (m_lines.back().isFromGuild ? MostWithNews : MostLines)) drop(0);
    const bool own = m_lines.back().bubble.own;
    fill(own ? m_list->Append(true) : appendInPlace(m_list), m_lines.back());
}

void ChatLines::drop(int index) {
    voiceClips->forget(m_lines[size_t(index)].clip);
    m_lines.erase(m_lines.begin() + index);
    m_list->Remove(index);
}

void ChatLines::removeOf(int64_t sender) {
    std::erase_if(m_waiting, [=](const ChatLine& line) { return line.sender == sender; });
    for (int i = int(m_lines.size()) - 1; i >= 0; --i)
        if (m_lines[size_t(i)].sender == sender) drop(i);
}

void ChatLines::clear() {
    m_waiting.clear();
    while (!m_lines.empty()) drop(0);
}

void ChatLines::fill(D_Canvas* item, const ChatLine& line) {
    auto *row = item->Find<D_Canvas>("CanvasItem"), *notice = item->Find<D_Canvas>("CanvasNotice");
    row->setVisible(line.notice.empty());
    notice->setVisible(!line.notice.empty());
    if (!line.notice.empty()) return fillNotice(notice, line);

    showBubble(row, line.bubble);
    onTap(
        row, m_frame, [=, this] { m_taps.person(row, line); }, Silent);
    onTap(row->Find("ImgHero"), m_frame,
          [=, this] { ChatHeroInfoFrame::Instance()->Show(line.bubble.hero, m_frame); });
    auto* voice = row->Find<D_Canvas>("CanvasVoice");
    onTap(voice, m_frame, [=] { VoicePlayer::play(line.clip, voice); });
    D_Control* more = row->Find("ImgMoreContent");
    more->setVisible(!line.whole.empty());
    onTap(more, m_frame, [=, this] { m_taps.whole(row, line); });
    const D_Control* ground = row->Find("ImgContent");
    more->setPositionX(line.bubble.own ? ground->getPositionX() - more->getContentSize().width
                                       : ground->getPositionX() + ground->getContentSize().width);
    showMute(row, line.sender);
    row->Show("ImgMsg", !line.bubble.own);
    onTap(row->Find("ImgMsg"), m_frame, [=, this] { toggleMute(row, line.sender); });
}

// Mutes a sender, or stops muting him. If he was muted in another row and this button doesn't show it yet, a
// tap only updates the button.
void ChatLines::toggleMute(D_Canvas* row, int64_t sender) {
    const bool isMuted = VoiceClips::muted().contains(sender);
    const bool looksMuted = row->Find("ImgMsg")->getTag() == Muted;
    if (!isMuted)
        VoiceClips::muted().insert(sender);
    else if (looksMuted)
        VoiceClips::muted().erase(sender);
    showMute(row, sender);
}

void ChatLines::showMute(D_Canvas* row, int64_t sender) {
    const bool isMuted = VoiceClips::muted().contains(sender);
    row->Find("ImgMsg")->setTag(isMuted ? Muted : Heard);
    row->SetPicture("ImgMsg",
                    isMuted ? "ui/res/chat/chat_msg_disenable.png" : "ui/res/chat/chat_msg_enable.png");
}

void ChatLines::fillNotice(D_Canvas* row, const ChatLine& line) {
    const bool mayJoin = line.joins > 0 && line.joins != Guild::record().guildId;
    auto* name = row->Find<D_Label>("LabelName");
    name->SetText(line.bubble.name, true);
    row->SetText("LabelTime", line.bubble.time ? FormateDateTime(line.bubble.time) : "");
    placeBehind(name, row->Find("LabelTime"), 12);
    row->SetText("LabelContent", line.notice);
    showBanner(row->Find<D_Image>("MarkImg"), line.banner);
    row->Show("BattlePowerCanvas", line.neededPower > 0);
    row->SetText("BattlePowerCanvas.LabelNum", std::to_string(line.neededPower));
    row->Show("JionCanvs", mayJoin);
    row->SetText("JionCanvs.Label", Texts::Join);
    onTap(row->Find("JionCanvs"), m_frame, [=, this] { m_taps.join(row, line); });
}
