#include "Classes/Logic/Dungeons/Dungeons.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"

void PlayerBase::Server_RespPassDungens(const Message& message) {
    struct MSG_RESP_PASSECTYPE {  // 1803
        MsgHead head;
        int32_t count;
        int64_t spare;
        struct {
            uint16_t id;
            uint8_t stars, spare;
        } dungeons[252];
    };
    const auto m = message.as<MSG_RESP_PASSECTYPE>();
    for (const auto& dungeon : Message::entries(m.dungeons, m.count))
        if (StaticDB::Instance()->GetDungenInfo(dungeon.id)) m_dungeonStars[dungeon.id] = dungeon.stars;
}

uint8_t PlayerBase::GetDungensStar(uint16_t dungeon) const {
    const auto passed = m_dungeonStars.find(dungeon);
    return passed == m_dungeonStars.end() ? NeverPassed : passed->second;
}

int PlayerBase::GetDungensStarSum() const {
    int sum = 0;
    for (auto [id, stars] : m_dungeonStars)
        if (id) sum += stars;
    return sum;
}

void InstallDungeons() {
    Messages::on(1803, [](const Message& m) { GetMainPlayer()->Server_RespPassDungens(m); });
}
