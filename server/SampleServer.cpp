#include "server/SampleServer.h"

#include <algorithm>

#include "Classes/Net/Message.h"
#include "engine/base/Time.h"

namespace {

constexpr char Ticket[] = "a-ticket-for-the-game-srv";
static_assert(sizeof Ticket == 26);

std::string header(uint16_t id, size_t size) {
    std::string message(size, '\0');
    const MsgHead head{uint16_t(size), id};
    std::memcpy(message.data(), &head, sizeof head);
    return message;
}

template <class T>
void put(std::string& message, size_t at, T value) {
    std::memcpy(message.data() + at, &value, sizeof value);
}

uint16_t number(const std::string& bytes, size_t at) {
    return uint16_t(uint8_t(bytes[at]) | uint8_t(bytes[at + 1]) << 8);
}

// The oldest whole message; empty when there is none yet.
std::string cut(std::string& in) {
    if (in.size() < sizeof(MsgHead)) return {};
    const size_t length = number(in, 0);
    if (length < sizeof(MsgHead)) in.clear();
    if (in.size() < length) return {};
    std::string message = in.substr(0, length);
    in.erase(0, length);
    return message;
}

}  // namespace

SampleServer::SampleServer(Ports ports) : m_http(ports.http), m_login(ports.login), m_game(ports.game) {}

int SampleServer::count(uint16_t id) const {
    return int(
        std::count_if(requests.begin(), requests.end(), [id](const Request& r) { return r.id == id; }));
}

void SampleServer::step() {
    while (auto peer = m_http.accept()) m_browsers.push_back(std::move(peer));
    for (auto& browser : m_browsers) {
        browser->receive();
        serveHttp(*browser);
        browser->flush(~size_t(0));
    }
    std::erase_if(m_browsers, [](const auto& browser) { return browser->isOver(); });

    auto serve = [this](Listener& listener, auto& clients, auto handle) {
        while (auto peer = listener.accept())
            clients.push_back(std::make_unique<Client>(Client{std::move(peer), {}}));
        for (auto& client : clients) {
            client->peer->receive();
            for (std::string bytes; !(bytes = cut(client->peer->in)).empty();)
                (this->*handle)(*client, {number(bytes, 2), bytes});
            client->peer->flush(bytesAStep);
        }
        std::erase_if(clients, [](const auto& client) { return client->peer->isOver(); });
    };
    serve(m_login, m_loginClients, &SampleServer::handleLogin);
    serve(m_game, m_gameClients, &SampleServer::handleGame);
    for (const std::string& message : account.town.finished()) send(message);
}

void SampleServer::send(const std::string& message) {
    for (auto& client : m_gameClients)
        if (client->loggedIn) client->peer->send(message);
}

void SampleServer::hangUp() { m_gameClients.clear(); }

// --- HTTP
// ---------------------------------------------------------------------------------------------------------

void SampleServer::serveHttp(Peer& peer) {
    if (peer.in.find("\r\n\r\n") == std::string::npos) return;
    const size_t begin = peer.in.find(' ') + 1;
    const std::string url = peer.in.substr(begin, peer.in.find(' ', begin) - begin);
    const std::string path = url.substr(0, url.find('?'));
    peer.in.clear();
    urls.push_back(url);

    const auto failure = failing.find(path);
    const std::string body = failure == failing.end() ? document(path) : "";
    const int status = failure != failing.end() ? failure->second : body.empty() ? 404 : 200;
    peer.send("HTTP/1.1 " + std::to_string(status) + " \r\nContent-Length: " + std::to_string(body.size()) +
              "\r\nConnection: close\r\n\r\n" + body);
    peer.hangUp();
}

std::string SampleServer::document(const std::string& path) {
    if (auto given = documents.find(path); given != documents.end()) return given->second;
    if (path == "/server.cfg")
        return "<Config><Update>" + update + "</Update><LoginServer><Server><Ip>127.0.0.1</Ip><Port>" +
               std::to_string(namedLoginPort ? namedLoginPort : loginPort()) +
               "</Port></Server></LoginServer></Config>";
    if (path == "/public/guest_user_login_vek")
        return R"({"errCode":0,"result":{"0":{"vekid":")" + std::to_string(account.userId) +
               R"(","access_key":")" + account.accessKey + R"(","hasbind":"0"}}})";
    if (path == "/public/CheckHasBind") return R"({"errCode":0,"result":{"0":{"return":"0"}}})";
    if (path == "/cashshop")
        return R"([{"pc_id":"1","pc_name":"A Handful of Sparks","pc_point":"100","pc_free_point":0,
