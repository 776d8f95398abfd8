#include "Classes/Logic/Uncharted/Player_Uncharted.h"

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"

Player_Uncharted* Player_Uncharted::Instance() {
    static Player_Uncharted lands;
    return &lands;
}

void Player_Uncharted::Clear() { *this = {}; }

void Player_Uncharted::Update(float seconds) {
    if (m_season <= 0) return;
    m_season -= seconds;
    if (m_season <= 0 && m_status == Running) m_status = Closed;
}

void Player_Uncharted::Server_RespUnchartedInfo(const Message& message) {
    struct MSG_RESP_UNCHARTED_INFO {  // 3801
        MsgHead head;
        uint8_t spare4[28];
        uint16_t sp, floor;
        uint32_t season;
        uint8_t status;
    };
    static_assert(offsetof(MSG_RESP_UNCHARTED_INFO, status) == 40);
    auto m = message.as<MSG_RESP_UNCHARTED_INFO>();
    m_status = m.status;
    m_sp = m.status == Running ? m.sp : 0;
    m_season = m.status <= Ranking ? float(m.season) : 0.f;
}

void Player_Uncharted::Server_RespUnchartedSycnMapinfo(const Message& message) {
    struct MSG_RESP_UNCHARTED_SYNC_MAPINFO {  // 3804
        MsgHead head;
        uint8_t spare4[24];
        uint16_t sp, floor;
        uint8_t spare32[3];
        uint8_t kind;
    };
    static_assert(offsetof(MSG_RESP_UNCHARTED_SYNC_MAPINFO, kind) == 35);
    constexpr uint8_t lastKind = 5;
    auto m = message.as<MSG_RESP_UNCHARTED_SYNC_MAPINFO>();
    if (IsActive() && m.kind <= lastKind) m_sp = m.sp;
}

void InstallUncharted() {
    Player_Uncharted* lands = Player_Uncharted::Instance();
    PlayerHub::on(PlayerHub::Clear::Uncharted, [=] { lands->Clear(); });
    PlayerHub::on(PlayerHub::Tick::Uncharted, [=](float seconds) { lands->Update(seconds); });
    Messages::on(3801, [=](const Message& m) { lands->Server_RespUnchartedInfo(m); });
    Messages::on(3804, [=](const Message& m) { lands->Server_RespUnchartedSycnMapinfo(m); });
}
