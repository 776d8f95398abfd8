#include "Classes/Net/NetMessage.h"

#include "Classes/Platform/base/NotBuilt.h"

int g_GameSrvConnetState = LinkNone;
bool g_WeakNetSwitch = false;
uint8_t g_ReConnectNum = 0;

NetMessage* NetMessage::Instance() {
    static NetMessage layer;
    return &layer;
}

void NetMessage::Init() { m_sequence = 0; }
void NetMessage::LoginConnect(const std::string&, uint16_t, Connected) {
    NOT_BUILT("NetMessage::LoginConnect");
}
void NetMessage::GameSrvConnect(const std::string&, uint16_t, Connected) {
    NOT_BUILT("NetMessage::GameSrvConnect");
}
void NetMessage::CloseConnect() { NOT_BUILT("NetMessage::CloseConnect"); }
int32_t NetMessage::GetSeqId(bool) { return ++m_sequence; }
void NetMessage::SetSeqId(int32_t sequence) { m_sequence = sequence; }
bool NetMessage::SendNetMessage(const MsgHead&, bool, bool) {
    return NOT_BUILT("NetMessage::SendNetMessage"), false;
}

uint32_t nextSequence() { return NetMessage::Instance()->GetSeqId(); }
bool sendMessage(const MsgHead& head, size_t size) {
    return head.length <= size && NetMessage::Instance()->SendNetMessage(head);
}
