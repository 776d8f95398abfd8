// The chat: a handle at the screen's edge slides its panel in and out. The pages are the world, the player's
// guild, the notice board, and the room in which his team gathers.
//
// ChatFrame.cpp has the panel and its pages, ChatMenus.cpp the menus that open above the messages.
// ChatNews.cpp shows the messages that arrive, and ChatSending.cpp sends those of the player.
#pragma once

#include <array>
#include <span>

#include "Classes/Net/GuildRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Chat/BoardComposer.h"
#include "Classes/UI/Chat/ChatLines.h"
#include "Classes/UI/Chat/TeamRoomChat.h"
#include "Classes/UI/Chat/VoiceBar.h"
#include "Classes/UI/Friends/PersonMenu.h"

class D_EditBox;

// The pages. While the player is in a team's room, its page replaces the notice board.
enum E_ChatFrameTab { ChatNone = 0, ChatWorld = 1, ChatGuild = 2, ChatRoom = 3, ChatBoard = 4 };

class ChatFrame : public BaseFrame, public SidePanel {
public:
    ChatFrame();
    static ChatFrame* Instance() { return single<ChatFrame>(); }
    float handleWidth() const { return get("Panel.CanvasTip")->getContentSize().width; }

    void ShowFor(const ScreenTarget& target) override;
    void Close(bool animated = false) override;
    void LoadFrame() override;
    void ScreenOffsetChanged(int left, int right) override;
    RecoverOrder GetFrameRecoverOrder() const override { return ThenChat; }
    bool IsNoNeedToStore(int) const override { return true; }

    // Slides the panel in or out. Without a tab, it opens the guild's page if there is something unread, else
    // that of the team's room or of the world.
    void DoExpand(bool open, E_ChatFrameTab tab = ChatNone);
    bool IsExpanded() override { return m_expanded; }
    void Fold() override { DoExpand(false); }
    void Update(float seconds);  // called once a second, with the time since the last call
    void Clear();                // called before each login
    void leaveGuild();           // called when the player has left his guild

    // --- Sending
    static bool mayWrite();  // the player's town is linked to an account, or needn't be
    void link();             // opens the settings, where he can link it
    // Whether the player can send a message from the open page. If not, shows him what is missing. Before his
    // first message to the world, it asks him whether to use a megaphone; after "OK", the message is sent.
    bool CheckSend();
    void SendWorldChat();        // sends what the player has written to the world
    void DoSendChatCompleted();  // a message was sent: shows its page, and starts the wait for the next one
    void ClearSocialLabelText() { m_composer.reset(); }

    // --- Messages that arrive
    void RespGetWorldChat(const MSG_RESP_GETWORLDCHAT& m);
    void Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m);
    void Server_RespRoomChat(const MSG_REQUEST_SOCIAL_CHAT_CS& m);
    void RespConsortiaChatInfo(const MSG_RESP_CONSORTIA_CHATINFO& m);
    void RespBlockChatUser(const MSG_RESP_BLOCKCHATUSER& m);
    void Server_RespVoiceChat(const VoiceClip& clip);
    void Server_ConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& m);  // shows news of the guild
    void ConsortiaTerritoryBro(const std::string& text);  // shows news of the guild's war for territory
    // Bans the player from writing to the world and on the board
    void setBanned(bool banned) { m_banned = banned; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    template <class T>
    using ByTab = std::array<T, ChatBoard + 1>;

    // What a page can do.
    struct Page {
        E_ChatFrameTab tab;
        uint32_t title;    // text id
        const char* list;  // the list of messages in the layout
        const char* edit;  // the input in the layout; null: the player chooses a post (`m_composer`)
        MSG_REQUEST_SOCIAL_CHAT::Channel channel;  // to which it sends; in a room, see `TeamRoomChat`
        bool isPublic;  // all players read it; the panel requests its messages, and the player can pause them
        int wait;       // seconds until the player can send another message
        uint16_t costs;  // the item that each message costs; 0: none
    };
    static std::span<const Page> pages();                // by `E_ChatFrameTab`
    const Page& page() const { return pages()[m_tab]; }  // the page that is open

    // How long the player has to wait before his next message, in seconds.
    struct CoolDown {
        int length = 0;
        float elapsed = 0;
        int left() const { return length - int(elapsed + 0.5f); }
    };

    // --- ChatFrame.cpp
    void attachLists();
    void attachBar();
    E_ChatFrameTab firstTab() const;  // the page that opens if none is named
    void slide(bool open);
    float panelX(bool open) const;
    void tapTab(E_ChatFrameTab tab);  // opens the page, but the guild's page only for members
    void setTab(E_ChatFrameTab tab);  // opens the page, whose messages then count as read
    void refreshTabs();
    void fetch();  // requests new messages of the world or the board if one of these pages is open
    void setPaused(bool paused);
    void refreshBadge();  // shows on the handle how many messages are unread
    // Counts a message as unread, unless its page is open. `loud`: with a sound.
    void countUnread(E_ChatFrameTab tab, bool loud);
    void forget(E_ChatFrameTab tab);  // removes the page's messages, and what the player is writing there
    void enterRoom();                 // clears the room's page if it shows another room than the present one

    // --- ChatMenus.cpp
    void initMenus();
    void hideMenus();
    void openPerson(D_Canvas* row, const ChatLine& line);
    void openFullText(D_Canvas* row, const ChatLine& line);
    void join(const ChatLine& line);
    void openCategories();

    // --- ChatNews.cpp
    void addToGuild(ChatLine line);

    // --- ChatSending.cpp
    void sendToAll();
    void sendToGuildOrRoom();
    void sendPost();
    void openEmojis();
    void buyMegaphones();
    void coolDown(float seconds);
    void refreshSend();
    D_EditBox* edit(E_ChatFrameTab tab) const;         // the input of a page; null: it has none
    std::vector<D_EditBox*> edits() const;             // the inputs of all pages
    MSG_REQUEST_SOCIAL_CHAT::Channel channel() const;  // to which the open page sends texts and emojis
    std::optional<VoiceTarget> voiceTarget() const;

    D_Canvas* m_panel = nullptr;
    D_Canvas* m_bar = nullptr;  // below the messages: the inputs, and the buttons to send
    D_Control* m_shade = nullptr;
    D_Canvas* m_handle = nullptr;
    float m_handleY = 0;  // in a team's room, the handle is lower
    TabStrip m_tabs;
    ByTab<ChatLines> m_lines;
    PersonMenu m_person;
    InnerPop m_categories, m_fullText;
    BoardComposer m_composer;
    VoiceBar m_voice;

    bool m_expanded = false;
    E_ChatFrameTab m_tab = ChatNone;
    // The page on which the player wants to write once his town is linked; `ChatNone`: he links no town.
    E_ChatFrameTab m_linksFor = ChatNone;
    bool m_paused = false;  // no new messages are requested
    bool m_banned = false;
    bool m_asksFirst = true;  // asks the player before he uses a megaphone
    ByTab<int> m_unread{};
    // For the world and the board: the next answer may repeat messages, since the server doesn't know which
    // ones are still shown.
    ByTab<bool> m_mayRepeat{};
    ByTab<CoolDown> m_cooling;
    std::optional<TeamRoomChat> m_room;  // the room whose messages are shown
};
