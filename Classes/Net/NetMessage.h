// The one road to the game servers: numbers and enciphers requests, queues them, keeps the last ones for a
// resume after a weak network, and hands every reply to the function that answers it.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Classes/Encrypt/Langh.h"
#include "Classes/Net/Message.h"

class CNetClient;

enum LinkState {
    LinkNone = 0,        // also while connected to a login server
    LinkConnecting = 1,  // a connect to the game server or a resume is under way
    LinkUp = 2,
    LinkLost = 3,  // closed on a weak network; a resume will be tried
};

extern int g_GameSrvConnetState;  // LinkState of the game server
extern bool g_WeakNetSwitch;      // from the client configuration: a lost link may be resumed
extern uint8_t g_ReConnectNum;    // attempts to connect again

// What a login server says of the game server to go to.
struct GameServer {
    std::string address;
    uint16_t port = 0;
    std::string host;  // the same server by name, for the partner's edition
    uint16_t hostPort = 0;
    char ticket[25] = {};  // goes back with the game login
};

class NetMessage {
public:
    static NetMessage* Instance();

    // Empties everything; at start-up and at each reload.
    void Init();

    // These only start connecting. Within 3 seconds, in a later frame, `done` hears whether it worked, unless
    // another connect or CloseConnect came first.
    using Connected = std::function<void(bool)>;
    void LoginConnect(const std::string& host, uint16_t port, Connected done);
    void GameSrvConnect(const std::string& host, uint16_t port, Connected done);
    void CloseConnect();

    // The game server took the login: its key is the cipher's from now on, and requests count from 1 again.
    // What was queued or kept under the old key is forgotten. A player of the partner's edition is known by his
    // account there, too.
    void StartSession(const std::string& connectionKey, const std::string& partnerId = {});

    // The number of the next request. While requests are dropped, because the link is lost in the main city,
    // it stays as it is, unless force is set.
    int32_t GetSeqId(bool force = false);
    void SetSeqId(int32_t sequence) { m_sequence = sequence; }
    static bool dropsRequests();

    // The message follows its head in memory. Login-phase messages go out at once and plain; all others are
    // enciphered and wait for the tick, or go out now when immediate is set. False when it can't be sent.
    bool SendNetMessage(const MsgHead& head, bool immediate = false, bool force = false,
                        std::optional<Change> change = {});
    // All that waits goes out now: no further frame may come.
    void SendAll() { DealSendMessage(m_queue.size()); }

    // Every frame: takes a started connect further.
    void ProcessConnect();
    // Every frame while polling is on: at most `count` messages in, then at most `count` requests out.
    void NetMessageProcess(int count);
    // Once a second, with the length of that frame: tries to get a lost link back, and gives up in the end.
    void CheckWeakNet(int ms);
    // The server's answer to a resume. Requests after `lastReceived` go out again as they were.
    void Server_RespWeakNetLogin(bool accepted, int32_t lastReceived);

    GameServer gameServer;

private:
    // A request as it goes out.
    struct MsgList {
        uint16_t length;
        int32_t sequence;
        std::array<uint8_t, MaxMessage> bytes;
    };

    NetMessage();
    ~NetMessage();
    void connect(const std::string& host, uint16_t port, int seconds, Connected done);
    void handle(Message& message);
    void DealSendMessage(size_t count);
    bool resume(int32_t lastReceived);
    void giveUp();

    std::unique_ptr<CNetClient> m_client;
    std::optional<Message> m_next;  // until what it needs has come
    int m_waited = 0;               // frames
    Connected m_connected;
    Langh m_cipher;
    std::string m_key, m_partnerId;
    int32_t m_sequence = 0;
    std::deque<MsgList> m_queue;    // oldest first
    std::deque<MsgList> m_history;  // written, oldest first
    int m_weakNetTime = 0;          // ms
};

// For what the player has just decided: it waits for a link that is being resumed, where other requests are
// dropped in the main city.
template <MessageRecord Record>
bool sendAnyway(Record m, std::optional<Change> change = {}) {
    if (NetMessage::Instance()->dropsRequests())
        m.sequence = uint32_t(NetMessage::Instance()->GetSeqId(true));
    return NetMessage::Instance()->SendNetMessage(m.head, false, true, change);
}
