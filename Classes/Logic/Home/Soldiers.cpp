// Trained soldiers: how many of each kind every barracks has, and their figures on the home map.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Home/Home.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"

namespace {

struct SoldierCount {
    uint16_t soldier, count;
};

struct MSG_RESP_SOLDIERINFO {  // 1401
    MsgHead head;
    uint16_t barracks;
    uint8_t kind;  // NewlyTrained, or the full list
    uint8_t last;
    int64_t userId;
    int32_t count;
    SoldierCount soldiers[251];
};
static_assert(sizeof(MSG_RESP_SOLDIERINFO) == 1024);

constexpr uint8_t NewlyTrained = 1;

}  // namespace

void Player::Server_RespSoldierInfo(const Message& message) {
    auto m = message.as<MSG_RESP_SOLDIERINFO>();
    const bool added = m.kind == NewlyTrained;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    for (SoldierCount entry : Message::entries(m.soldiers, m.count)) {
        int32_t& trained = m_trained[m.barracks][entry.soldier];
        trained = added ? trained + entry.count : entry.count;
        if (added) home->AddSoldiers(GetBuilding(m.barracks), entry.soldier, entry.count);
    }
    if (!added && m.last) {
        int32_t total = 0;
        for (const auto& [barracks, kinds] : m_trained)
            for (auto [soldier, count] : kinds) total += count;
        GameLogic::Instance()->RegisterLoad(LoadSoldiers, engine::bind(this, &Player::_load_Soldier), total);
    }
    if (Building* barracks = GetBuilding(m.barracks)) home->UpdateBarrackSpace(barracks);
}

// One kind of one barracks a step. The position counts soldiers.
bool Player::_load_Soldier(int32_t& position) {
    int32_t group = 0;
    for (const auto& [barracks, kinds] : m_trained) {
        for (auto [soldier, count] : kinds) {
            group += count;
            if (position >= group) continue;
            SceneManager::GetInstance()->GetSelfScene()->AddSoldiers(GetBuilding(barracks), soldier, count);
            position = group;
            return false;
        }
    }
    return true;
}

void Player::_initSoldier() {
    PlayerBase::_initSoldier();
    m_trained.clear();
}

void InstallSoldiers() {
    Messages::on(1401, [](const Message& message) {
        if (message.as<MSG_RESP_SOLDIERINFO>().userId == GetMainPlayer()->GetUserId())
            GetMainPlayer()->Server_RespSoldierInfo(message);
    });
}
