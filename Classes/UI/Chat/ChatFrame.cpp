#include "Classes/UI/Chat/ChatFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;
using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

namespace {

enum : uint32_t {
    TextWorld = 78,
    TextBoard = 34179,
    TextRoom = 34609,
    TextGuild = 36051,
    TextNoGuild = 36115,
    TextSend = 991900,
    TextLinkFirst = 991940
};
constexpr int LongestText = sizeof(Chat1121::text) - 1, MessageSound = 1050;
constexpr float SlideSeconds = 0.3f, ShadeSeconds = 0.4f;

// The row of tabs, from left to right.
std::array<E_ChatFrameTab, 3> shownTabs() {
    return {ChatWorld, ChatGuild, teamRoomChat() ? ChatRoom : ChatBoard};
}

}  // namespace

ChatFrame::ChatFrame() : BaseFrame("chat.xml") {}

std::span<const ChatFrame::Page> ChatFrame::pages() {
    constexpr bool isPublic = true;
    static constexpr Page pages[] = {
        {ChatNone},
        {ChatWorld, TextWorld, "ListBoxWorld", "EditChat_1", Chat1121::World, isPublic, 5, Megaphone},
        {ChatGuild, TextGuild, "ListBoxConsortia", "EditChat_3", Chat1121::OwnGuild},
        {ChatRoom, TextRoom, "ListBoxRoom", "EditChat_4", Chat1121::TeamDungeon},
        {ChatBoard, TextBoard, "ListBoxChat", nullptr, Chat1121::Board, isPublic, 30}};
    static_assert(hasRowForEach(pages, &Page::tab, ChatNone, ChatBoard));
    return pages;
}

// --- The panel

void ChatFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_panel, "Panel");
    find(m_shade, "CanvasBk");
    find(m_bar, "Panel.CanvasFrame.CanvasTop");
    find(m_handle, "Panel.CanvasTip");
    m_handleY = m_handle->getPositionY();
    hideBehindWindows(*m_handle, [] { return teamRoomChat().has_value(); });  // teams need the chat
    onClick("CanvasBk", [this] { DoExpand(false); });
    onClick("Panel.CanvasTip", [this] {
        if (m_expanded || GetMainPlayer()->CheckName()) DoExpand(!m_expanded);
    });
    m_tabs.attach(this, {"Panel.CanvasFrame.CanvasTab_1", "Panel.CanvasFrame.CanvasTab_2",
                         "Panel.CanvasFrame.CanvasTab_3"});
    m_tabs.onChoose([this](int position) { tapTab(shownTabs()[size_t(position)]); });
    attachLists();
    attachBar();
    onClick("Panel.CanvasFrame.ImgPause", [this] { setPaused(!m_paused); });
    initMenus();
}

void ChatFrame::attachLists() {
    const ChatLines::Taps taps{
        .bubble = [this](D_Canvas* row, const ChatLine& line) { openPerson(row, line); },
        .more = [this](D_Canvas* row, const ChatLine& line) { openFullText(row, line); },
        .join = [this](D_Canvas*, const ChatLine& line) { join(line); }};
    for (const Page& page : pages())
        if (page.list)
            m_lines[page.tab].attach(this, std::string("Panel.CanvasFrame.CanvasChat.") + page.list, taps);
}

void ChatFrame::attachBar() {
    for (D_EditBox* edit : edits()) edit->setInputMaxLength(LongestText);
    m_composer.attach(m_bar->Find<D_Label>("CanvasEditChat.CanvasSocialChatChoose.LabelText"));
    m_voice.attach(this, "Panel.CanvasFrame.CanvasTop", "Panel.CanvasFrame.CanvasVoiceTip",
                   [this] { return voiceTarget(); });
    onTap(m_bar->Find("CanvasSend"), this, [this] { sendToAll(); });
    onTap(m_bar->Find("CanvasPrivateSend"), this, [this] { sendToGuildOrRoom(); });
    onTap(m_bar->Find("BtnEmoji"), this, [this] { openEmojis(); });
    onTap(m_bar->Find("CanvasLink"), this, [this] { link(); });
    onTap(m_bar->Find("CanvasTrumpet"), this, [this] { buyMegaphones(); });
    onTap(m_bar->Find("CanvasEditChat.CanvasSocialChatChoose"), this, [this] { openCategories(); });
}

void ChatFrame::_setText() {
    BaseFrame::_setText();
    for (D_EditBox* edit : edits()) edit->SetTip(GetTextInfo(Texts::SaySomething));
    m_bar->SetText("CanvasPrivateSend.Label", TextSend);
    m_bar->SetText("CanvasLink.Label", TextLinkFirst);
    m_composer.reset();
    refreshTabs();
}

