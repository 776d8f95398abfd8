#include "Classes/UI/Chat/ChatFrame.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Chat/ChatRoom.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;
using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

namespace {

enum : uint32_t {
    TextWorld = 78,
    TextBoard = 34179,
    TextSmallTalk = 34227,
    TextLookForAClub = 34228,
    TextRoom = 34609,
    TextLeaveRoom = 34712,
    TextBanned = 34824,
    TextCallForMembers = 36047,
    TextGuild = 36051,
    TextNoGuild = 36115,
    TextSend = 991900,
    TextLinkFirst = 991940
};
constexpr int LongestText = 63, MessageSound = 1050;
constexpr float SlideSeconds = 0.3f, ShadeSeconds = 0.4f;
int thirdTab() { return chatRoom() ? ChatRoom : ChatBoard; }
int positionOf(int tab) { return std::min(tab, 3) - 1; }
bool mayInvite() { return Guild::isMember() && Guild::isManager(); }

}  // namespace

ChatFrame::ChatFrame() : BaseFrame("chat.xml") {}

// --- The panel

void ChatFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_panel, "Panel");
    find(m_shade, "CanvasBk");
    find(m_bar, "Panel.CanvasFrame.CanvasTop");
    m_tipHeight = get("Panel.CanvasTip")->getPositionY();
    hideBehindWindows(*get("Panel.CanvasTip"), [] { return chatRoom() != NoRoom; });  // teams need the chat
    onClick("CanvasBk", [this] { DoExpand(false); });
    onClick("Panel.CanvasTip", [this] {
        if (m_expanded || GetMainPlayer()->CheckName()) DoExpand(!m_expanded);
    });
    m_tabs.attach(this, {"Panel.CanvasFrame.CanvasTab_1", "Panel.CanvasFrame.CanvasTab_2",
                         "Panel.CanvasFrame.CanvasTab_3"});
    m_tabs.onChoose([this](int position) { tapTab(position == 2 ? thirdTab() : position + 1); });

    const ChatLines::Taps taps{
        .person = [this](D_Canvas* row, const ChatLine& line) { openPerson(row, line); },
        .whole = [this](D_Canvas* row, const ChatLine& line) { openWhole(row, line); },
        .join = [this](D_Canvas*, const ChatLine& line) { join(line); }};
    constexpr const char* lists[] = {"", "ListBoxWorld", "ListBoxConsortia", "ListBoxRoom", "ListBoxChat"};
    static_assert(std::size(lists) == ChatBoard + 1 &&
                  std::size(lists) == std::tuple_size_v<decltype(m_lines)>);
    for (int tab = ChatWorld; tab <= ChatBoard; ++tab)
        m_lines[size_t(tab)].attach(this, std::string("Panel.CanvasFrame.CanvasChat.") + lists[tab], taps);

    for (int tab = ChatWorld; tab <= ChatRoom; ++tab) edit(tab)->setInputMaxLength(LongestText);
    m_composer.attach(m_bar->Find<D_Label>("CanvasEditChat.CanvasSocialChatChoose.LabelText"));
    m_voice.attach(this, "Panel.CanvasFrame.CanvasTop", "Panel.CanvasFrame.CanvasVoiceTip",
                   [this] { return voiceTarget(); });
    onTap(m_bar->Find("CanvasSend"), this, [this] { send(); });
    onTap(m_bar->Find("CanvasPrivateSend"), this, [this] { sendToGuildOrRoom(); });
    onTap(m_bar->Find("BtnEmoji"), this, [this] { openEmojis(); });
    onTap(m_bar->Find("CanvasLink"), this, [this] { link(); });
    onTap(m_bar->Find("CanvasTrumpet"), this, [this] { buyMegaphones(); });
    onTap(m_bar->Find("CanvasEditChat.CanvasSocialChatChoose"), this, [this] { openCategories(); });
    onClick("Panel.CanvasFrame.ImgPause", [this] { setPaused(!m_paused); });
    initMenus();
}

