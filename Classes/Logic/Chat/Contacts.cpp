#include "Classes/Logic/Chat/Contacts.h"

#include <json/value.h>
#include <json/writer.h>

#include <algorithm>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/base/Utf8.h"
#include "engine/files/Files.h"

PerAccount<Contacts> playerContacts{PlayerHub::Clear::Contacts};

namespace {

constexpr size_t MostContacts = 30, MostEntries = 30;
constexpr uint32_t ChatChanged = 3013;  // on the event bus
constexpr int ChatTip = 6;              // of the main city
constexpr int MessageSound = 1050;
constexpr uint8_t PrivateChannel = 1;

struct MSG_REQUEST_SOCIAL_CHAT {  // 1121, both ways
    MsgHead head;
    uint32_t sequence;
    int64_t sender, target;
    int32_t guild;
    uint8_t channel, kind;
    char name[32], text[64];
    uint8_t spare[2];
};
static_assert(sizeof(MSG_REQUEST_SOCIAL_CHAT) == 128 && offsetof(MSG_REQUEST_SOCIAL_CHAT, text) == 62);

// What a field holds of a text that fills it: its last byte is the closing zero.
template <size_t N>
std::string closedText(const char (&field)[N]) {
    return std::string(engine::wholeText({field, strnlen(field, N - 1)}));
}

std::string fileOf(int64_t userId) { return engine::writablePath() + std::to_string(userId) + "_chat.tp"; }

}  // namespace

const UserChatData* Contacts::GetUserChatList(int64_t userId) const {
    for (const UserChatData& contact : m_contacts)
        if (contact.userId == userId) return &contact;
    return nullptr;
}

UserChatData& Contacts::contact(int64_t userId, const std::string& name) {
    for (UserChatData& contact : m_contacts)
        if (contact.userId == userId) return contact;
    UserChatData& added = m_contacts.emplace_back();
    added.userId = userId;
    added.name = name;
    return added;
}

void Contacts::sort() {
    std::stable_sort(m_contacts.begin(), m_contacts.end(),
                     [](const UserChatData& a, const UserChatData& b) { return a.lastTime > b.lastTime; });
}

// --- On the device
// ------------------------------------------------------------------------------------------------

void Contacts::SaveChatList() {
    // Whoever has lost his last contact doesn't find them again.
    if (m_owner <= 0 || (m_contacts.empty() && !engine::exists(fileOf(m_owner)))) return;
    sort();
    Json::Value document, list(Json::arrayValue);
    for (const UserChatData& contact : m_contacts) {
        if (contact.lastTime == 0 || list.size() == MostContacts) continue;
        Json::Value entry;
        entry["UserID"] = std::to_string(contact.userId);
        entry["Name"] = contact.name;
        entry["BattlePower"] = contact.battlePower;
        entry["LastTime"] = contact.lastTime;
        list.append(entry);
    }
    document["List"] = list;
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    engine::writeFile(fileOf(m_owner), Json::writeString(compact, document));
}

void Contacts::clear(bool) {
    SaveChatList();
    *this = {};
}

void Contacts::InitChatList(int64_t userId) {
    SaveChatList();
    m_contacts.clear();
    m_index = 0;
    m_owner = userId;
    Json::Value document;
    if (!CreateJsonValue(engine::readFile(fileOf(userId)).value_or(""), document) || !document.isObject())
        return;
    for (const Json::Value& entry : document["List"]) {
        if (m_contacts.size() == MostContacts) break;
        if (!entry.isObject()) continue;
        const char* keys[] = {"UserID", "Name", "BattlePower", "LastTime"};
        if (std::any_of(std::begin(keys), std::end(keys),
                        [&](const char* key) { return entry[key].isNull(); }))
            continue;
        UserChatData& contact = m_contacts.emplace_back();
        contact.userId = jsonAnyInt(entry, "UserID");
        contact.name = engine::cutText(jsonAnyText(entry, "Name"), 31);
        contact.battlePower = int32_t(jsonAnyInt(entry, "BattlePower"));
        contact.lastTime = uint32_t(jsonAnyInt(entry, "LastTime"));
    }
    sort();
}

// --- Messages
// -----------------------------------------------------------------------------------------------------

bool Contacts::isFriend(int64_t) const {
    NOT_BUILT("Player::GetFriendChatUserInfo");
    return false;
}

void Contacts::PlayerFriend(int64_t, int, bool) { NOT_BUILT("Player::PlayerFriend"); }

void Contacts::Server_RespChat(const Message& message) {
    const auto m = message.as<MSG_REQUEST_SOCIAL_CHAT>();
    const bool own = m.sender == GetMainPlayer()->GetUserId();
    UserChatData& other = contact(own ? m.target : m.sender, closedText(m.name));
    other.lastTime = GetMainPlayer()->GetServerTime();
    other.entries.push_back({++m_index, own, other.lastTime, m.kind, closedText(m.text)});
    if (other.entries.size() > MostEntries) other.entries.pop_front();
    sort();
    if (GameFrame* city = GameFrame::Instance()) city->ReflashTip(ChatTip, -1);
    NC::Notify(ChatChanged);
    AudioManager::Instance()->PlayEffect(MessageSound);
}

void InstallChat() {
    Contacts& contacts = *playerContacts;
    Messages::on(1121, [&](const Message& message) {
        if (message.as<MSG_REQUEST_SOCIAL_CHAT>().channel == PrivateChannel)
            contacts.Server_RespChat(message);
        else
            NOT_BUILT("ChatFrame::Server_RespChat");
    });
    PlayerHub::on(PlayerHub::Snapshot::Chat,
                  [&](const MSG_RESP_ROLEINFO&) { contacts.InitChatList(GetMainPlayer()->GetUserId()); });
}