void ChatFrame::_initData() {
    BaseFrame::_initData();
    m_panel->stopActions();
    m_expanded = false;
    m_panel->setPositionX(panelX(m_expanded));
    m_shade->setVisible(false);
    show("Panel.CanvasFrame", false);
    hideMenus();
    m_tab = ChatNone;
    enterRoom();
    if (m_nShowUserId != GetMainPlayer()->GetUserId()) {
        for (D_EditBox* edit : edits()) edit->SetText("");
        m_composer.reset();
    }
    refreshTabs();
    refreshBadge();
}

void ChatFrame::ShowFor(const ScreenTarget& target) {
    if (!IsShow()) Show();
    DoExpand(true, E_ChatFrameTab(target.tab));
}

void ChatFrame::Close(bool animated) {
    if (!IsShow()) return;
    m_voice.cancel();
    hideMenus();
    m_panel->stopActions();
    m_unread[ChatRoom] = 0;
    m_expanded = false;
    // Closes questions that the chat may have opened, since nothing would follow an answer.
    if (PayItemAlertFrame::Instance()->IsShow()) PayItemAlertFrame::Instance()->Close();
    if (AlertFrame::Instance()->isOpenFor({AlertMegaphone})) AlertFrame::Instance()->Close();
    BaseFrame::Close(animated);
}

void ChatFrame::ScreenOffsetChanged(int, int) {
    if (IsShow()) _initData();
}

void ChatFrame::DoExpand(bool open, E_ChatFrameTab tab) {
    if (!IsShow()) return;
    if (open == m_expanded) {
        if (open && tab) setTab(tab);
        return;
    }
    if (open) {
        Screens::foldPanels();  // the other panels, since this one doesn't count as expanded yet
        constexpr bool animated = true;
        Screens::close("InviteFriendFrame", animated);  // it would cover the chat
    }
    m_expanded = open;
    hideMenus();
    if (open) {
        m_linksFor = ChatNone;
        RequestChat(Chat1121::PanelOpened, "");
        m_mayRepeat.fill(true);
        GameFrame::Instance()->ResetControl();
        setTab(tab ? tab : firstTab());
        fetch();
    } else {
        m_voice.cancel();
        constexpr bool mayLookAtQueue = true;
        StepManager::Instance()->checkStep(mayLookAtQueue);
    }
    slide(open);
    refreshBadge();
}

E_ChatFrameTab ChatFrame::firstTab() const {
    if (m_unread[ChatGuild]) return ChatGuild;
    return teamRoomChat() ? ChatRoom : ChatWorld;
}

// The panel's X position, at the side where reading begins. `open` false: only its handle can be seen.
float ChatFrame::panelX(bool open) const {
    const D_UI& ui = *D_UI::Instance();
    if (!IsArial()) return float(ui.GetScreenOffsetL()) - (open ? 0 : m_handle->getPositionX());
    const float edge = layout()->GetRoot()->getContentSize().width - float(ui.GetScreenOffsetR());
    const float handleEnd = m_handle->getPositionX() + m_handle->getContentSize().width;
    return edge - (open ? m_panel->getContentSize().width : handleEnd);
}

void ChatFrame::slide(bool open) {
    D_Control* body = get("Panel.CanvasFrame");
    if (open) body->setVisible(true);
    m_shade->setVisible(open);
    if (open) {
        auto* shadeImage = get<D_Image>("CanvasBk.ImgBkg");
        shadeImage->setOpacity(0);
        shadeImage->run(FadeIn::create(ShadeSeconds));
    }
    m_panel->stopActions();
    m_panel->run(Sequence::create(MoveTo::create(SlideSeconds, {panelX(open), m_panel->getPositionY()}),
                                  Call::create(bind(this, [=] { body->setVisible(open); }))));
}

void ChatFrame::Clear() {
    if (!layout()) return;
    m_voice.cancel();
    VoicePlayer::stopPulsing();
    for (ChatLines& lines : m_lines)
        if (lines.list()) lines.clear();
    m_unread = {};
    for (CoolDown& cooling : m_cooling) cooling.elapsed = 0;  // a wait that hasn't ended begins anew
    m_asksFirst = true;
    refreshBadge();
}

// Clears the page of a guild or room that the player has left, with what he was writing there.
void ChatFrame::forget(E_ChatFrameTab tab) {
    m_lines[tab].clear();
    m_unread[tab] = 0;
    edit(tab)->SetText("");
}