void ChatFrame::_setText() {
    BaseFrame::_setText();
    for (int tab = ChatWorld; tab <= ChatRoom; ++tab) edit(tab)->SetTip(GetTextInfo(Texts::SaySomething));
    m_bar->SetText("CanvasPrivateSend.Label", TextSend);
    m_bar->SetText("CanvasLink.Label", TextLinkFirst);
    m_composer.reset();
    refreshTabs();
}

void ChatFrame::_initData() {
    BaseFrame::_initData();
    m_panel->stopActions();
    m_expanded = false;
    m_panel->setPositionX(place(false));
    m_shade->setVisible(false);
    show("Panel.CanvasFrame", false);
    hideMenus();
    m_tab = ChatNone;
    enterRoom();
    if (m_nShowUserId != GetMainPlayer()->GetUserId()) {
        for (int tab = ChatWorld; tab <= ChatRoom; ++tab) edit(tab)->SetText("");
        m_composer.reset();
    }
    refreshTabs();
    refreshBadge();
}

void ChatFrame::ShowFor(const ScreenTarget& target) {
    if (!IsShow()) Show();
    DoExpand(true, target.tab);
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
    if (AlertFrame::Instance()->IsShow() && AlertFrame::Instance()->kind() == AlertMegaphone)
        AlertFrame::Instance()->Close();
    BaseFrame::Close(animated);
}

void ChatFrame::ScreenOffsetChanged(int, int) {
    if (IsShow()) _initData();
}

void ChatFrame::DoExpand(bool open, int tab) {
    if (!IsShow()) return;
    if (open == m_expanded) {
        if (open && tab) setTab(tab);
        return;
    }
    if (open) {
        Screens::foldPanels();
        Screens::close("InviteFriendFrame", true);  // it would cover the chat
    }
    m_expanded = open;
    hideMenus();
    if (open) {
        m_linksFor = ChatNone;
        RequestChat(Chat1121::PanelOpened, "");
        m_mayRepeat = {true, true};
        GameFrame::Instance()->ResetControl();
        if (!tab) tab = m_unread[ChatGuild] ? ChatGuild : chatRoom() ? ChatRoom : ChatWorld;
        setTab(tab);
        fetch();
    } else {
        m_voice.cancel();
        StepManager::Instance()->checkStep(true);
    }
    slide(open);
    refreshBadge();
}

// The panel's X position, at the side where reading begins.
float ChatFrame::place(bool open) {
    const D_UI& ui = *D_UI::Instance();
    const D_Control* tip = get("Panel.CanvasTip");
    if (!IsArial()) return float(ui.GetScreenOffsetL()) - (open ? 0 : tip->getPositionX());
    const float edge = layout()->GetRoot()->getContentSize().width - float(ui.GetScreenOffsetR());
    return edge -
           (open ? m_panel->getContentSize().width : tip->getPositionX() + tip->getContentSize().width);
}

void ChatFrame::slide(bool open) {
    D_Control* body = get("Panel.CanvasFrame");
    if (open) body->setVisible(true);
    m_shade->setVisible(open);
    if (open) {
        auto* ground = get<D_Image>("CanvasBk.ImgBkg");
        ground->setOpacity(0);
        ground->run(FadeIn::create(ShadeSeconds));
    }
    m_panel->stopActions();
    m_panel->run(Sequence::create(MoveTo::create(SlideSeconds, {place(open), m_panel->getPositionY()}),
                                  Call::create(bind(this, [=] { body->setVisible(open); }))));
}

void ChatFrame::Clear() {
    if (!layout()) return;
    m_voice.cancel();
    VoicePlayer::stop();
    for (ChatLines& lines : m_lines)
        if (lines.list()) lines.clear();
    m_unread = {};
    for (CoolDown& cooling : m_cooling) cooling.elapsed = 0;
    m_asksFirst = true;
    refreshBadge();
}

// Clears the page of a guild or room that the player has left, with what he was writing there.
void ChatFrame::forget(int tab) {
    m_lines[size_t(tab)].clear();
    m_unread[size_t(tab)] = 0;
    edit(tab)->SetText("");
}

