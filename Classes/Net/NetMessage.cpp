#include "Classes/Net/NetMessage.h"

#include "Classes/Net/Changes.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetClient.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NetHooks.h"
#include "engine/base/Log.h"

int g_GameSrvConnetState = LinkNone;
bool g_WeakNetSwitch = false;
uint8_t g_ReConnectNum = 0;

namespace {

constexpr int ConnectSeconds = 3, ResumeSeconds = 1;
constexpr size_t MaxHistory = 50;  // sent requests that are stored, to be sent again after a resume
constexpr int MaxResumeTries = 20;
constexpr int Patience = 10;  // frames until a message is handled although it isn't ready
// In milliseconds. CheckWeakNet is called once a second, and only counts the time of that one frame.
constexpr int MaxResumeTime = 19'999, MaxResumeAnswer = 9'999;

// Whether a request is sent without encryption, to log in or to resume the connection.
bool isLoginPhase(uint16_t id) {
    switch (id) {
        case numberOf<MSG_REQUEST_LOGIN>:
        case numberOf<MSG_REQUEST_GAMELOGIN>:
        case numberOf<MSG_REQUEST_WEAKNET_LOGIN>:
        case 539:  // the game doesn't send this one and the next
        case 3000: return true;
        default: return false;
    }
}

// Returns how many attempts to connect again are counted for a frame of `ms` milliseconds. A frame of exactly
// a second counts as two. It has to stay so, as all devices do the same.
int attemptsIn(int ms) {
    constexpr int second = 1'000, most = 15;
    if (ms <= second) return 1 + ms / second;
    return ms <= MaxResumeTime ? ms / second : most;
}

}  // namespace

uint32_t nextSequence() {
    constexpr bool force = true;
    return uint32_t(NetMessage::Instance()->GetSeqId(force));
}

bool sendMessage(const MsgHead& head, size_t size, std::optional<Change> change) {
    constexpr bool immediate = false;
    const bool force = !change;
    return head.length <= size && NetMessage::Instance()->SendNetMessage(head, immediate, force, change);
}

NetMessage* NetMessage::Instance() {
    static NetMessage layer;
    return &layer;
}

NetMessage::NetMessage() = default;
NetMessage::~NetMessage() = default;

void NetMessage::Init() {
    // This key is used until a game server sends another.
    m_cipher.InitializeK(buildText("requestKey"));
    m_sequence = 0;
    m_queue.clear();
    m_history.clear();
    g_GameSrvConnetState = LinkNone;
    m_weakNetTime = 0;
}

void NetMessage::LoginConnect(const std::string& host, uint16_t port, Connected done) {
    CloseConnect();
    connect(host, port, ConnectSeconds, std::move(done));
}

void NetMessage::GameSrvConnect(const std::string& host, uint16_t port, Connected done) {
    CloseConnect();
    g_GameSrvConnetState = LinkConnecting;
    connect(host, port, ConnectSeconds, [done = std::move(done)](bool connected) {
        g_GameSrvConnetState = connected ? LinkUp : LinkNone;
        done(connected);
    });
}

void NetMessage::connect(const std::string& host, uint16_t port, int seconds, Connected done) {
    if (!m_client) m_client = std::make_unique<CNetClient>();
    m_client->SetHost(host, port);
    m_client->Connect(seconds);
    m_connected = std::move(done);
}

void NetMessage::ProcessConnect() {
    if (!m_client || !m_connected) return;
    m_client->Process();
    if (m_client->IsConnecting()) return;
    // `m_connected` is cleared before the call, since the callback may start the next connect.
    std::exchange(m_connected, nullptr)(m_client->GetStatus() == CNetClient::Connected);
}

void NetMessage::CloseConnect() {
    m_client.reset();
    m_next.reset();
    m_connected = nullptr;
    if (!m_queue.empty()) {
        m_queue.clear();
        m_history.clear();
    }
    g_GameSrvConnetState = LinkNone;
    m_weakNetTime = 0;
}

void NetMessage::StartSession(const std::string& connectionKey, const std::string& partnerId) {
    m_key = connectionKey;
    m_partnerId = partnerId;
    m_cipher.InitializeK(m_key);
    m_sequence = 0;
    m_queue.clear();
    m_history.clear();
    forgetRequests();
    RequestLock::releaseAll();
}

bool NetMessage::dropsRequests() { return g_GameSrvConnetState == LinkLost && netHooks().inMainCity(); }

int32_t NetMessage::GetSeqId(bool force) { return !force && dropsRequests() ? m_sequence : ++m_sequence; }

