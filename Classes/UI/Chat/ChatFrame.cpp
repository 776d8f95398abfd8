#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/Data/Lists.h"

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Utf8.h"

using namespace engine;
using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

namespace {

enum : uint32_t {
    TextWorld = 78,
    TextBoard = 34179,
    TextSmallTalk = 34227,
    TextLookForAClub = 34228,
    TextRoom = 34609,
    TextBossHourChanged = 34630,
    TextFlameLit = 34633,
    TextLeaveRoom = 34712,
    TextBanned = 34824,
    TextGame = 34825,
    TextNoTrumpet = 34827,
    TextHasJoined = 36042,
    TextHasLeft = 36043,
    TextLeadsTheClub = 36045,
    TextSeeksMembers = 36046,
    TextCallForMembers = 36047,
    TextGuild = 36051,
    TextNoGuild = 36115,
    TextHasGivenKeepsakes = 36131,
    TextTooPoor = 36132,
    TextGuildNews = 36139,
    TextNeedsHouse = 36159,
    TextWaitToJoin = 36164,
    TextBossAwake = 36183,
    TextTerritory = 101010,
    TextGiftWaits = 101031,
    TextSend = 991900,
    TextNightBegins = 991931,
    TextLinkToWrite = 991932
};
constexpr uint16_t Trumpet = 34;
constexpr int EntranceChat = 3, LongestText = 63, MessageSound = 1050;
constexpr size_t ShortText = 64;  // of a guild: what is longer is cut
constexpr float SlideSeconds = 0.3f, ShadeSeconds = 0.4f;

// Seconds until the next line; 0: at once.
int coolDownOf(int tab) { return tab == ChatWorld ? 5 : tab == ChatBoard ? 30 : 0; }

// Where a team gathers: its chat takes the place of the board.
enum Room : uint8_t { NoRoom = 0, DungeonRoom = Chat1121::TeamDungeon, DefendRoom = Chat1121::TeamDefend };
Room room() {
    return playerTeamDefend->room() ? DefendRoom : playerTeamDungeon->room() ? DungeonRoom : NoRoom;
}
int thirdTab() { return room() ? ChatRoom : ChatBoard; }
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
    onClick("CanvasBk", [this] { DoExpand(false); });
    onClick("Panel.CanvasTip", [this] {
        if (m_expanded || GetMainPlayer()->CheckName()) DoExpand(!m_expanded);
    });
    m_tabs.attach(this, {"Panel.CanvasFrame.CanvasTab_1", "Panel.CanvasFrame.CanvasTab_2",
                         "Panel.CanvasFrame.CanvasTab_3"});
    m_tabs.setLook({90, 70});
    m_tabs.onChoose([this](int position) { tapTab(position == 2 ? thirdTab() : position + 1); });

    const ChatLines::Taps taps{[this](D_Canvas* row, const ChatLine& line) { openPerson(row, line); },
                               [this](D_Canvas* row, const ChatLine& line) { openWhole(row, line); },
                               [this](D_Canvas*, const ChatLine& line) { join(line); }};
    constexpr const char* lists[] = {"", "ListBoxWorld", "ListBoxConsortia", "ListBoxRoom", "ListBoxChat"};
    for (int tab = ChatWorld; tab <= ChatBoard; ++tab)
        m_lines[size_t(tab)].attach(this, std::string("Panel.CanvasFrame.CanvasChat.") + lists[tab], taps);

    for (int tab = ChatWorld; tab <= ChatRoom; ++tab) edit(tab)->setInputMaxLength(LongestText);
    m_composer.attach(m_bar->Find<D_Label>("CanvasEditChat.CanvasSocialChatChoose.LabelText"));
    m_voice.attach(this, "Panel.CanvasFrame.CanvasTop", "Panel.CanvasFrame.CanvasVoiceTip",
                   [this] { return voiceTarget(); });
    onTap(m_bar->Find("CanvasSend"), this, [this] { send(); });
    onTap(m_bar->Find("CanvasPrivateSend"), this, [this] { sendToFew(); });
    onTap(m_bar->Find("BtnEmoji"), this, [this] { openEmojis(); });
    onTap(m_bar->Find("CanvasTrumpet"), this, [this] { buyTrumpets(); });
    onTap(m_bar->Find("CanvasEditChat.CanvasSocialChatChoose"), this, [this] { openCategories(); });
    onClick("Panel.CanvasFrame.ImgPause", [this] { setPaused(!m_paused); });
    initMenus();
}

