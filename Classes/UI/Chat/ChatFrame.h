// The chat: a tab at the screen's edge slides its panel in and out. The pages are the world, the player's
// guild, the notice board, and the room in which his team gathers.
#pragma once

#include <array>

#include "Classes/Net/GuildRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Chat/BoardComposer.h"
#include "Classes/UI/Chat/ChatLines.h"
#include "Classes/UI/Chat/VoiceBar.h"
#include "Classes/UI/Friends/PersonMenu.h"

class D_EditBox;

enum E_ChatFrameTab { ChatNone = 0, ChatWorld = 1, ChatGuild = 2, ChatRoom = 3, ChatBoard = 4 };

class ChatFrame : public BaseFrame, public SidePanel {
public:
    ChatFrame();
    static ChatFrame* Instance() { return single<ChatFrame>(); }
    float tabWidth() const { return get("Panel.CanvasTip")->getContentSize().width; }

    void ShowFor(const ScreenTarget& target) override;
    void Close(bool animated = false) override;
    void LoadFrame() override;
    void ScreenOffsetChanged(int left, int right) override;
    RecoverOrder GetFrameRecoverOrder() const override { return ThenChat; }
    bool IsNoNeedToStore(int) const override { return true; }

    // Without a tab, it opens the guild's page if there is something unread, else that of the team's room or
    // of the world.
    void DoExpand(bool open, int tab = ChatNone);
    bool IsExpanded() override { return m_expanded; }
    void Fold() override { DoExpand(false); }
    void Update(float seconds);
    void Clear();  // called before each login
    void leaveGuild();

    // --- Sending
    // `CheckSend` shows what is missing if the player can't write. Before the first message to the world, it
    // asks him whether to use a megaphone.
    static bool mayWrite();  // the player's town is linked to an account, or needn't be
    void link();             // opens the settings, where he can link it
    bool CheckSend();
    void SendWorldChat();
    void DoSendChatCompleted();  // a message was sent: shows its page, and starts the wait for the next one
    void ClearSocialLabelText() { m_composer.reset(); }

    // --- Messages that arrive
    void RespGetWorldChat(const MSG_RESP_GETWORLDCHAT& message);
    void Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m);
    void Server_RespRoomChat(const MSG_REQUEST_SOCIAL_CHAT_CS& message);
    void RespConsortiaChatInfo(const MSG_RESP_CONSORTIA_CHATINFO& message);
    void RespBlockChatUser(const MSG_RESP_BLOCKCHATUSER& message);
    void Server_RespVoiceChat(const VoiceClip& clip);
    void Server_ConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& m);
    void ConsortiaTerritoryBro(const std::string& text);
    void setBanned(bool banned) { m_banned = banned; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // How long the player has to wait before his next message, in seconds.
    struct CoolDown {
        int length = 0;
        float elapsed = 0;
        int left() const { return length - int(elapsed + 0.5f); }
    };

    void initMenus();
    void tapTab(int tab);
    void setTab(int tab);
    void forget(int tab);
    void enterRoom();
    void slide(bool open);
    float place(bool open);
    void hideMenus();
    void fetch();  // requests new messages of the world or the board
    void setPaused(bool paused);
    void refreshTabs();
    void refreshBadge();
    void refreshSend(float seconds);
    void count(int tab, bool loud);  // counts an unread message; `loud`: with a sound
    bool isReading(int tab) const { return m_expanded && m_tab == tab; }

    void openPerson(D_Canvas* row, const ChatLine& line);
    void openWhole(D_Canvas* row, const ChatLine& line);
    void join(const ChatLine& line);
    void openCategories();
    void openEmojis();
    void buyMegaphones();
    std::optional<VoiceTarget> voiceTarget() const;

    void send();
    void sendToGuildOrRoom();
    void sendPost();
    D_EditBox* edit(int tab) const;
    uint8_t channel() const;  // the channel of the open page; for the notice board, that of the world
    ChatLine lineOf(int64_t sender, const std::string& name, ChatContent kind, const std::string& text) const;
    void sayInGuild(ChatLine line);

    D_Canvas *m_panel = nullptr, *m_bar = nullptr;
    D_Control* m_shade = nullptr;
    TabStrip m_tabs;
    std::array<ChatLines, 5> m_lines;  // by tab
    PersonMenu m_person;
    InnerPop m_categories, m_whole;
    BoardComposer m_composer;
    VoiceBar m_voice;

    // `m_paused`: no new messages are requested. `m_asksFirst`: the player is asked before he uses a
    // megaphone.
    bool m_expanded = false, m_paused = false, m_banned = false, m_asksFirst = true;
    int m_tab = ChatNone;
    int m_linksFor = ChatNone;  // the tab on which the player wants to write once his town is linked
    float m_tipHeight = 0;      // Y position of the panel's tab; in a team's room, the tab is lower
    std::array<int, 5> m_unread{};
    // For the world and for the board: the next answer may repeat messages, since the server doesn't know
    // which ones are still shown.
    std::array<bool, 2> m_mayRepeat{};
    std::pair<int, int32_t> m_room;  // the room whose messages are shown: its kind and number
    std::array<CoolDown, 5> m_cooling;
};