"pc_flag":"0","pcc_price_usd":"0.99","pcc_price_cfg":"EUR:0.99|GBP:0.89"}])";
    if (path == "/events")
        return "<Events><Feed><isOpen>1</isOpen><timezone>0</timezone><ActivityReport/></Feed></Events>";
    return {};
}

// --- Login server
// -------------------------------------------------------------------------------------------------

void SampleServer::handleLogin(Client& client, const Request& request) {
    requests.push_back(request);
    if (request.id != 502) return;
    int64_t user = 0;
    if (request.bytes.size() >= 16) std::memcpy(&user, request.bytes.data() + 8, sizeof user);
    if (!knowsAccount || user <= 0) {
        std::string refusal = header(533, 8);
        put<int32_t>(refusal, 4, 1);
        client.peer->send(refusal);
        if (loginRefused) loginRefused();
        return;
    }
    std::string reply = header(504, 560);
    put<uint32_t>(reply, 4, gamePort());
    reply.replace(16, 9, "127.0.0.1");
    reply.replace(48, 25, Ticket, 25);
    client.peer->send(reply);
}

// --- Game server
// --------------------------------------------------------------------------------------------------

// Up to its first zero, and zeros from there on.
std::string SampleServer::textKey() const {
    std::string key = connectionKey.c_str();
    key.resize(12);
    return key;
}

void SampleServer::handleGame(Client& client, Request request) {
    if (client.loggedIn)
        client.cipher.Decrypt(reinterpret_cast<uint8_t*>(request.bytes.data()) + 4, request.bytes.size() - 4);
    requests.push_back(request);
    if (client.loggedIn) std::memcpy(&m_lastSequence, request.bytes.data() + 4, sizeof m_lastSequence);
    if (auto answer = m_answers.find(request.id); answer != m_answers.end()) return answer->second(request);
    switch (request.id) {
        case 503: {  // game login
            std::string reply = header(505, 28);
            put(reply, 4, gameLoginResult);
            reply.replace(16, connectionKey.size(), connectionKey);
            client.peer->send(reply);
            client.cipher.InitializeK(textKey());
            client.loggedIn = gameLoginResult == 0;
            m_lastSequence = 0;
            return;
        }
        case 551: {  // back after a lost link
            const bool known = mayResume && request.bytes.compare(80, 12, textKey()) == 0;
            std::string reply = header(552, 12);
            put<uint32_t>(reply, 4, !known);
            put(reply, 8, m_lastSequence);
            client.peer->send(reply);
            client.cipher.InitializeK(textKey());
            client.loggedIn = known;
            return;
        }
        case 1000:    // the first name
        case 1060: {  // another one
            const std::string name = request.bytes.substr(16, 32);
            account.name = name.c_str();
            const bool first = request.id == 1000;
            std::string reply = header(first ? 1001 : 1061, first ? 52 : 49);
            reply.replace(first ? 20 : 17, name.size(), name);
            return client.peer->send(reply);
        }
        case 1003: {  // sign of life
            std::string reply = header(1004, 20);
            const auto now = uint32_t(engine::Time::calendar());
            put(reply, 8, now);
            put(reply, 16, now);
            return client.peer->send(reply);
        }
        case 1005: return sendBase(client);  // the client is ready
        case 1319: {                         // collects what a building has produced
            int32_t building = 0;
            std::memcpy(&building, request.bytes.data() + 8, sizeof building);
            for (const std::string& message : account.gather(building)) client.peer->send(message);
            return;
        }
        case 1346:
            for (const std::string& message : account.takeFromPedlar(request.bytes))
                client.peer->send(message);
            return;
        default:
            for (const std::string& message : account.town.answer(request.id, request.bytes))
                client.peer->send(message);
            for (const std::string& message : account.answerHeroes(request.id, request.bytes))
                client.peer->send(message);
            for (const std::string& message : account.mail.answer(request.id, request.bytes, account))
                client.peer->send(message);
            for (const std::string& message : raid.answer(request.id, request.bytes))
                client.peer->send(message);
    }
}

void SampleServer::sendBase(Client& client) {
    const std::string role = account.roleInfo(mayResume);
    if (roleInfoFirst) client.peer->send(role);
    for (const std::string& message : account.buildings()) client.peer->send(message);
    client.peer->send(account.heroes());
    client.peer->send(account.dungeons());
    client.peer->send(account.pets());
    client.peer->send(account.spells());
    client.peer->send(account.bag());
    client.peer->send(account.pedlars());
    client.peer->send(account.soldierLevels());
    for (const std::string& message : account.soldiers()) client.peer->send(message);
    if (!roleInfoFirst) client.peer->send(role);
    client.peer->send(account.mail.news());
}
