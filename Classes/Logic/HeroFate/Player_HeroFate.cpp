#include "Classes/Logic/HeroFate/Player_HeroFate.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"

Player_HeroFate* Player_HeroFate::Instance() {
    static Player_HeroFate fates;
    return &fates;
}

bool Player_HeroFate::GetHeroFateAttr(uint32_t (&sums)[8], uint16_t mark, uint8_t level) const {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (level == 0) return true;
    const auto* levels = mark ? StaticDB::Instance()->GetHeroFateLvVec(mark) : nullptr;
    if (!levels) return false;
    for (const T_HeroFateLvInfo& row : *levels)
        if (row.Lv <= level && row.Type >= 1 && row.Type <= std::size(sums))
            sums[row.Type - 1] += uint32_t(row.Data);
    return true;
}

void Player_HeroFate::Clear() {
    m_fates.clear();
    m_rewards.clear();
}

uint8_t Player_HeroFate::GetHeroFateLv(uint16_t mark) const {
    auto fate = m_fates.find(mark);
    return fate == m_fates.end() ? uint8_t(0) : fate->second.level;
}

int32_t Player_HeroFate::GetFateMapReward(uint8_t map) const {
    auto reward = m_rewards.find(map);
    return reward == m_rewards.end() ? -1 : reward->second;
}

uint16_t Player_HeroFate::keep(const SingleHeroFateInfo& fate) {
    const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(fate.hero);
    if (!hero) return 0;
    m_fates[hero->Mark] = fate;
    return hero->Mark;
}

void Player_HeroFate::strengthen(uint16_t mark) const {
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && hero->GetHeroInfo()->Mark == mark) hero->SetFateLvl(GetHeroFateLv(mark));
}

void Player_HeroFate::Server_RespHeroFateInfo(const Message& message) {
    struct MSG_RESP_HEROFATE_INFO {  // 3621
        MsgHead head;
        uint8_t pages, page;  // page counts from 1
        uint8_t fateCount, mapCount;
        SingleHeroFateInfo fates[120];
        struct {
            uint8_t map, reward;
        } maps[50];
    };
    static_assert(sizeof(MSG_RESP_HEROFATE_INFO) == 828);
    auto m = message.as<MSG_RESP_HEROFATE_INFO>();
    if (m.page == 1) Clear();
    for (const SingleHeroFateInfo& fate : Message::entries(m.fates, m.fateCount)) keep(fate);
    for (auto map : Message::entries(m.maps, m.mapCount)) m_rewards[map.map] = map.reward;
    if (m.page == m.pages)
        for (const auto& [mark, fate] : m_fates) strengthen(mark);
}

void Player_HeroFate::Server_RespHeroFateUpdate(const Message& message) {
    struct MSG_RESP_HEROFATE_UPDATE {  // 3625
        MsgHead head;
        uint8_t kind, spare;
        SingleHeroFateInfo fate;
        uint8_t map, reward;
    };
    enum : uint8_t { OneFate = 0, OneMap = 1 };
    auto m = message.as<MSG_RESP_HEROFATE_UPDATE>();
    if (m.kind == OneMap) m_rewards[m.map] = m.reward;
    if (m.kind != OneFate) return;
    if (uint16_t mark = keep(m.fate)) strengthen(mark);
}

void InstallHeroFates() {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    PlayerHub::on(PlayerHub::Clear::HeroFate, [=] { fates->Clear(); });
    Messages::on(3621, [=](const Message& m) { fates->Server_RespHeroFateInfo(m); });
    Messages::on(3625, [=](const Message& m) { fates->Server_RespHeroFateUpdate(m); });
}