void ChatFrame::enterRoom() {
    const std::optional<TeamRoomChat> now = teamRoomChat();
    if (std::exchange(m_room, now) != now) forget(ChatRoom);
}

void ChatFrame::leaveGuild() {
    if (!layout()) return;
    forget(ChatGuild);
    if (m_tab == ChatGuild) setTab(ChatWorld);
    refreshTabs();
    refreshBadge();
}

// --- Tabs

void ChatFrame::tapTab(E_ChatFrameTab tab) {
    if (tab == ChatGuild && !Guild::isMember()) {
        const bool hasClubHouse = GetMainPlayer()->GetConsoritiaBuildingLevel() > 0;
        return say(hasClubHouse ? GetTextInfo(TextNoGuild) : whyNoHouse(Houses::ClubHouse));
    }
    setTab(tab);
    fetch();
}

void ChatFrame::setTab(E_ChatFrameTab tab) {
    // Messages may have arrived on this tab while the panel was folded, so its count is also cleared if it
    // was selected before.
    m_unread[tab] = 0;
    if (tab == m_tab) return refreshTabs();
    m_tab = tab;
    hideMenus();
    refreshTabs();
    for (const Page& each : pages()) {
        if (each.list) m_lines[each.tab].list()->setVisible(each.tab == tab);
        if (each.edit) edit(each.tab)->setVisible(each.tab == tab);
    }
    const Page& opened = page();
    m_voice.setMode(VoiceBar::Text);
    // The partner's edition has no voice clips here.
    m_voice.enableVoice(!opened.isPublic && !IsVelmoraVersion());
    m_bar->Show("CanvasTypeVoice", !opened.costs);
    m_bar->Show("CanvasTrumpet", opened.costs);
    m_bar->Show("CanvasEditChat.CanvasSocialChatChoose", !opened.edit);
    m_bar->Show("BtnEmoji", opened.edit);
    m_bar->Show("CanvasSend", opened.isPublic);
    m_bar->Show("CanvasPrivateSend", !opened.isPublic);
    show("Panel.CanvasFrame.ImgPause", opened.isPublic);
    refreshSend();
}

void ChatFrame::refreshTabs() {
    int position = 0;
    for (E_ChatFrameTab tab : shownTabs()) {
        const std::string title = GetTextInfo(pages()[tab].title);
        const int unread = tab == ChatGuild ? m_unread[tab] : 0;
        m_tabs.tab(position)->SetText("Label", unread ? nameAndCount(title, unread) : title);
        if (tab == m_tab) m_tabs.select(position);
        ++position;
    }
    constexpr float lowerInRooms = 160;
    m_handle->setPositionY(m_handleY - (teamRoomChat() ? uiScaled(lowerInRooms) : 0));
}

void ChatFrame::fetch() {
    if (!m_paused && page().isPublic) RequestGetWorldChat(page().channel);
}

void ChatFrame::setPaused(bool paused) {
    m_paused = paused;
    setPicture("Panel.CanvasFrame.ImgPause",
               paused ? "ui/res/chat/chat_start.png" : "ui/res/chat/chat_pause.png");
    if (!paused) fetch();
}

void ChatFrame::Update(float seconds) {
    if (!layout()) return;
    if (IsShow() && m_expanded) fetch();
    coolDown(seconds);
    refreshSend();
    // If the player has linked his town in order to write, opens the page again on which he was.
    if (m_linksFor && mayWrite() && !Screens::isWindowOpen()) DoExpand(true, m_linksFor);
}

void ChatFrame::LoadFrame() {
    for (ChatLines& lines : m_lines)
        if (lines.list()) lines.showNext();
}

void ChatFrame::refreshBadge() {
    constexpr float blink = 1;
    const int unread = m_unread[ChatGuild] + m_unread[ChatRoom];
    const bool shown = !m_expanded && unread > 0;
    m_handle->Show("NumCanvas", shown);
    m_handle->SetText("NumCanvas.NumLabel", std::to_string(unread));
    auto* sign = m_handle->Find<D_Image>("ImgMessage");
    sign->stopActions();
    sign->setOpacity(255);
    sign->setVisible(shown);
    if (shown)
        sign->run(RepeatForever::create(Sequence::create(FadeOut::create(blink), FadeIn::create(blink))));
}

void ChatFrame::countUnread(E_ChatFrameTab tab, bool loud) {
    if (m_expanded && m_tab == tab) return;
    ++m_unread[tab];
    if (loud) AudioManager::Instance()->PlayEffect(MessageSound);
    refreshTabs();
    refreshBadge();
}
