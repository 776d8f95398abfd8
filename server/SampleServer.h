// The sample servers, on loopback: configuration and accounts over HTTP, a login server, and a game server
// for all players. One loop calls `step`, which doesn't wait for clients. The handlers of the game server's
// requests are in the features' files; see Feature.h.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Encrypt/Langh.h"
#include "server/Account.h"
#include "server/Socket.h"
#include "server/Store.h"

struct MSG_REQUEST_GAMELOGIN;
struct MSG_REQUEST_WEAKNET_LOGIN;

class SampleServer {
public:
    // 0: any free port.
    struct Ports {
        uint16_t http = 0, login = 0, game = 0;
    };
    explicit SampleServer(Ports ports = {0, 0, 0});

    // Listens at new ports, for a copy of this process. Open connections stay.
    void openNewPorts();
    // Receives and answers what clients have sent. Call it in a loop.
    void step();

    uint16_t httpPort() const { return m_http.port(); }
    uint16_t loginPort() const { return m_login.port(); }
    uint16_t gamePort() const { return m_game.port(); }
    // The shipped configuration names the port for HTTP.
    static constexpr Ports shippedPorts() { return {7401, 7402, 7403}; }
    // Copies the configuration from `assets` to `folder`, with the address of this server. Games that find it
    // use it in place of the shipped one.
    void writeConfiguration(const std::string& assets, const std::string& folder) const;
    std::string httpAddress() const { return "http://127.0.0.1:" + std::to_string(httpPort()); }

    sample::World world;
    // The account that the first device gets. A second device gets Pim's.
    int64_t guest = sample::Tilda;
    sample::Account& account() { return *world.find(guest); }
    // Loads all accounts from this file, and saves them there from now on.
    void remember(const std::string& file);
    // Offers an update to games that have the files in `released`: the tables in `assets` that differ.
    void offerTables(const std::string& assets, const std::string& released);

    // --- Settings, which may be changed at any time
    std::string update;                            // XML to add to the configuration's `<Update>`
    std::string offeredTables;                     // address of the update to offer; empty: none
    uint16_t namedLoginPort = 0;                   // login port in the configuration; 0: its own
    bool roleInfoFirst = false;                    // whether RoleInfo is sent before the town
    bool mayResume = true;                         // whether games may resume after a lost connection
    bool knowsAccount = true;                      // false: the login server refuses all players
    std::function<void()> loginRefused;            // called when the login server has refused a player
    uint8_t gameLoginResult = 0;                   // a `MSG_RESP_GAMESERVERLOGIN::Result`
    std::string connectionKey;                     // begins each login's 12-byte key; random bytes follow
    size_t bytesAStep = ~size_t(0);                // most bytes that a game is sent in a step
    std::map<std::string, int> failing;            // HTTP status to fail with, by path
    std::map<std::string, std::string> documents;  // bodies in place of its own, by path

    // Called after each message to a logged-in player, with the original if `replaceMessage` has replaced it.
    std::function<void(const std::string& message)> sent;
    // Returns the messages to send in place of `message`, if any.
    std::function<std::vector<std::string>(const std::string& message)> replaceMessage;

    // Simulates a bad connection to a player. Messages keep their order.
    struct Link {
        double delay = 0, jitter = 0;  // ms
        double pausedUntil = 0;        // nothing is sent until then, by sample::now()
        bool cut = false;              // closes the connection once; the game may resume
    };
    std::map<int64_t, Link> links;

    // --- What was received: each request as it was sent, those to the game server decrypted
    struct Request {
        uint16_t id;
        std::string bytes;
    };
    std::vector<Request> requests;
    std::vector<std::string> urls;  // addresses of the HTTP requests
    int count(uint16_t id) const;   // how many `requests` have this id
    // The last request with this record, as far as it was sent; full of zeros if there was none.
    template <MessageRecord Record>
    Record last(Number<Record> id = {}) const {
        Record found{};
        for (const Request& request : requests)
            if (request.id == id)
                std::memcpy(&found, request.bytes.data(), std::min(sizeof found, request.bytes.size()));
        return found;
    }

    // --- For all clients of the game server
    void send(const std::string& message);  // to all clients that have logged in
    void hangUp();                          // closes their connections

    // Replaces the handler of a request: answer(1344, [](const Request& r) {…}).
    using Answer = std::function<void(const Request&)>;
    void answer(uint16_t id, Answer answer) { m_answers[id] = std::move(answer); }

private:
    struct Client {
        std::unique_ptr<Peer> peer;
        Langh cipher;
        sample::Account* account = nullptr;  // null if the client isn't logged in to the game server
    };
    using Clients = std::vector<std::unique_ptr<Client>>;

    void acceptConnections(Listener& listener, Clients& clients);
    void closeOldest();            // closes the oldest connection without an account
    void answerAll();              // saves all changes, then sends the answers
    void deliver(Client& client);  // sends the player's waiting messages, as far as his `Link` allows
    void removeClosed(Clients& clients);

    // --- HTTP
    void serveHttp(Client& browser);
    std::string document(const std::string& url, const std::string& form = {});  // empty: there is none
    std::string configuration() const;
    std::string accountFor(const std::string& url);  // the answer of the account service
    // Returns the id of the device's player; 0: no town is free.
    int64_t guestOf(const std::string& device);

    // --- Login server and game server
    void handleLogin(Client& client, const Request& request);
    void handleGame(Client& client, Request request);
    // Answer a new login, and the request to resume a lost connection. If they accept it, they call `logIn`.
    void enter(Client& client, const MSG_REQUEST_GAMELOGIN& login);
    void comeBack(Client& client, const MSG_REQUEST_WEAKNET_LOGIN& request);
    void logIn(Client& client, int64_t userId);  // connects the client with its account
    bool isPlaying(const Client& client);        // whether the client has got its login data

    std::unique_ptr<sample::Store> m_store;  // null: nothing is saved
    bool m_changed = false;                  // whether the accounts have unsaved changes
    Listener m_http, m_login, m_game;
    Clients m_browsers, m_loginClients, m_gameClients;
    std::map<uint16_t, Answer> m_answers;
    // A player's latest login, which outlives a lost connection. Only the game that has its key may resume
    // it: another game would repeat requests that it has already sent.
    struct Session {
        std::string key;
        int32_t lastSequence = 0;   // number of the last request that has arrived
        bool hasLoginData = false;  // whether the login data has been sent
    };
    // By user id:
    std::map<int64_t, Session> m_sessions;
    std::map<int64_t, std::string> m_tickets;  // sent by the login server, checked by the game server
    struct Late {
        double due;  // when the message is due, by sample::now()
        std::string message;
    };
    std::map<int64_t, std::deque<Late>> m_delayed;  // messages on their way: see `Link`
};
