#include "Classes/Logic/Chat/Contacts.h"

#include <json/value.h>
#include <json/writer.h>

#include <algorithm>
#include <array>
#include <bit>
#include <numeric>

#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Utf8.h"
#include "engine/files/Files.h"

PerAccount<Contacts> playerContacts{PlayerHub::Clear::Contacts};

namespace {

constexpr size_t MostListed = 30;     // contacts that are shown and saved
constexpr size_t MostContacts = 100;  // contacts in memory, so that messages of strangers can't fill it
constexpr size_t MostEntries = 30;    // messages of each contact
constexpr size_t LongestText = sizeof(MSG_REQUEST_SOCIAL_CHAT::text) - 1;
constexpr size_t LongestName = sizeof(MSG_REQUEST_SOCIAL_CHAT::name) - 1;
constexpr int MessageSound = 1050;

// The text of a field of a message. Its last byte always counts as the closing zero.
template <size_t N>
std::string closedText(const char (&field)[N]) {
    return std::string(engine::wholeText({field, strnlen(field, N - 1)}));
}

Signal<> changed;

std::string fileOf(int64_t userId) { return engine::writablePath() + std::to_string(userId) + "_chat.tp"; }

using HeroBytes = std::array<uint8_t, sizeof(SOCIAL_HEROINFO)>;

// Returns the contact's unread messages, since no server would send them again. Voice clips are left out, as
// they are deleted at the next login.
Json::Value unreadOf(const UserChatData& contact) {
    Json::Value lines(Json::arrayValue);
    // The player has read all messages of the contact but the last `contact.unread`.
    const auto readCount = std::ranges::count(contact.entries, false, &UserChat::own) - contact.unread;
    int received = 0;
    for (const UserChat& entry : contact.entries) {
        if (entry.own) continue;
        ++received;
        if (received <= readCount || entry.voice != UserChat::NoVoice) continue;
        Json::Value line;
        line["Time"] = entry.time;
        line["Kind"] = int(entry.kind);
        line["Text"] = entry.text;
        if (entry.hero.kind)
            for (uint8_t byte : std::bit_cast<HeroBytes>(entry.hero)) line["Hero"].append(byte);
        lines.append(line);
    }
    return lines;
}

// Reads a message that `unreadOf` has saved. The file may be damaged, so each value is checked.
UserChat savedMessage(const Json::Value& line) {
    HeroBytes hero{};
    size_t count = 0;
    for (const Json::Value& byte : line["Hero"])
        if (count < hero.size()) hero[count++] = byte.isUInt() ? uint8_t(byte.asUInt()) : uint8_t(0);
    return {.time = uint32_t(jsonAnyInt(line, "Time")),
            .kind = ChatContent(jsonAnyInt(line, "Kind")),
            .text = std::string(engine::cutText(jsonAnyText(line, "Text"), LongestText)),
            .hero = std::bit_cast<SOCIAL_HEROINFO>(hero)};
}

// Returns a message that isn't a voice clip, with the hero that it shows.
UserChat messageOf(bool own, int64_t receiver, ChatContent kind, const std::string& text) {
    UserChat entry{.own = own, .kind = kind, .text = text};
    if (kind == ChatContent::Hero)
        entry.hero = sharedHeroes->takePrivate(receiver, uint16_t(std::atoi(text.c_str())));
    return entry;
}

}  // namespace

const UserChat* UserChatData::find(int32_t index) const {
    for (const UserChat& entry : entries)
        if (entry.index == index) return &entry;
    return nullptr;
}

void Contacts::onChange(std::function<void()> listener) { changed.listen(std::move(listener)); }

std::vector<int64_t> Contacts::talkedTo() const {
    std::vector<int64_t> users;
    for (const UserChatData& contact : m_contacts)
        if (contact.lastTime != 0 && users.size() < MostListed) users.push_back(contact.userId);
    return users;
}

int Contacts::unread() const {
    return std::accumulate(m_contacts.begin(), m_contacts.end(), 0,
                           [](int sum, const UserChatData& contact) { return sum + contact.unread; });
}

const UserChatData* Contacts::GetUserChatList(int64_t userId) const {
    for (const UserChatData& contact : m_contacts)
        if (contact.userId == userId) return &contact;
    return nullptr;
}

UserChatData& Contacts::findOrAdd(int64_t userId, const std::string& name) {
    for (UserChatData& contact : m_contacts)
        if (contact.userId == userId) return contact;
    UserChatData& added = m_contacts.emplace_back();
    added.userId = userId;
    added.name = name;
    if (const FriendChatUserInfo* known = playerFriends->GetFriendChatUserInfo(userId))
        added.battlePower = known->battlePower;
    return added;
}

void Contacts::sort() {
    std::stable_sort(m_contacts.begin(), m_contacts.end(),
                     [](const UserChatData& a, const UserChatData& b) { return a.lastTime > b.lastTime; });
}

