// Emojis and the player's heroes, which he can send in the chat. Opens above the bar for writing.
#pragma once

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class EmojiWorldFrame : public BaseFrame {
public:
    EmojiWorldFrame() : BaseFrame("EmojiWorld.xml") {}
    static EmojiWorldFrame* Instance() { return single<EmojiWorldFrame>(); }

    // Opens where `anchor` is, which is visible as long as this window. `channel` is one of
    // MSG_REQUEST_SOCIAL_CHAT. `userId` is the receiver in private chats.
    void Show(D_Canvas* anchor, uint8_t channel, int64_t userId);
    void Close(bool animated = false) override;
    void LoadFrame() override;
    // Sends the selected emoji or hero without the checks and questions of `ChatFrame::CheckSend`.
    void SendEmoji();

protected:
    void _initUI() override;
    void _setText() override;

private:
    void choose(ChatContent kind);
    void select(D_Canvas* cell);
    void send();
    void sendPrivately(const std::string& text);

    D_ListBox* m_emojis = nullptr;
    HeroList m_heroes;
    D_Canvas *m_anchor = nullptr, *m_selected = nullptr;
    ChatContent m_kind = ChatContent::Emoji;
    uint8_t m_channel = 0;
    int64_t m_userId = -1;
};
