// Names, the player's own values in `MSG_RESP_ROLEINFO`, keep-alive messages, access keys, and links to
// accounts of other services.
#include "server/Account.h"

#include <cxxabi.h>

#include <cstdlib>
#include <random>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Pages.h"
#include "server/Raid.h"
#include "server/Rivals.h"

namespace sample {

template Profile& Account::get();

namespace {

// Players may share a name, but none may take the name of a simulated player.
bool isTaken(World& world, const std::string& name) {
    for (const auto& players : {World::simulatedPlayers(), rivals()})
        for (const PlayerStart& simulated : players)
            if (isCalled(simulated.name, name)) return true;
    for (int64_t id = FirstVillager; id < FirstVillager + World::Villagers; ++id)
        if (Account* villager = world.find(id); villager && isCalled(villager->get<Profile>().name, name))
            return true;
    return false;
}

// Handles the request for the first name, and the one for another name, which costs a name plate.
template <class Request, class Reply>
void rename(Account& me, const Request& m) {
    const std::string name = typed(m.name);
    Reply reply{};
    constexpr bool isFirst = std::is_same_v<Reply, MSG_RESP_CREATEROLE>;
    const bool hasName = !me.get<Profile>().name.empty();
    if (isBlank(name) || isTaken(me.world, name) || (isFirst && hasName))
        reply.result = NameTaken;
    else if (!isFirst && !take(me, NamePlate))
        reply.result = NoNamePlate;
    if (reply.result == NameAccepted) {
        me.get<Profile>().name = name;
        setText(reply.name, name);
    }
    me.send(reply);
}

constexpr uint16_t KeepAlive = 1003;
void tellTime(Account& me) {
    const auto clock = uint32_t(engine::Time::calendar());
    me.send(MSG_RESP_ACTIVE{.clock2 = clock, .clock = clock});
}

// The last day on which the player was online. His client is told of a new day at midnight, or at the next
// login.
struct Calendar {
    int64_t day = 0;
};
void tellNewDay(Account& me) {
    // Uses the clock of midnight(), so that what the client requests after this message is already the new
    // day's.
    const auto today = int64_t(now() / ms(Day));
    const int64_t before = std::exchange(me.get<Calendar>().day, today);
    const auto clock = uint32_t(engine::Time::calendar());
    if (before && before != today) me.send(MSG_RESP_INITDAILYDATA{.clock = clock, .clock2 = clock});
}

// --- Links to accounts of other services, which open the town from another device

struct OutsideAccount {
    std::string token;  // names the account at its service; empty: none is linked
    auto fields() { return std::tie(token); }
};

// The answer of both pages: "1" means yes.
std::string answered(bool yes) {
    return std::string(R"({"errCode":0,"result":{"0":{"return":")") + (yes ? "1" : "0") + R"("}}})";
}

std::string link(World& world, Query& query) {
    constexpr const char* linkedAlready = R"({"errCode":10017})";
    // Access keys end with the user id.
    const std::string &key = query["access_key"], &token = query["3rd_access_key"];
    Account* owner = world.find(std::atoll(key.c_str() + key.rfind('-') + 1));
    if (!owner || token.empty() || key != accessKeyOf(*owner)) return answered(false);
    if (const int64_t other = linkedTo(world, token); other && other != owner->userId) return linkedAlready;
    owner->get<OutsideAccount>().token = token;
    return answered(true);
}

std::string isLinked(World& world, Query& query) {
    Account* owner = world.find(std::atoll(query["m_id"].c_str()));
    return answered(owner && !owner->get<OutsideAccount>().token.empty());
}

void fillRole(Account& owner, MSG_RESP_ROLEINFO& m) {
    const Profile& profile = owner.get<Profile>();
    m.userId = owner.userId;
    setText(m.name, profile.name);
    m.level = uint8_t(profile.level - 1);
    m.battlePower = profile.battlePower();
    m.flags = RecordsBattles | ReplaysRaids | ReplaysRaces;
    m.plunderScale = uint16_t(lootShareIn(owner));
    m.clock = m.clock2 = uint32_t(engine::Time::calendar());
}

}  // namespace

std::string secret(size_t length) {
    std::random_device dice;
    std::string letters;
    while (letters.size() < length) letters += char('a' + dice() % 26);
    return letters;
}

struct AccessKey {
    std::string key;
    auto fields() { return std::tie(key); }
};
const std::string& accessKeyOf(Account& owner) {
    std::string& key = owner.get<AccessKey>().key;
    constexpr size_t letters = 24;
    if (key.empty()) key = secret(letters) + '-' + std::to_string(owner.userId);
    return key;
}
void resetAccess(Account& owner) {
    owner.get<AccessKey>() = {};
    owner.get<OutsideAccount>() = {};
}

Account::Account(World& world, const PlayerStart& begins)
    : world(world), userId(begins.userId), begins(begins) {}

std::map<std::string, std::string> Account::memory() const {
    auto memory = m_remembered;
    for (const auto& [name, kept] : m_kept) memory[name] = kept->bytes();
    return memory;
}

void Account::remember(std::map<std::string, std::string> memory) { m_remembered = std::move(memory); }

const std::string& Account::remembered(std::string name) {
    // In the names of types, "N6sample" is this namespace, and "12_GLOBAL__N_1" an anonymous one.
    if (!m_remembered.contains(name)) name.insert(std::string_view("N6sample").size(), "12_GLOBAL__N_1");
    return m_remembered[name];
}

void Account::logForgotten(const Account& owner, const std::type_info& kept, bool inPart) {
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(kept.name(), nullptr, nullptr, nullptr), std::free);
    engine::log(inPart
                    ? "player %lld: %s was kept by a newer server, and what only that one knows is forgotten"
                    : "player %lld: %s can't be read as it was kept, and begins anew",
                static_cast<long long>(owner.userId), name ? name.get() : kept.name());
}

int64_t linkedTo(World& world, const std::string& outside) {
    for (auto& [id, account] : world.accounts())
        if (!outside.empty() && account->get<OutsideAccount>().token == outside) return id;
    return 0;
}

void InstallAccount() {
    onPage("/public/GuestBind3rdByKey", link);
    onPage("/public/CheckHasBind", isLinked);
    on(rename<MSG_REQUEST_CREATEROLE, MSG_RESP_CREATEROLE>);
    on(rename<MSG_REQUEST_RENAME, MSG_RESP_RENAME>);
    on(KeepAlive, tellTime);
    inRoleInfo(fillRole);
    atLogin(tellNewDay);
    atLogin([](Account& me) { me.get<Profile>().promised = 0; });
    eachStep(tellNewDay);
}

}  // namespace sample