void ChatFrame::_setText() {
    BaseFrame::_setText();
    for (int tab = ChatWorld; tab <= ChatRoom; ++tab) edit(tab)->SetTip(GetTextInfo(Texts::SaySomething));
    m_bar->SetText("CanvasPrivateSend.Label", TextSend);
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
    // What it has asked is answered by nobody any more.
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
        Screens::close("InviteFriendFrame", true);  // it lies over a room, and would over the chat
    }
    m_expanded = open;
    hideMenus();
    if (open) {
        RequestChat(Chat1121::PanelOpened, "");
        GameFrame::Instance()->ResetControl();
        if (!tab) tab = m_unread[ChatGuild] ? ChatGuild : room() ? ChatRoom : ChatWorld;
        setTab(tab);
        fetch();
    } else {
        m_voice.cancel();
        StepManager::Instance()->checkStep(true);
    }
    slide(open);
    refreshBadge();
}

// At the edge where the player begins to read.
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

// --- Tabs

void ChatFrame::tapTab(int tab) {
    if (tab == ChatGuild && !Guild::isMember()) return say(TextNoGuild);
    setTab(tab);
    fetch();
}

void ChatFrame::setTab(int tab) {
    // Also of the tab that was open when the panel was folded.
    m_unread[size_t(tab)] = 0;
    if (tab == m_tab) return refreshTabs();
    m_tab = tab;
    hideMenus();
    refreshTabs();
    for (int i = ChatWorld; i <= ChatBoard; ++i) m_lines[size_t(i)].list()->setVisible(i == tab);
    const bool everybody = tab == ChatWorld || tab == ChatBoard;
    m_voice.setMode(VoiceBar::Text);
    m_voice.enableVoice(!everybody && !IsVelmoraVersion());  // the partner's players write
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
    m_tabs.setText(2, room() ? TextRoom : TextBoard);
    constexpr float lowerInRooms = 160;
    get("Panel.CanvasTip")->setPositionY(m_tipHeight - (room() ? uiScaled(lowerInRooms) : 0));
    if (m_tab) m_tabs.select(positionOf(m_tab));
}

// The newest lines of the world or the board come only on request.
void ChatFrame::fetch() {
    if (m_tab == ChatWorld) RequestGetWorldChat(Chat1121::World);
    if (m_tab == ChatBoard && !m_paused) RequestGetWorldChat(Chat1121::Board);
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
        if (room()) say(TextLeaveRoom);  // he would miss the start
        return !room();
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
        return say(TextNeedsHouse);
    Guild::join(line.joins, 0, 1, line.neededPower);
}

void ChatFrame::openCategories() {
    constexpr uint32_t names[] = {TextSmallTalk, TextLookForAClub, TextCallForMembers};
    const bool mayJoin = !Guild::isMember() && GetMainPlayer()->GetConsoritiaBuildingLevel() > 0;
    const bool offered[] = {true, mayJoin, mayInvite()};
    int number = 0;
    float y = 0;
    for (int i = 2; i >= 0; --i) {
        auto* entry = m_categories.canvas()->Find<D_Canvas>("CanvasPopMenuItem" + std::to_string(i + 1));
        entry->setVisible(offered[i]);
        if (offered[i]) ++number;
    }
    for (int i = 2; i >= 0; --i) {
        if (!offered[i]) continue;
        auto* entry = m_categories.canvas()->Find<D_Canvas>("CanvasPopMenuItem" + std::to_string(i + 1));
        entry->SetText("Label", formatText("%d.%s", number--, GetTextInfo(names[i])));
        entry->setPositionY(y);
        y += entry->getContentSize().height;
    }
    D_Canvas* menu = m_categories.canvas();
    menu->setContentSize({menu->getContentSize().width, y});
    m_categories.show();
}

