#include "Classes/Net/NetCenter/BattleMessages.h"

namespace {

struct MSG_REQUEST_BATTLELAYSOLDIER {
    Head<MSG_REQUEST_BATTLELAYSOLDIER, 2010> head;
    uint32_t sequence;
    uint32_t count;
    struct {
        uint16_t id, amount;
    } entries[30];
};
static_assert(sizeof(MSG_REQUEST_BATTLELAYSOLDIER) == 132);

}  // namespace

void RequestBattlePlayer(int64_t user, uint8_t flag) {
    auto m = request<MSG_REQUEST_BATTLEPLAYER>();
    m.user = user;
    m.flag = flag;
    send(m);
}

void RequesBeginbattle() { send(request(RequestAttackBegins)); }

bool RequestFinishBattle(E_FinishAttack why, uint32_t milliseconds) {
    auto m = request<MSG_REQUEST_FINISHBATTLE>();
    m.milliseconds = milliseconds;
    m.why = why;
    return send(m);
}

void RequesBattleLosing(uint32_t kind, uint32_t id, int32_t value) {
    auto m = request<MSG_REQUEST_BATTLELOSING>();
    m.value = value;
    m.kind = kind;
    m.id = id;
    send(m);
}

void RequesDefenderBattleLosing(uint32_t kind, uint32_t id, int32_t value, int8_t percent) {
    auto m = request<MSG_REQUEST_DEFENDERBATTLELOSING>();
    m.value = value;
    m.kind = kind;
    m.id = id;
    m.percent = percent;
    send(m);
}

void RequesBattleDeathaWard() {
    constexpr uint16_t deathAward = 2004;
    send(request(deathAward));
}

void RequesBattleLayHero(uint32_t hero) { send(request(RequestHeroDeployed, int32_t(hero))); }

namespace {

// Sends the list in as many messages as it needs.
template <class Record>
void report(const std::vector<std::pair<uint16_t, int32_t>>& amounts) {
    constexpr size_t Room = std::extent_v<decltype(Record::entries)>;
    for (size_t at = 0; at < amounts.size(); at += Room) {
        auto m = request<Record>();
        for (; m.count < Room && at + m.count < amounts.size(); ++m.count) {
            auto& entry = m.entries[m.count];
            const auto& [what, amount] = amounts[at + m.count];
            entry.id = what;
            entry.amount = decltype(entry.amount)(amount);
        }
        send(m);
    }
}

}  // namespace

void RequesGetbattleResource(const std::map<uint16_t, int32_t>& money,
                             const std::map<uint16_t, int32_t>& crystal) {
    std::vector<std::pair<uint16_t, int32_t>> robbed(money.begin(), money.end());
    robbed.insert(robbed.end(), crystal.begin(), crystal.end());
    report<MSG_REQUEST_GETBATTLERESOURCE>(robbed);
}

void RequesBattleLaySoldier(const std::map<uint16_t, uint16_t>& deployed) {
    report<MSG_REQUEST_BATTLELAYSOLDIER>({deployed.begin(), deployed.end()});
}
