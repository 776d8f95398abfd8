// Emojis and the player's heroes, which he can send in the chat. Opens above the bar for writing.
#pragma once

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class EmojiWorldFrame : public BaseFrame {
public:
    EmojiWorldFrame() : BaseFrame("EmojiWorld.xml") {}
    static EmojiWorldFrame* Instance() { return single<EmojiWorldFrame>(); }

    using Channel = MSG_REQUEST_SOCIAL_CHAT::Channel;
    // Opens at the position of `anchor`, which is visible as long as this window is open. What the player
    // selects is sent to `channel`; `receiver` is needed only for `Private`.
    void Show(D_Canvas* anchor, Channel channel, int64_t receiver = 0);
    void Close(bool animated = false) override;
    void LoadFrame() override;  // moves the window to its anchor
    // Sends the selected emoji or hero without the checks and questions of `ChatFrame::CheckSend`.
    void SendEmoji();

protected:
    void _initUI() override;
    void _setText() override;

private:
    void fillEmojis();
    void turnTo(ChatContent list);
    void select(D_Canvas* cell);  // null: selects nothing
    void sendTapped();
    void sendPrivately(const std::string& text);

    D_ListBox* m_emojis = nullptr;
    HeroList m_heroes;
    D_Canvas* m_anchor = nullptr;
    D_Canvas* m_selected = nullptr;           // its tag is the emoji's number or the hero's id
    ChatContent m_kind = ChatContent::Emoji;  // the list that is shown: `Emoji` or `Hero`
    Channel m_channel = Channel::World;
    int64_t m_receiver = 0;
};