void ChatFrame::enterRoom() {
    const std::pair<int, int32_t> now{chatRoom(), roomNumber()};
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

void ChatFrame::tapTab(int tab) {
    if (tab == ChatGuild && !Guild::isMember()) {
        const bool mayLook = GetMainPlayer()->GetConsoritiaBuildingLevel() > 0;
        return say(mayLook ? GetTextInfo(TextNoGuild) : whyNoHouse(Houses::ClubHouse));
    }
    setTab(tab);
    fetch();
}

void ChatFrame::setTab(int tab) {
    // Messages may have arrived on this tab while the panel was folded, so its count is also cleared if it
    // was selected before.
    m_unread[size_t(tab)] = 0;
    if (tab == m_tab) return refreshTabs();
    m_tab = tab;
    hideMenus();
    refreshTabs();
    for (int i = ChatWorld; i <= ChatBoard; ++i) m_lines[size_t(i)].list()->setVisible(i == tab);
    const bool everybody = tab == ChatWorld || tab == ChatBoard;
    m_voice.setMode(VoiceBar::Text);
    m_voice.enableVoice(!everybody && !IsVelmoraVersion());  // the partner's edition has no voice clips here
    m_bar->Show("CanvasTypeVoice", tab != ChatWorld);
    for (int i = ChatWorld; i <= ChatRoom; ++i) edit(i)->setVisible(i == tab);
    m_bar->Show("CanvasEditChat.CanvasSocialChatChoose", tab == ChatBoard);
    m_bar->Show("CanvasSend", everybody);
    m_bar->Show("CanvasPrivateSend", !everybody);
    m_bar->Show("CanvasTrumpet", tab == ChatWorld);
    m_bar->Show("BtnEmoji", tab != ChatBoard);
    show("Panel.CanvasFrame.ImgPause", everybody);
    refreshSend(0);
}

void ChatFrame::refreshTabs() {
    m_tabs.setText(0, TextWorld);
    const std::string guild = GetTextInfo(TextGuild);
    m_tabs.tab(1)->SetText("Label", m_unread[ChatGuild] ? nameAndCount(guild, m_unread[ChatGuild]) : guild);
    m_tabs.setText(2, chatRoom() ? TextRoom : TextBoard);
    constexpr float lowerInRooms = 160;
    get("Panel.CanvasTip")->setPositionY(m_tipHeight - (chatRoom() ? uiScaled(lowerInRooms) : 0));
    if (m_tab) m_tabs.select(positionOf(m_tab));
}

// Requests the newest messages of the world or the board.
void ChatFrame::fetch() {
    if (m_paused) return;
    if (m_tab == ChatWorld) RequestGetWorldChat(Chat1121::World);
    if (m_tab == ChatBoard) RequestGetWorldChat(Chat1121::Board);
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
    refreshSend(seconds);
    // If the player has linked his town in order to write, opens the page again on which he was.
    if (m_linksFor && mayWrite() && !Screens::isWindowOpen()) DoExpand(true, m_linksFor);
}

void ChatFrame::LoadFrame() {
    for (ChatLines& lines : m_lines)
        if (lines.list()) lines.layOutOne();
}

void ChatFrame::refreshBadge() {
    constexpr float blink = 1;
    const int unread = m_unread[ChatGuild] + m_unread[ChatRoom];
    const bool shown = !m_expanded && unread > 0;
    show("Panel.CanvasTip.NumCanvas", shown);
    setText("Panel.CanvasTip.NumCanvas.NumLabel", std::to_string(unread));
    auto* sign = get<D_Image>("Panel.CanvasTip.ImgMessage");
    sign->stopActions();
    sign->setOpacity(255);
    sign->setVisible(shown);
    if (shown)
        sign->run(RepeatForever::create(Sequence::create(FadeOut::create(blink), FadeIn::create(blink))));
}

void ChatFrame::count(int tab, bool loud) {
    if (isReading(tab)) return;
    ++m_unread[size_t(tab)];
    if (loud) AudioManager::Instance()->PlayEffect(MessageSound);
    refreshTabs();
    refreshBadge();
}

// --- Menus

void ChatFrame::initMenus() {
    const std::string frame = "Panel.CanvasFrame.";
    m_person.attach(this, frame + "PersonMenu", frame + "MenuShade", EntranceChat,
                    [this] { DoExpand(false); });
    m_person.mayLeave = [] {
        if (chatRoom()) say(TextLeaveRoom);  // the player would miss the start of the room's battle
        return !chatRoom();
    };
    m_categories.attach(this, frame + "CanvasMsgChoosePopMenu", frame + "MenuShade");
    m_whole.attach(this, frame + "CanvasConsortiaTip", frame + "MenuShade");
    for (int category = BoardTalk; category <= BoardSeeksMembers; ++category)
        onTap(m_categories.canvas()->Find("CanvasPopMenuItem" + std::to_string(category)), this,
              [this, category] {
                  m_categories.hide();
                  m_composer.choose(BoardCategory(category));
              });
}

void ChatFrame::hideMenus() {
    m_person.hide();
    m_categories.hide();
    m_whole.hide();
    EmojiWorldFrame::Instance()->Close();
}

void ChatFrame::openPerson(D_Canvas* row, const ChatLine& line) {
    if (line.sender <= 0 || line.sender == GetMainPlayer()->GetUserId()) return hideMenus();
    std::vector<PersonChoice> choices{PersonVisit, PersonTalk, PersonBefriend, PersonBlock};
    if (line.seeksGuild && mayInvite()) choices.push_back(PersonInvite);
    m_person.open(row->Find("ImgContent"), {line.sender, line.bubble.name}, choices);
}

void ChatFrame::openWhole(D_Canvas* row, const ChatLine& line) {
    m_whole.canvas()->SetText("LabelContent", line.whole);
    m_whole.showBelow(row->Find("ImgContent"));
}

void ChatFrame::join(const ChatLine& line) {
    const Player* player = GetMainPlayer();
    if (!Guild::isMember() && !player->GetName().empty() && player->GetConsoritiaBuildingLevel() < 1)
        return say(whyNoHouse(Houses::ClubHouse));
    Guild::join({.id = line.joins, .neededPower = line.neededPower});
}

void ChatFrame::openCategories() {
    struct Entry {
        BoardCategory category;
        uint32_t name;
        bool isOffered;
    };
    const bool mayJoin = !Guild::isMember() && GetMainPlayer()->GetConsoritiaBuildingLevel() > 0;
    // From the bottom to the top.
    const Entry entries[] = {{BoardSeeksMembers, TextCallForMembers, mayInvite()},
                             {BoardSeeksGuild, TextLookForAClub, mayJoin},
                             {BoardTalk, TextSmallTalk, true}};
    D_Canvas* menu = m_categories.canvas();
    auto number = int(std::ranges::count(entries, true, &Entry::isOffered));
    float y = 0;
    for (const Entry& entry : entries) {
        auto* item = menu->Find<D_Canvas>("CanvasPopMenuItem" + std::to_string(entry.category));
        item->setVisible(entry.isOffered);
        if (!entry.isOffered) continue;
        item->SetText("Label", formatText("%d.%s", number--, GetTextInfo(entry.name)));
        item->setPositionY(y);
        y += item->getContentSize().height;
    }
    menu->setContentSize({menu->getContentSize().width, y});
    m_categories.show();
}

void ChatFrame::openEmojis() {
    if (m_banned && m_tab == ChatWorld) return say(TextBanned);
    hideMenus();
    SetPopFrame(EmojiWorldFrame::Instance());
    constexpr int64_t noSinglePlayer = -1;
    EmojiWorldFrame::Instance()->Show(get<D_Canvas>("Panel.CanvasFrame.CanvasEmoji"), channel(),
                                      noSinglePlayer);
}

std::optional<VoiceTarget> ChatFrame::voiceTarget() const {
    if (m_tab == ChatGuild && Guild::isMember())
        return VoiceTarget{VoiceChannel::OwnGuild, Guild::record().guildId};
    if (m_tab == ChatRoom && chatRoom()) return VoiceTarget{*roomChannel(), 0};
    return {};
}
