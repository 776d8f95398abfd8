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

using Chat = MSG_REQUEST_SOCIAL_CHAT;

}  // namespace

void EmojiWorldFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_emojis, "CanvasMain.ListEmoji");
    m_heroes.attach(this, {.list = "CanvasMain.ListHero", .cell = "Item"});
    m_heroes.onBuilt([this] {
        for (D_Canvas* cell : m_heroes.cells()) cell->Show("ImgSel", false);
    });
    m_heroes.onTap([this](uint32_t hero) { select(m_heroes.cell(hero)); });
    onClick("CanvasMain.BtnEmoji", [this] { choose(ChatContent::Emoji); });
    onClick("CanvasMain.BtnHero", [this] { choose(ChatContent::Hero); });
    onClick("CanvasMain.BtnSend", [this] { send(); });
    m_emojis->Build((Emojis + PerRow - 1) / PerRow);
    for (int i = 0; i < m_emojis->Count() * PerRow; ++i) {
        auto* cell = m_emojis->Data(i / PerRow)->Find<D_Canvas>("Item_" + std::to_string(i % PerRow + 1));
        cell->setVisible(i < Emojis);
        cell->setTag(i + 1);
        cell->Show("ImgSel", false);
        if (i < Emojis) cell->SetPicture("Img", "icon/emoji/" + std::to_string(i + 1) + ".png");
        onTap(cell, this, [this, cell] { select(cell); });
    }
}

void EmojiWorldFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasMain.BtnSend.Label", Texts::Use);
}

void EmojiWorldFrame::Show(D_Canvas* anchor, uint8_t channel, int64_t userId) {
    if (IsShow()) return;
    BaseFrame::Show();
    if (!IsShow()) return;
    m_anchor = anchor;
    m_channel = channel;
    m_userId = userId;
    anchor->setVisible(true);
    LoadFrame();
    choose(ChatContent::Emoji);
    m_emojis->AdjustViewAtIndex(0);
}

// Follows the anchor, which may still be sliding in.
void EmojiWorldFrame::LoadFrame() {
    if (m_anchor) get("CanvasMain")->setPosition(layout()->GetRoot()->toLocal(m_anchor->toWorld({0, 0})));
}

void EmojiWorldFrame::Close(bool animated) {
    if (!IsShow()) return;
    BaseFrame::Close(animated);
    if (m_anchor) m_anchor->setVisible(false);
}

void EmojiWorldFrame::choose(ChatContent kind) {
    select(nullptr);
    m_kind = kind;
    if (kind == ChatContent::Hero) m_heroes.open();
    for (auto [button, list, shown] : {std::tuple{"BtnEmoji", "ListEmoji", kind == ChatContent::Emoji},
                                       std::tuple{"BtnHero", "ListHero", kind == ChatContent::Hero}}) {
        show(std::string("CanvasMain.") + button + ".ImgSel", shown);
        show(std::string("CanvasMain.") + list, shown);
    }
}

void EmojiWorldFrame::select(D_Canvas* cell) {
    if (m_selected) m_selected->Show("ImgSel", false);
    m_selected = cell;
    if (cell) cell->Show("ImgSel");
}

void EmojiWorldFrame::send() {
    if (!m_selected) return say(TextChooseFirst);
    const bool toMany = m_channel == Chat::OwnGuild || m_channel == Chat::World;
    if (!toMany || ChatFrame::Instance()->CheckSend()) SendEmoji();
}

void EmojiWorldFrame::SendEmoji() {
    if (!m_selected) return;
    const std::string text = std::to_string(m_selected->getTag());
    if (m_channel == Chat::Private) {
        sendPrivately(text);
    } else {
        RequestChat(m_channel, text, -1, m_kind);
        ChatFrame::Instance()->DoSendChatCompleted();
    }
    Close();
}

// Sends the choice to a single player. The sender sees it at once, so a hero's record is stored here, too.
void EmojiWorldFrame::sendPrivately(const std::string& text) {
    const Hero* hero = m_kind == ChatContent::Hero ? ownHero(uint32_t(m_selected->getTag())) : nullptr;
    if (hero)
        sharedHeroes->Server_RespSocialChatHeroInfo({.shareId = uint16_t(hero->GetID()),
                                                     .scope = MSG_RESP_SOCIAL_CHAT_HEROINFO::ToFriend,
                                                     .owner = m_userId,
                                                     .hero = snapshotOf(*hero)});
    playerContacts->say(m_userId, text, m_kind);
}