// --- Saving on the device

void Contacts::SaveChatList() {
    // An empty list is saved, too, so that deleted contacts don't return.
    if (m_owner <= 0 || (m_contacts.empty() && !engine::exists(fileOf(m_owner)))) return;
    sort();
    Json::Value document, list(Json::arrayValue);
    for (const UserChatData& contact : m_contacts) {
        if (contact.lastTime == 0 || list.size() == MostListed) continue;
        Json::Value entry;
        entry["UserID"] = std::to_string(contact.userId);
        entry["Name"] = contact.name;
        entry["BattlePower"] = contact.battlePower;
        entry["LastTime"] = contact.lastTime;
        if (contact.unread) entry["Unread"] = unreadOf(contact);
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
    *this = {};
    m_owner = userId;
    Json::Value document;
    if (!CreateJsonValue(engine::readFile(fileOf(userId)).value_or(""), document) || !document.isObject())
        return;
    for (const Json::Value& entry : document["List"]) {
        if (m_contacts.size() == MostListed) break;
        if (!entry.isObject()) continue;
        constexpr const char* needed[] = {"UserID", "Name", "BattlePower", "LastTime"};
        if (std::ranges::any_of(needed, [&](const char* key) { return entry[key].isNull(); })) continue;
        UserChatData& contact = m_contacts.emplace_back();
        contact.userId = jsonAnyInt(entry, "UserID");
        contact.name = engine::cutText(jsonAnyText(entry, "Name"), LongestName);
        contact.battlePower = int32_t(jsonAnyInt(entry, "BattlePower"));
        contact.lastTime = uint32_t(jsonAnyInt(entry, "LastTime"));
        for (const Json::Value& line : entry["Unread"]) {
            if (!line.isObject() || contact.entries.size() == MostEntries) continue;
            contact.entries.push_back(savedMessage(line));
            contact.entries.back().index = nextIndex();
            ++contact.unread;
        }
    }
    sort();
}

// --- Messages

void Contacts::read(int64_t userId) {
    m_reading = userId;
    for (UserChatData& contact : m_contacts)
        if (contact.userId == userId) contact.unread = 0;
}

void Contacts::forget(int64_t userId) {
    if (std::erase_if(m_contacts, [=](const UserChatData& contact) { return contact.userId == userId; }))
        changed();
}

void Contacts::meet(int64_t userId, const std::string& name) {
    findOrAdd(userId, name);
    RequestRecentContact({userId});
}

void Contacts::say(int64_t userId, const std::string& text, ChatContent kind) {
    RequestChat(MSG_REQUEST_SOCIAL_CHAT::Private, text, userId, kind);
    // The receiver is a contact already, so his name isn't needed.
    add(userId, "", messageOf(true, userId, kind, text));
}

void Contacts::Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m) {
    const bool own = m.sender == GetMainPlayer()->GetUserId();
    add(own ? m.target : m.sender, closedText(m.name), messageOf(own, m.target, m.kind, closedText(m.text)));
}

int32_t Contacts::addVoice(int64_t userId, const std::string& name, bool own, int seconds) {
    const bool isStranger = !GetUserChatList(userId) && !playerFriends->GetFriendChatUserInfo(userId);
    add(userId, name, {.own = own, .voice = seconds});
    if (isStranger) RequestRecentContact({userId});
    return m_index;  // the number that `add` has given to the entry
}

void Contacts::add(int64_t userId, const std::string& name, UserChat entry) {
    UserChatData& contact = findOrAdd(userId, name);
    entry.index = nextIndex();
    entry.time = GetMainPlayer()->GetServerTime();
    contact.lastTime = entry.time;
    if (!entry.own) {
        playerFriends->setOnline(userId, true);
        if (userId != m_reading) ++contact.unread;
    }
    contact.entries.push_back(std::move(entry));
    if (contact.entries.size() > MostEntries) {
        const UserChat& oldest = contact.entries.front();
        if (oldest.voice != UserChat::NoVoice) voiceClips->forget(oldest.index);
        contact.entries.pop_front();
    }
    sort();
    if (m_contacts.size() > MostContacts) m_contacts.pop_back();
    changed();
    NC::Notify(NC::Talk);
    AudioManager::Instance()->PlayEffect(MessageSound);
}

void Contacts::Server_RespRecentContact(const MSG_RESP_RECENTCONTACT& m) {
    for (const MSG_RESP_RECENTCONTACT_TEMP& user : Message::entries(m.users, m.count)) {
        playerFriends->setOnline(user.userId, user.online == 1);
        UserChatData& contact = findOrAdd(user.userId, "");
        contact.name = closedText(user.name);
        contact.battlePower = user.battlePower;
    }
    changed();
}