void ChatFrame::openEmojis() {
    if (m_banned && m_tab == ChatWorld) return say(TextBanned);
    hideMenus();
    SetPopFrame(EmojiWorldFrame::Instance());
    const uint8_t channel = m_tab == ChatGuild  ? uint8_t(Chat1121::OwnGuild)
                            : m_tab == ChatRoom ? uint8_t(room())
                                                : uint8_t(Chat1121::World);
    EmojiWorldFrame::Instance()->Show(get<D_Canvas>("Panel.CanvasFrame.CanvasEmoji"), channel, -1);
}

std::optional<VoiceTarget> ChatFrame::voiceTarget() const {
    if (m_tab == ChatGuild && Guild::isMember())
        return VoiceTarget{VoiceChannel::OwnGuild, Guild::record().guildId};
    if (m_tab == ChatRoom && room())
        return VoiceTarget{room() == DefendRoom ? VoiceChannel::TeamDefend : VoiceChannel::TeamDungeon, 0};
    return {};
}

// --- Sending

D_EditBox* ChatFrame::edit(int tab) const {
    constexpr const char* boxes[] = {"", "EditChat_1", "EditChat_3", "EditChat_4"};
    return m_bar->Find<D_EditBox>(std::string("CanvasEditChat.") + boxes[tab]);
}

void ChatFrame::buyTrumpets() {
    const T_Cash_Good_Info* offer = GetCashGoodInfo(Trumpet);
    if (!offer || playerItemShops->GetCashGoodBought(Trumpet) >= offer->DayMax)
        return say(Texts::NoMoreOfThis);
    PayItemAlertFrame::Instance()->DoPay(PayItemFromChat, nullptr);
}

bool ChatFrame::CheckSend() {
    constexpr uint8_t chinese = 7;
    if (!g_bAmazonLanguage && g_Lang != chinese && !AuthManager::Instance()->isBound) {
        AlertFrame::Instance()->Show(AlertLinkAccount);
        AlertFrame::Instance()->SetTip(GetTextInfo(TextLinkToWrite));
        return false;
    }
    if (m_tab != ChatWorld) return true;
    if (CItemMgr::Instance()->GetItemNumByID(Trumpet) == 0) return say(TextNoTrumpet), false;
    if (!std::exchange(m_asksFirst, false)) return true;
    const bool emoji = EmojiWorldFrame::Instance()->IsShow();
    DoExpand(false);
    AlertFrame::Instance()->Show(AlertMegaphone, {emoji});
    return false;
}

void ChatFrame::send() {
    EmojiWorldFrame::Instance()->Close();
    if (m_banned) return say(TextBanned);
    if (CheckSend()) m_tab == ChatWorld ? SendWorldChat() : sendPost();
}

void ChatFrame::SendWorldChat() {
    const std::string text = edit(ChatWorld)->GetText();
    if (text.empty()) return;
    m_tab = ChatWorld;
    RequestChat(Chat1121::World, text);
    DoSendChatCompleted();
}

void ChatFrame::sendToFew() {
    EmojiWorldFrame::Instance()->Close();
    if (!CheckSend()) return;
    const std::string text = edit(m_tab)->GetText();
    if (!text.empty()) RequestChat(m_tab == ChatGuild ? uint8_t(Chat1121::OwnGuild) : uint8_t(room()), text);
    edit(m_tab)->SetText("");
    hideMenus();
}

void ChatFrame::sendPost() {
    const std::string& post = m_composer.post();
    const int category = Board::categoryOf(post);
    if (!category) return;
    if (category == BoardSeeksMembers) {
        const int32_t price = guildTables().guildCosts().InviteMoney;
        if (GetMainPlayer()->GetConsoritiaBuildingLevel() < 1) return say(TextNeedsHouse);
        if (Guild::record().wealth < price) return say(TextTooPoor);
        return PayAlertFrame::Instance()->DoPay(PayGuildWealth, price, PayGuildInvitation, {});
    }
    if (category == BoardSeeksGuild && playerGuild->joinWait() > 0) return say(TextWaitToJoin);
    RequestChat(Chat1121::Board, post);
    DoSendChatCompleted();
}

