#include "Classes/Logic/Pets/Player_Pet.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Owner/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PetMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/UI/Heroes/HeroFrame.h"

Player_Pet* Player_Pet::Instance() {
    static Player_Pet pets;
    return &pets;
}

void Player_Pet::Clear() {
    m_eggs = {};
    m_eggs.head = {sizeof m_eggs, 3401};
}

int Player_Pet::GetPetEggNum(int type) const {
    if (m_eggs.userId != GetMainPlayer()->GetUserId()) return 0;
    for (const auto& egg : Message::entries(m_eggs.eggs, m_eggs.eggCount))
        if (egg.type == type) return egg.count;
    return 0;
}

int Player_Pet::GetPetEggRemainNum(int type) const {
    StaticDB::Instance()->GetPetInfo(0);  // loads the table
    const auto& most = StaticDB::Instance()->hatching().EggNum;
    if (type < 1 || size_t(type) > most.size()) return 0;
    return std::max(most[size_t(type) - 1] - GetPetEggNum(type), 0);
}

int Player_Pet::GetPetEggMinRemainNum() const {
    return std::min({GetPetEggRemainNum(1), GetPetEggRemainNum(2), GetPetEggRemainNum(3)});
}

void Player_Pet::Server_RespPetGashaponInfo(const Message& message) {
    m_eggs = message.as<MSG_RESP_PET_GASHAPON_AND_EGG_INFO>();
    m_eggs.eggCount = int16_t(Message::entries(m_eggs.eggs, m_eggs.eggCount).size());
}

void Player_Pet::Server_RespUpdatePetEggInfo(const Message& message) {
    struct MSG_RESP_UPDATE_PETEGGINFO {  // 3404
        MsgHead head;
        MSG_RESP_PET_GASHAPON_AND_EGG_INFO::Egg egg;
    };
    const auto egg = message.as<MSG_RESP_UPDATE_PETEGGINFO>().egg;
    bool known = false;
    for (int16_t i = 0; i < m_eggs.eggCount; ++i) {
        if (m_eggs.eggs[i].type != egg.type) continue;
        m_eggs.eggs[i] = egg;
        known = true;
    }
    if (!known && size_t(m_eggs.eggCount) < std::size(m_eggs.eggs)) m_eggs.eggs[m_eggs.eggCount++] = egg;
}

void InstallPets() {
    Player_Pet* pets = Player_Pet::Instance();
    PlayerHub::on(PlayerHub::Clear::Pets, [=] { pets->Clear(); });
    Messages::on(3401, [=](const Message& m) { pets->Server_RespPetGashaponInfo(m); });
    Messages::on(3404, [=](const Message& m) { pets->Server_RespUpdatePetEggInfo(m); });
    Messages::on(3405, [](const Message& m) {
        Owners::of(PlayerBase::petOwner(m))->Server_RespPetInfo(m);
    });
    Messages::on(3406, [](const Message& m) { GetMainPlayer()->Server_RespUpdatePetInfo(m); });
    Messages::on(3417, [](const Message& m) {
        GetMainPlayer()->Server_RespPetPossessionHero(m);
        HeroFrame::Instance()->ReflashPetList(false);
    });
    Alerts::ok(85, [](const AlertArgs& a) {
        RequestPetPossessionHero(uint16_t(a[0]), uint8_t(a[1]));
        return true;
    });
}