bool NetMessage::SendNetMessage(const MsgHead& head, bool immediate, bool force,
                                std::optional<Change> change) {
    // A request is only a head, or at least 4 bytes longer, mostly for a sequence number.
    if ((head.length != sizeof head && head.length < sizeof(MSG_REQUEST_PLAIN)) || head.length > MaxMessage) {
        engine::log("network: request %d has the impossible length %d", head.id, head.length);
        return false;
    }
    if (!m_client) return false;
    if (isLoginPhase(head.id)) return m_client->SendMsg(&head, head.length);
    const bool isDropped = !force && dropsRequests();
    if (isDropped && !change) return true;
    if (change && (isDropped || !awaitChange(head, *change))) {
        --m_sequence;  // the next request gets this number, since the server expects no gap
        return false;
    }

    MsgList& request = m_queue.emplace_back(MsgList{head.length, m_sequence, {}});
    std::memcpy(request.bytes.data(), &head, head.length);
    m_cipher.Encrypt(request.bytes.data() + sizeof head, head.length - sizeof head);
    if (immediate) SendAll();
    return true;
}

void NetMessage::DealSendMessage(size_t count) {
    if (g_GameSrvConnetState != LinkUp || !m_client) return;
    for (; count > 0 && !m_queue.empty(); --count) {
        // A request that couldn't be sent is stored, too: after the connection is resumed it is sent again.
        m_client->SendMsg(m_queue.front().bytes.data(), m_queue.front().length);
        m_history.push_back(m_queue.front());
        m_queue.pop_front();
        if (m_history.size() > MaxHistory) m_history.pop_front();
    }
}

void NetMessage::NetMessageProcess(int count) {
    for (int i = 0; i < count; ++i) {
        if (!m_client) return;
        if (!m_next) m_next = m_client->PickMsg();
        if (!m_next) {
            if (m_client->GetStatus() == CNetClient::Closed) return;
            continue;
        }
        if (!Messages::isReady(*m_next) && ++m_waited < Patience) break;
        m_waited = 0;
        handle(*std::exchange(m_next, std::nullopt));
    }
    DealSendMessage(size_t(count));
}

void NetMessage::handle(const Message& message) {
    if (Messages::dispatch(message)) netHooks().answered();
    netHooks().alive();
}

void NetMessage::CheckWeakNet(int ms) {
    if (g_GameSrvConnetState != LinkConnecting && g_GameSrvConnetState != LinkLost) return;
    m_weakNetTime += ms;
    if (g_GameSrvConnetState == LinkConnecting) {
        if (m_weakNetTime > MaxResumeAnswer) giveUp();
        return;
    }

    g_ReConnectNum = uint8_t(g_ReConnectNum + attemptsIn(ms));
    if (g_ReConnectNum > MaxResumeTries || m_weakNetTime > MaxResumeTime) return giveUp();

    const bool byName = IsVelmoraVersion();
    connect(byName ? gameServer.host : gameServer.address, byName ? gameServer.hostPort : gameServer.port,
            ResumeSeconds, [this](bool connected) {
                if (!connected) return;  // the next call tries again
                g_ReConnectNum = 0;
                g_GameSrvConnetState = LinkConnecting;
                auto m = request<MSG_REQUEST_WEAKNET_LOGIN>();
                m.userId = netHooks().userId();
                setText(m.partnerId, m_partnerId);
                std::memcpy(m.connectionKey, m_key.data(), std::min(m_key.size(), sizeof m.connectionKey));
                send(m);
            });
}

void NetMessage::Server_RespWeakNetLogin(bool accepted, int32_t lastReceived) {
    if (accepted && resume(lastReceived)) {
        engine::note("connection: resumed");
        g_GameSrvConnetState = LinkUp;
        m_weakNetTime = 0;
        DealSendMessage(1);
        awaitAnew();
        RequestLock::releaseSent();
    } else if (g_GameSrvConnetState != LinkUp) {
        giveUp();
    }
}

bool NetMessage::resume(int32_t lastReceived) {
    if (m_sequence <= lastReceived) return m_sequence == lastReceived;
    if (m_history.empty() || m_history.front().sequence >= lastReceived) return false;
    for (; !m_history.empty() && m_history.back().sequence > lastReceived; m_history.pop_back())
        m_queue.push_front(m_history.back());
    return !m_queue.empty() && m_queue.front().sequence == lastReceived + 1;
}

void NetMessage::giveUp() {
    engine::note("connection: can't be resumed");
    g_GameSrvConnetState = LinkNone;
    m_weakNetTime = 0;
    netHooks().closed();
}
