// Sends the player's messages, after checking whether he may write and can pay.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/Widgets/D_EditBox.h"

using namespace engine;
using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

namespace {

enum : uint32_t {
    TextBanned = 34824,
    TextNoTrumpet = 34827,
    TextTooPoor = 36132,
    TextWaitToJoin = 36164,
    TextSend = 991900,
    TextLinkToWrite = 991932
};

}  // namespace

// --- The open page's input, and where it sends to

D_EditBox* ChatFrame::edit(E_ChatFrameTab tab) const {
    const char* name = pages()[tab].edit;
    return name ? m_bar->Find<D_EditBox>(std::string("CanvasEditChat.") + name) : nullptr;
}

std::vector<D_EditBox*> ChatFrame::edits() const {
    std::vector<D_EditBox*> all;
    for (const Page& page : pages())
        if (page.edit) all.push_back(edit(page.tab));
    return all;
}

Chat1121::Channel ChatFrame::channel() const {
    const std::optional<TeamRoomChat> team = teamRoomChat();
    return m_tab == ChatRoom && team ? team->channel : page().channel;
}

std::optional<VoiceTarget> ChatFrame::voiceTarget() const {
    if (m_tab == ChatGuild && Guild::isMember())
        return VoiceTarget{VoiceChannel::OwnGuild, Guild::record().guildId};
    const std::optional<TeamRoomChat> team = teamRoomChat();
    if (m_tab == ChatRoom && team) return VoiceTarget{.channel = team->voiceChannel};
    return {};
}

// --- Before sending

void ChatFrame::buyMegaphones() {
    const T_Cash_Good_Info* offer = GetCashGoodInfo(Megaphone);
    if (!offer || playerItemShops->GetCashGoodBought(Megaphone) >= offer->DayMax)
        return say(Texts::NoMoreOfThis);
    constexpr FormBase* noCaller = nullptr;  // the window opens the chat again by itself
    PayItemAlertFrame::Instance()->DoPay(PayItemFromChat, noCaller);
}

bool ChatFrame::mayWrite() {
    return g_bAmazonLanguage || isSimplifiedChinese() || AuthManager::Instance()->isBound;
}

void ChatFrame::link() {
    m_linksFor = m_tab;
    SettingFrame::Instance()->Show();
    SettingFrame::Instance()->SetFrameTab(SettingBind);
}

bool ChatFrame::CheckSend() {
    if (!mayWrite()) {
        m_linksFor = m_tab;
        AlertFrame::Instance()->Show(AlertLinkAccount);
        AlertFrame::Instance()->SetTip(GetTextInfo(TextLinkToWrite));
        return false;
    }
    if (!page().costs) return true;
    if (CItemMgr::Instance()->GetItemNumByID(page().costs) == 0) {
        say(TextNoTrumpet);
        return false;
    }
    if (!m_asksFirst) return true;
    m_asksFirst = false;
    const bool sendsEmoji = EmojiWorldFrame::Instance()->IsShow();
    DoExpand(false);
    AlertFrame::Instance()->Show(AlertMegaphone, {sendsEmoji});
    return false;
}

// --- Sending

void ChatFrame::openEmojis() {
    if (m_banned && page().isPublic) return say(TextBanned);
    hideMenus();
    SetPopFrame(EmojiWorldFrame::Instance());
    EmojiWorldFrame::Instance()->Show(get<D_Canvas>("Panel.CanvasFrame.CanvasEmoji"), channel());
}

void ChatFrame::sendToAll() {
    EmojiWorldFrame::Instance()->Close();
    if (m_banned) return say(TextBanned);
    if (m_tab == ChatWorld && edit(ChatWorld)->GetText().empty()) return;
    if (!CheckSend()) return;
    if (m_tab == ChatWorld)
        SendWorldChat();
    else
        sendPost();
}

// Also called when the player has confirmed `AlertMegaphone`. The panel was closed for that question.
void ChatFrame::SendWorldChat() {
    const std::string text = edit(ChatWorld)->GetText();
    if (text.empty()) return;
    m_tab = ChatWorld;  // the page that `DoSendChatCompleted` shows
    RequestChat(Chat1121::World, text);
    DoSendChatCompleted();
}

void ChatFrame::sendToGuildOrRoom() {
    EmojiWorldFrame::Instance()->Close();
    if (!CheckSend()) return;
    const std::string text = edit(m_tab)->GetText();
    if (!text.empty()) RequestChat(channel(), text);
    edit(m_tab)->SetText("");
    m_composer.reset();
    hideMenus();
}

void ChatFrame::sendPost() {
    const std::string& post = m_composer.post();
    const std::optional<BoardCategory> category = Board::categoryOf(post);
    if (!category) return;  // the player hasn't chosen a post yet
    if (category == BoardSeeksMembers) {
        const int32_t price = guildTables().guildCosts().InviteMoney;
        if (GetMainPlayer()->GetConsoritiaBuildingLevel() < 1) return say(whyNoHouse(Houses::ClubHouse));
        if (Guild::record().wealth < price) return say(TextTooPoor);
        // After the payment, ChatScreens.cpp requests the call for members.
        return PayAlertFrame::Instance()->DoPay(PayGuildWealth, price, PayGuildInvitation, {});
    }
    if (category == BoardSeeksGuild && playerGuild->joinWait() > 0) return say(TextWaitToJoin);
    RequestChat(Chat1121::Board, post);
    DoSendChatCompleted();
}

// --- After sending

void ChatFrame::DoSendChatCompleted() {
    m_cooling[m_tab] = {.length = page().wait};
    // On the pages of the guild and the room, an unfinished text stays when the player sends an emoji.
    if (m_tab == ChatBoard) m_composer.reset();
    if (m_tab == ChatWorld) edit(ChatWorld)->SetText("");
    if (m_paused) setPaused(false);  // so that the player sees his message
    hideMenus();
    DoExpand(true, m_tab);
    refreshSend();
}

void ChatFrame::coolDown(float seconds) {
    for (CoolDown& cooling : m_cooling) {
        if (cooling.left() > 0) cooling.elapsed += seconds;
        if (cooling.left() < 1) cooling = {};
    }
}

void ChatFrame::refreshSend() {
    const int left = m_cooling[m_tab].left();
    m_bar->Enable("CanvasSend", left < 1);
    m_bar->Enable("BtnEmoji", left < 1);
    // If the player may not write, a button to link his town covers the input. He may still record voice
    // clips.
    m_bar->Show("CanvasLink", !mayWrite() && !m_bar->Find("CanvasRecord")->isVisible());
    m_bar->SetText("CanvasSend.Label", left > 0 ? secondsText(left) : GetTextInfo(TextSend));
    m_bar->SetText("CanvasTrumpet.LabelNum", std::to_string(CItemMgr::Instance()->GetItemNumByID(Megaphone)));
}
