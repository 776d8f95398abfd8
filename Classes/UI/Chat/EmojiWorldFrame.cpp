#include "Classes/UI/Chat/EmojiWorldFrame.h"

#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Chat/ChatBubble.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr uint32_t TextChooseFirst = 34875;
constexpr int PerRow = 3;

}  // namespace

void EmojiWorldFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_emojis, "CanvasMain.ListEmoji");
    m_heroes.attach(this, {.list = "CanvasMain.ListHero", .cell = "Item"});
    m_heroes.onBuilt([this] {
        for (D_Canvas* cell : m_heroes.cells()) cell->Show("ImgSel", false);
    });
    m_heroes.onTap([this](uint32_t hero) { select(m_heroes.cell(hero)); });
    onClick("CanvasMain.BtnEmoji", [this] { turnTo(ChatContent::Emoji); });
    onClick("CanvasMain.BtnHero", [this] { turnTo(ChatContent::Hero); });
    onClick("CanvasMain.BtnSend", [this] { sendTapped(); });
    fillEmojis();
}

void EmojiWorldFrame::fillEmojis() {
    m_emojis->Build((Emojis + PerRow - 1) / PerRow);
    for (int i = 0; i < m_emojis->Count() * PerRow; ++i) {
        const int number = i + 1;
        const bool exists = number <= Emojis;  // false for cells at the end of the last row
        auto* cell = m_emojis->Data(i / PerRow)->Find<D_Canvas>("Item_" + std::to_string(i % PerRow + 1));
        cell->setVisible(exists);
        cell->setTag(number);
        cell->Show("ImgSel", false);
        if (exists) cell->SetPicture("Img", "icon/emoji/" + std::to_string(number) + ".png");
        onTap(cell, this, [this, cell] { select(cell); });
    }
}

void EmojiWorldFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasMain.BtnSend.Label", Texts::Use);
}

void EmojiWorldFrame::Show(D_Canvas* anchor, Channel channel, int64_t receiver) {
    if (IsShow()) return;
    BaseFrame::Show();
    if (!IsShow()) return;
    m_anchor = anchor;
    m_channel = channel;
    m_receiver = receiver;
    anchor->setVisible(true);
    LoadFrame();
    turnTo(ChatContent::Emoji);
    m_emojis->AdjustViewAtIndex(0);
}

// Called in each frame, since the anchor may still be sliding in.
void EmojiWorldFrame::LoadFrame() {
    if (m_anchor) get("CanvasMain")->setPosition(layout()->GetRoot()->toLocal(m_anchor->toWorld({0, 0})));
}

void EmojiWorldFrame::Close(bool animated) {
    if (!IsShow()) return;
    BaseFrame::Close(animated);
    if (m_anchor) m_anchor->setVisible(false);
}

void EmojiWorldFrame::turnTo(ChatContent list) {
    select(nullptr);
    m_kind = list;
    const bool showsHeroes = list == ChatContent::Hero;
    if (showsHeroes) m_heroes.open();
    show("CanvasMain.BtnEmoji.ImgSel", !showsHeroes);
    show("CanvasMain.ListEmoji", !showsHeroes);
    show("CanvasMain.BtnHero.ImgSel", showsHeroes);
    show("CanvasMain.ListHero", showsHeroes);
}

void EmojiWorldFrame::select(D_Canvas* cell) {
    if (m_selected) m_selected->Show("ImgSel", false);
    m_selected = cell;
    if (cell) cell->Show("ImgSel");
}

void EmojiWorldFrame::sendTapped() {
    if (!m_selected) return say(TextChooseFirst);
    const bool needsCheck = m_channel == Channel::OwnGuild || m_channel == Channel::World;
    if (!needsCheck || ChatFrame::Instance()->CheckSend()) SendEmoji();
}

// Also called when the player has confirmed `AlertMegaphone`. This panel was closed for that question.
void EmojiWorldFrame::SendEmoji() {
    if (!m_selected) return;
    const std::string text = std::to_string(m_selected->getTag());
    if (m_channel == Channel::Private) {
        sendPrivately(text);
    } else {
        constexpr int64_t noReceiver = 0;
        RequestChat(m_channel, text, noReceiver, m_kind);
        ChatFrame::Instance()->DoSendChatCompleted();
    }
    Close();
}

// Sends the choice to a single player. `Contacts::say` shows it to the sender at once, and takes a hero's
// values from `sharedHeroes`.
void EmojiWorldFrame::sendPrivately(const std::string& text) {
    const Hero* hero = m_kind == ChatContent::Hero ? ownHero(uint32_t(m_selected->getTag())) : nullptr;
    if (hero)
        sharedHeroes->Server_RespSocialChatHeroInfo({.shareId = uint16_t(hero->GetID()),
                                                     .scope = MSG_RESP_SOCIAL_CHAT_HEROINFO::ToFriend,
                                                     .userId = m_receiver,
                                                     .hero = snapshotOf(*hero)});
    playerContacts->say(m_receiver, text, m_kind);
}
