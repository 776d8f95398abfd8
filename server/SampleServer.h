// The maker's services and the game's servers on loopback: configuration and accounts over HTTP, a login
// server and a game server for all who live in the valley. One loop drives it; nothing in it waits or runs by
// itself. What the game server answers stands in the features' files; Feature.h says how.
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

    // At new ports, for a copy of its process. Links that are open stay.
    void listenAnew();
    // Takes what has come and answers it. Call it again and again.
    void step();

    uint16_t httpPort() const { return m_http.port(); }
    uint16_t loginPort() const { return m_login.port(); }
    uint16_t gamePort() const { return m_game.port(); }
    // Where the shipped configuration looks for them.
    static constexpr Ports shippedPorts() { return {7401, 7402, 7403}; }
    // Writes a configuration into this folder that leads here; before the shipped one it hides that.
    void writeConfiguration(const std::string& assets, const std::string& folder) const;
    std::string httpAddress() const { return "http://127.0.0.1:" + std::to_string(httpPort()); }

    sample::World world;
    // Whom the account service takes the first device for; a second one is Cousin Pim's.
    int64_t guest = sample::Tilda;
    sample::Account& account() { return *world.find(guest); }
    // From now on the valley is kept in this file, and goes on as it was left there.
    void remember(const std::string& file);

    // --- How it behaves. Change these at any time.
    std::string update;                            // elements of the configuration's Update
    uint16_t namedLoginPort = 0;                   // where it sends the clients; 0: to itself
    bool roleInfoFirst = false;                    // the snapshot before the base, or after it
    bool mayResume = true;                         // after a lost link
    bool knowsAccount = true;                      // at the login server
    std::function<void()> loginRefused;            // after it didn't
    uint8_t gameLoginResult = 0;                   // 0: let in
    std::string connectionKey;  // 12 bytes, of which a text remains; else each login has its own
    size_t bytesAStep = ~size_t(0);                // cuts what it sends into small pieces
    std::map<std::string, int> failing;            // HTTP status by path
    std::map<std::string, std::string> documents;  // in place of its own, by path

    std::function<void(const std::string& message)> sent;  // hears what goes to the games
    // What goes there in place of a message: any number of others.
    std::function<std::vector<std::string>(const std::string& message)> replaceMessage;

    // How a player's link is. Nothing overtakes what was sent before it.
    struct Link {
        double delay = 0, jitter = 0;  // ms
        double pausedUntil = 0;        // by sample::now()
        bool cut = false;              // once; his game may come back
    };
    std::map<int64_t, Link> links;

    // --- What came in: each request as it was sent, the game server's deciphered.
    struct Request {
        uint16_t id;
        std::string bytes;
    };
    std::vector<Request> requests;
    std::vector<std::string> urls;
    int count(uint16_t id) const;

    // --- To the clients that are logged in
    void send(const std::string& message);
    void hangUp();

    // Answers to further requests: answer(1344, [](const Request& r) {…}).
    using Answer = std::function<void(const Request&)>;
    void answer(uint16_t id, Answer answer) { m_answers[id] = std::move(answer); }

private:
    struct Client {
        std::unique_ptr<Peer> peer;
        Langh cipher;
        sample::Account* account = nullptr;  // once logged in to the game server
    };
    using Clients = std::vector<std::unique_ptr<Client>>;

    void letIn(Listener& door, Clients& clients);
    void sendAwayOldest();
    void serveHttp(Client& browser);
    std::string document(const std::string& url, const std::string& form = {});
    int64_t guestOf(const std::string& device);
    void handleLogin(Client& client, const Request& request);
    void handleGame(Client& client, Request request);
    bool isHome(const Client& client);
    void answerAll();
    void deliver(Client& client);
    void enter(Client& client, const MSG_REQUEST_GAMELOGIN& login);
    void comeBack(Client& client, const MSG_REQUEST_WEAKNET_LOGIN& request);
    void logIn(Client& client, int64_t userId);

    std::unique_ptr<sample::Store> m_store;
    bool m_changed = false;
    Listener m_http, m_login, m_game;
    Clients m_browsers, m_loginClients, m_gameClients;
    std::map<uint16_t, Answer> m_answers;
    // Of each player's latest login; it outlives a lost link. Only the game that has its key may take it up again:
    // another one would send what it has sent already.
    struct Session {
        std::string key;
        int32_t lastSequence = 0;
        bool home = false;  // has heard what happened in the meantime
    };
    std::map<int64_t, Session> m_sessions;
    std::map<int64_t, std::string> m_tickets;  // that the login server has given, and the game server takes
    struct Late {
        double due;
        std::string message;
    };
    std::map<int64_t, std::deque<Late>> m_onTheWay;
};