void ChatFrame::DoSendChatCompleted() {
    m_cooling[size_t(m_tab)] = {coolDownOf(m_tab), 0};
    // What is half written to the guild stays when a face is sent there.
    if (m_tab == ChatBoard) m_composer.reset();
    if (m_tab == ChatWorld) edit(ChatWorld)->SetText("");
    hideMenus();
    DoExpand(true, m_tab);
    refreshSend(0);
}

void ChatFrame::refreshSend(float seconds) {
    for (CoolDown& cooling : m_cooling) {
        if (cooling.left() > 0) cooling.elapsed += seconds;
        if (cooling.left() < 1) cooling = {};
    }
    const int left = m_cooling[size_t(m_tab)].left();
    m_bar->Enable("CanvasSend", left < 1);
    m_bar->Enable("BtnEmoji", left < 1);
    m_bar->SetText("CanvasSend.Label", left > 0 ? secondsText(left) : GetTextInfo(TextSend));
    m_bar->SetText("CanvasTrumpet.LabelNum", std::to_string(CItemMgr::Instance()->GetItemNumByID(Trumpet)));
}

// --- What is said

ChatLine ChatFrame::lineOf(int64_t sender, const std::string& name, ChatContent kind,
                           const std::string& text) const {
    ChatLine line;
    line.sender = sender;
    line.bubble = {.name = name, .own = sender == GetMainPlayer()->GetUserId(), .kind = kind, .text = text};
    return line;
}

void ChatFrame::RespGetWorldChat(const MSG_RESP_GETWORLDCHAT& m) {
    const bool board = m.channel == Chat1121::Board;
    if (!m_expanded || !IsShow() || m.count < 1 || m.count > int(std::size(m.items)) || (board && m_paused))
        return;
    for (int i = m.count - 1; i >= 0; --i) {
        const MSG_RESP_GETWORLDCHAT_TEMP& item = m.items[i];
        const std::string name(wholeText(text(item.name))), words(wholeText(text(item.text)));
        if (VoiceClips::muted().contains(item.sender) || name.empty() || words.empty()) continue;
        ChatLine line = lineOf(item.sender, name, item.kind, words);
        if (item.isSystem && !board) {
            line.bubble.name = GetTextInfo(TextGame);
            line.notice = words;
        } else {
            line.bubble.time = item.time;
        }
        if (board) {
            line.seeksGuild = Board::categoryOf(words) == BoardSeeksGuild;
            line.bubble.text = Board::textOf(words);
        }
        if (item.kind == ChatContent::Hero)
            if (const SOCIAL_HEROINFO* hero = sharedHeroes->GetWorldChatHeroInfo(item.shareId))
                line.bubble.hero = *hero;
        m_lines[board ? ChatBoard : ChatWorld].add(std::move(line));
    }
}

void ChatFrame::Server_RespChat(const Chat1121& m) {
    if (!layout()) return;
    const std::string name(wholeText(text(m.name))), words(wholeText(text(m.text)));
    if (m.channel == m.OwnGuild) {
        sayInGuild(lineOf(m.sender, name, m.kind, words));
    } else if (m.channel == m.GuildSeeksMembers) {
        ChatLine line;
        line.bubble.name = GetTextInfo(TextGuildNews);
        line.notice = formatText(GetTextInfo(TextSeeksMembers), name) + " " + words;
        line.banner = int(m.sender);
        line.joins = m.guild;
        line.neededPower = int32_t(m.target);
        m_lines[ChatBoard].add(std::move(line));
    }
}

void ChatFrame::Server_RespRoomChat(const MSG_REQUEST_SOCIAL_CHAT_CS& m) {
    if (!layout() || room() != m.channel) return;
    ChatLine line =
        lineOf(m.sender, std::string(wholeText(text(m.name))), m.kind, std::string(wholeText(text(m.text))));
    if (m.kind == ChatContent::Hero) line.bubble.hero = m.hero;
    m_lines[ChatRoom].add(std::move(line));
    count(ChatRoom, false);
}

void ChatFrame::RespConsortiaChatInfo(const MSG_RESP_CONSORTIA_CHATINFO& m) {
    if (!layout()) return;
    std::string words = text(m.text);
    for (size_t at; (at = words.find('\n')) != std::string::npos;) words.replace(at, 1, "  ");
    ChatLine line = lineOf(m.sender, std::string(wholeText(text(m.name))), m.kind, words);
    if (words.size() > ShortText) {
        line.whole = words;
        line.bubble.text = std::string(cutText(words, ShortText - 3)) + "...";
    }
    sayInGuild(std::move(line));
}

