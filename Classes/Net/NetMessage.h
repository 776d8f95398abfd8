// All messages to and from the servers pass through here. Requests are numbered, encrypted and queued; the
// last ones are stored, to be sent again when a lost connection is resumed. Messages that arrive are passed
// to their handlers (Messages.h).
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
    LinkLost = 3,  // the connection was lost, and the game tries to resume it
};

extern int g_GameSrvConnetState;  // LinkState of the game server
extern bool g_WeakNetSwitch;      // whether a lost connection may be resumed; set after the login
extern uint8_t g_ReConnectNum;    // attempts to connect again so far

// The game server that the login server has chosen for the player.
struct GameServer {
    std::string address;
    uint16_t port = 0;
    std::string host;  // the same server's name, used in the partner's edition
    uint16_t hostPort = 0;
    char ticket[25] = {};  // has to be sent with the login to the game server
};

class NetMessage {
public:
    static NetMessage* Instance();

    // Sets the first key, and deletes queued and stored requests. Called once, when the game starts.
    void Init();

    // `LoginConnect` and `GameSrvConnect` only start to connect. `ProcessConnect` calls `done` within 3
    // seconds with whether it worked, unless the next connect or CloseConnect is called before.
    using Connected = std::function<void(bool)>;
    void LoginConnect(const std::string& host, uint16_t port, Connected done);
    void GameSrvConnect(const std::string& host, uint16_t port, Connected done);
    void CloseConnect();

    // Called after the game server has accepted the login. From now on requests are encrypted with its key,
    // and numbered from 1. Requests that were queued or stored under the old key are deleted. In the
    // partner's edition `partnerId` is the player's account, which is needed to resume the connection.
    void StartSession(const std::string& connectionKey, const std::string& partnerId = {});

    // Returns the sequence number for the next request. While requests are dropped, because the connection
    // was lost in the main city, the number doesn't change, unless `force` is set.
    int32_t GetSeqId(bool force = false);
    void SetSeqId(int32_t sequence) { m_sequence = sequence; }

    // Sends the message that begins with `head`. Messages of the login are sent at once and without
    // encryption. All others are encrypted and queued for the next frames, or sent at once if `immediate` is
    // set. While requests are dropped, only those with `force` are queued; for the others it returns true,
    // too, except for a change, which the game must not show then. It also returns false for an impossible
    // length, if an equal change still waits for its answer, and in some cases without a connection.
    bool SendNetMessage(const MsgHead& head, bool immediate = false, bool force = false,
                        std::optional<Change> change = {});
    // Sends all queued requests at once, for when the game may end before the next frame.
    void SendAll() { DealSendMessage(m_queue.size()); }

    // Call it in every frame: continues to connect.
    void ProcessConnect();
    // Call it in every frame from the first connect on: handles at most `count` messages, then sends at most
    // `count` requests.
    void NetMessageProcess(int count);
    // Call it once a second with the length of the last frame: tries to resume a lost connection, and finally
    // gives up.
    void CheckWeakNet(int ms);
    // Handles the server's answer to a resume. Requests after number `lastReceived` are sent again unchanged.
    void Server_RespWeakNetLogin(bool accepted, int32_t lastReceived);

    GameServer gameServer;

private:
    // A request, already encrypted.
    struct MsgList {
        uint16_t length;
        int32_t sequence;
        std::array<uint8_t, MaxMessage> bytes;
    };

    NetMessage();
    ~NetMessage();
    void connect(const std::string& host, uint16_t port, int seconds, Connected done);
    void handle(const Message& message);
    static bool dropsRequests();
    void DealSendMessage(size_t count);  // sends at most `count` queued requests
    // Queues again, before newer ones, the requests that the server hasn't received. Returns false if not all
    // of them are stored any more.
    bool resume(int32_t lastReceived);
    void giveUp();  // the session has ended

    std::unique_ptr<CNetClient> m_client;
    std::optional<Message> m_next;  // waits until Messages::isReady
    int m_waited = 0;               // frames that `m_next` has waited
    Connected m_connected;  // called when the current attempt to connect has ended; null: no caller waits
    Langh m_cipher;
    std::string m_key, m_partnerId;  // see `StartSession`
    int32_t m_sequence = 0;          // of the last request
    std::deque<MsgList> m_queue;     // oldest first
    std::deque<MsgList> m_history;   // the last requests sent from the queue, oldest first
    int m_weakNetTime = 0;           // ms, as `CheckWeakNet` counts them since the connection was lost
};

// As `sendOnce`, for a change that the game shows before the answer: if the connection is lost in the main
// city, it waits in the queue until it is resumed.
template <MessageRecord Record>
bool sendAnyway(const Record& m, Change change = {}) {
    constexpr bool immediate = false, force = true;
    return NetMessage::Instance()->SendNetMessage(m.head, immediate, force, change);
}