// Whoever is shown there came before his line.
void ChatFrame::sayInGuild(ChatLine line) {
    ChatBubble& bubble = line.bubble;
    if (bubble.kind == ChatContent::Hero)
        if (const SOCIAL_HEROINFO* hero =
                sharedHeroes->GetSocialChatHeroInfo(line.sender, uint16_t(parseNumber(bubble.text.c_str()))))
            bubble.hero = *hero;
    m_lines[ChatGuild].add(std::move(line));
    count(ChatGuild, false);
}

void ChatFrame::RespBlockChatUser(const MSG_RESP_BLOCKCHATUSER& m) {
    if (!layout() || m.channel != Chat1121::World) return;
    for (int64_t user : Message::entries(m.users, m.count)) m_lines[ChatWorld].removeOf(user);
}

void ChatFrame::Server_RespVoiceChat(const VoiceClip& clip) {
    if (!layout()) return;
    const int tab = clip.channel == VoiceChannel::OwnGuild ? ChatGuild : ChatRoom;
    ChatLine line = lineOf(clip.speaker, clip.name, ChatContent::Words, "");
    line.clip = clip.index;
    line.bubble.voice = clip.seconds;
    const bool own = line.bubble.own;
    m_lines[size_t(tab)].add(std::move(line));
    if (!own && (tab == ChatGuild || room())) count(tab, true);
}

void ChatFrame::Server_ConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& m) {
    // The player has no guild any more when he hears that he has left it.
    const bool leaves = m.kind == m.Left && m.userId == GetMainPlayer()->GetUserId();
    if (!layout() || (!leaves && m.guildId != Guild::record().guildId)) return;
    const std::string name = text(m.name);
    std::string news;
    switch (int(m.kind)) {
        case MSG_RESP_CONSORTIACHATBRO::Joined: news = formatText(GetTextInfo(TextHasJoined), name); break;
        case MSG_RESP_CONSORTIACHATBRO::Left:
            if (leaves) return m_lines[ChatGuild].clear();
            news = formatText(GetTextInfo(TextHasLeft), name);
            break;
        case MSG_RESP_CONSORTIACHATBRO::Donated:
            news = formatText(GetTextInfo(TextHasGivenKeepsakes), name, m.amount);
            break;
        case MSG_RESP_CONSORTIACHATBRO::NewLeader:  // the first name is his who led it before
            news = formatText(GetTextInfo(TextLeadsTheClub), text(m.secondName));
            break;
        case MSG_RESP_CONSORTIACHATBRO::BossOpened: news = GetTextInfo(TextBossAwake); break;
        case MSG_RESP_CONSORTIACHATBRO::BossTimeSet:
            news = formatText(GetTextInfo(TextBossHourChanged),
                              formatText("%02d:%d0", m.value / 2, m.value % 2 ? 3 : 0));
            break;
        case MSG_RESP_CONSORTIACHATBRO::DefendValues:  // with a name: he has just begun a night
            if (name.empty()) return;
            news = formatText(GetTextInfo(TextNightBegins), name);
            break;
        case MSG_RESP_CONSORTIACHATBRO::FlameLit: news = GetTextInfo(TextFlameLit); break;
        case MSG_RESP_CONSORTIACHATBRO::GiftWaits: news = GetTextInfo(TextGiftWaits); break;
        default: return;
    }
    ChatLine line;
    line.bubble.name = GetTextInfo(TextGuildNews);
    line.notice = news;
    line.banner = m.banner;
    m_lines[ChatGuild].add(std::move(line));
}

void ChatFrame::ConsortiaTerritoryBro(const std::string& text) {
    if (!layout() || !Guild::isMember()) return;
    ChatLine line;
    line.bubble.name = GetTextInfo(TextTerritory);
    line.bubble.time = GetMainPlayer()->GetServerTime2();
    line.notice = text;
    line.banner = Guild::record().banner;
    m_lines[ChatGuild].add(std::move(line));
    count(ChatGuild, true);
}
