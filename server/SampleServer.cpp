// Begin reading at `step`: it receives requests, lets the features handle them, saves all changes, and sends
// the answers.
#include "server/SampleServer.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "server/Feature.h"
#include "server/GameTexts.h"
#include "server/Pages.h"
#include "server/People.h"
#include "server/Translations.h"
#include "server/Updates.h"

namespace {

template <MessageRecord Record>
void reply(Peer& peer, const Record& record) {
    peer.send(std::string(reinterpret_cast<const char*>(&record), sizeof record));
}

// Gives the town to the device, and returns the id of its player.
int64_t giveTown(sample::Account& account, const std::string& device) {
    auto& town = account.get<sample::Profile>();
    if (std::exchange(town.device, device).empty() || town.promised) town.promised = sample::now();
    return account.userId;
}

// Called when a player's connection is lost. Messages are kept as long as his game tries to resume it.
void disconnect(sample::Account& player, bool mayResume) {
    constexpr double patience = sample::ms(20);
    player.online = false;
    if (mayResume) player.returnsUntil = sample::now() + patience;
}

// About how many bytes of a client are read before they are handled: for an HTTP request, which may contain a
// video; for its head; and for a game's messages. `RequestsATurn` limits how many messages of a client are
// handled in a step, so that the others don't wait.
constexpr size_t LargestPage = 1'000'000, LargestHead = 16'384, MostWaiting = 65'536;
constexpr int RequestsATurn = 16;

// Limits a player's requests: 3,000 at once, and one each 5 ms in the long run. Much of what a player does is
// also sent to others.
struct Questions : sample::RateLimit {};
bool allowsQuestion(sample::Account& player) {
    constexpr double interval = 5;  // ms
    constexpr int atOnce = 3'000;
    return player.get<Questions>().allows(interval, atOnce);
}

// Reads a number of a `MsgHead`.
uint16_t number(const std::string& bytes, size_t at) {
    return uint16_t(uint8_t(bytes[at]) | uint8_t(bytes[at + 1]) << 8);
}

Message messageOf(const SampleServer::Request& request) {
    return Message({reinterpret_cast<const uint8_t*>(request.bytes.data()), request.bytes.size()});
}

// The value of a field in the head of an HTTP request; empty if the head doesn't have it.
std::string_view fieldIn(std::string_view head, const std::string& name) {
    const std::string begins = "\r\n" + name + ": ";
    const size_t at = head.find(begins);
    if (at == head.npos) return {};
    const std::string_view value = head.substr(at + begins.size());
    return value.substr(0, value.find('\r'));
}

// Removes the oldest whole message from `peer.in`, and returns it; empty if there is none yet. If its length
// is impossible, the connection is closed.
std::string takeMessage(Peer& peer) {
    std::string& in = peer.in;
    if (in.size() < sizeof(MsgHead)) return {};
    const size_t length = number(in, offsetof(MsgHead, length));
    if (length < sizeof(MsgHead) || length > MaxMessage) {
        in.clear();
        peer.hangUp();
        return {};
    }
    if (in.size() < length) return {};
    std::string message = in.substr(0, length);
    in.erase(0, length);
    return message;
}

}  // namespace

SampleServer::SampleServer(Ports ports) : m_http(ports.http), m_login(ports.login), m_game(ports.game) {
    world.address = httpAddress();
    sample::installFeatures();
}

void SampleServer::openNewPorts() {
    for (Listener* listener : {&m_http, &m_login, &m_game}) {  // they can't be assigned
        std::destroy_at(listener);
        std::construct_at(listener, uint16_t(0));
    }
    world.address = httpAddress();
}

void SampleServer::writeConfiguration(const std::string& assets, const std::string& folder) const {
    engine::makeFolder(folder);
    const std::string shipped = "http://127.0.0.1:" + std::to_string(shippedPorts().http);
    for (const auto& file : std::filesystem::directory_iterator(assets)) {
        const std::string name = "/" + file.path().filename().string();
        // A language can have a configuration file of its own.
        if (!name.starts_with("/config") && name != "/build.json") continue;
        std::string text = engine::readFile(assets + name).value_or("");
        for (size_t at = 0; (at = text.find(shipped, at)) != std::string::npos;)
            text.replace(at, shipped.size(), httpAddress());
        if (!engine::writeFile(folder + name, text)) throw std::runtime_error("can't write " + folder + name);
    }
}

int SampleServer::count(uint16_t id) const {
    return int(
        std::count_if(requests.begin(), requests.end(), [id](const Request& r) { return r.id == id; }));
}

void SampleServer::offerTables(const std::string& assets, const std::string& released) {
    const std::string zip = engine::writablePath() + "tables.zip";
    sample::packUpdate(zip, assets + "/qz_data", released + "/qz_data");
    const std::string bytes = engine::readFile(zip).value();
    // Each update needs a name of its own, since a game that has it already doesn't load it again.
    const std::string name = "/tables-" + std::to_string(std::hash<std::string>()(bytes)) + ".zip";
    documents[name] = bytes;
    offeredTables = httpAddress() + name;
}

void SampleServer::remember(const std::string& file) {
    m_store = std::make_unique<sample::Store>(file, world);
}

// Accepts new connections. If too many are open, closes the oldest one that isn't logged in to the game
// server.
void SampleServer::acceptConnections(Listener& listener, Clients& clients) {
    for (int i = 0; i < Listener::Queue; ++i) {
        auto peer = listener.accept();
        if (!peer) return;
        clients.push_back(std::make_unique<Client>(Client{.peer = std::move(peer), .cipher = {}}));
        if (Peer::open > Peer::mostOpen) closeOldest();
    }
}

void SampleServer::closeOldest() {
    const auto hasNoAccount = [](const auto& client) { return !client->account; };
    Clients* where = nullptr;
    Clients::iterator oldest;
    for (Clients* clients : {&m_browsers, &m_loginClients, &m_gameClients}) {
        // The oldest one, since clients are sorted by age.
        const auto first = std::ranges::find_if(*clients, hasNoAccount);
        if (first == clients->end() || (where && (*oldest)->peer->number < (*first)->peer->number)) continue;
        where = clients;
        oldest = first;
    }
    if (where) where->erase(oldest);
}

void SampleServer::step() {
    acceptConnections(m_http, m_browsers);
    for (auto& browser : m_browsers) {
        browser->peer->receive(LargestPage);
        serveHttp(*browser);
    }
    const auto serve = [this](Listener& listener, Clients& clients, auto handle) {
        acceptConnections(listener, clients);
        for (auto& client : clients) {
            client->peer->receive(MostWaiting);
            const bool hasGone = client->peer->isOver();  // its requests can't wait for the next step
            for (int i = 0; (hasGone || i < RequestsATurn) && !client->peer->in.empty(); ++i) {
                if (client->account && !allowsQuestion(*client->account)) break;
                const std::string bytes = takeMessage(*client->peer);
                if (bytes.empty()) break;
                (this->*handle)(*client, {.id = number(bytes, offsetof(MsgHead, id)), .bytes = bytes});
            }
        }
    };
    serve(m_login, m_loginClients, &SampleServer::handleLogin);
    serve(m_game, m_gameClients, &SampleServer::handleGame);
    for (auto& client : m_gameClients)
        if (isPlaying(*client)) sample::step(*client->account);
    answerAll();
}

// Saves all changes before any answer is sent, so that players aren't told of changes which a crash would
// undo.
void SampleServer::answerAll() {
    for (auto& client : m_gameClients)
        if (client->account && !client->account->outbox.empty()) m_changed = true;
    if (std::exchange(m_changed, false) && m_store) m_store->save(world);
    // Messages for a lost connection wait until the game resumes it.
    for (auto& client : m_gameClients)
        if (client->account && !client->peer->isOver()) deliver(*client);
    for (Clients* clients : {&m_browsers, &m_loginClients, &m_gameClients}) {
        const size_t most = clients == &m_browsers ? ~size_t(0) : bytesAStep;
        for (auto& client : *clients) client->peer->flush(most);
        removeClosed(*clients);
    }
}

void SampleServer::removeClosed(Clients& clients) {
    for (auto& client : clients) {
        if (!client->account || !client->peer->isOver()) continue;
        disconnect(*client->account, mayResume);
    }
    std::erase_if(clients, [](const auto& client) { return client->peer->isOver(); });
}

void SampleServer::deliver(Client& client) {
    const int64_t user = client.account->userId;
    std::deque<Late>& waiting = m_delayed[user];
    Link link = links.contains(user) ? links[user] : Link();
    for (std::string& message : std::exchange(client.account->outbox, {})) {
        const double shakes = link.jitter > 0 ? engine::randomInt() % int(link.jitter + 1) : 0;
        const double due = sample::now() + link.delay + shakes;
        waiting.push_back({waiting.empty() ? due : std::max(due, waiting.back().due), std::move(message)});
    }
    const auto isDue = [&] {
        return waiting.front().due <= sample::now() && link.pausedUntil <= sample::now();
    };
    for (; !waiting.empty() && isDue(); waiting.pop_front()) {
        const std::string& message = waiting.front().message;
        for (const std::string& piece : replaceMessage ? replaceMessage(message) : std::vector{message})
            client.peer->send(piece);
        if (sent) sent(message);
    }
    if (!link.cut) return;
    links[user].cut = false;
    client.peer->hangUp();
}

void SampleServer::send(const std::string& message) {
    for (auto& client : m_gameClients)
        if (client->account) client->account->send(message);
}

void SampleServer::hangUp() {
    for (auto& client : m_gameClients)
        if (client->account) disconnect(*client->account, mayResume);
    m_gameClients.clear();
}

// --- HTTP

void SampleServer::serveHttp(Client& browser) {
    Peer& peer = *browser.peer;
    // Reads the head again in each step until the whole request has arrived.
    constexpr std::string_view emptyLine = "\r\n\r\n";
    const std::string_view begins = std::string_view(peer.in).substr(0, LargestHead);
    const size_t end = begins.find(emptyLine);
    const bool hasHead = end != begins.npos;
    const std::string_view head = begins.substr(0, end);
    const auto expected = size_t(std::atoll(std::string(fieldIn(head, "Content-Length")).c_str()));
    if (!hasHead || peer.in.size() - end - emptyLine.size() < expected) {
        const size_t most = hasHead ? LargestPage : LargestHead;
        if (peer.in.size() >= most) peer.hangUp();
        return;
    }
    const std::string form = peer.in.substr(end + emptyLine.size());
    const size_t begin = peer.in.find(' ') + 1;
    const std::string url = peer.in.substr(begin, peer.in.find(' ', begin) - begin);
    const std::string path = url.substr(0, url.find('?'));
    // A browser sends several languages, the first with its country: "de-AT,de;q=0.9".
    if (const std::string_view languages = fieldIn(head, "Accept-Language"); !languages.empty())
        sample::useLanguage(languages.substr(0, languages.find_first_of("-,;")));
    peer.in.clear();
    urls.push_back(url);
    m_changed = true;

    constexpr int found = 200, notFound = 404;
    const auto failure = failing.find(path);
    const bool fails = failure != failing.end();
    const std::string body = fails ? "" : document(url, form);
    int status = body.empty() ? notFound : found;
    if (fails) status = failure->second;
    peer.send("HTTP/1.1 " + std::to_string(status) + " \r\nContent-Length: " + std::to_string(body.size()) +
              "\r\nConnection: close\r\n\r\n" + body);
    peer.hangUp();
}

// Returns the player of a device; 0 if no town is free. A known device gets its own town again, unless that
// is being played. Otherwise a device gets a free town, or else one that was given to a device ten minutes
// ago or earlier, but never entered.
int64_t SampleServer::guestOf(const std::string& device) {
    using namespace sample;
    if (device.empty()) return 0;
    constexpr double patience = ms(10 * Minute);
    Account *free = nullptr, *neverEntered = nullptr;
    const int64_t towns[] = {guest, Pim, Tilda, Newcomer, Learner, Climber};
    static_assert(std::size(towns) == 1 + PlayerStarts);  // `guest` is one of the others
    for (int64_t id : towns) {
        Account& account = *world.find(id);
        const Profile& town = account.get<Profile>();
        if (town.device == device && !account.online) return giveTown(account, device);
        if (town.device.empty() && !free) free = &account;
        if (town.promised && !account.online && now() > town.promised + patience) neverEntered = &account;
    }
    if (free) return giveTown(*free, device);
    if (!neverEntered) return 0;
    resetAccess(*neverEntered);
    m_tickets.erase(neverEntered->userId);
    return giveTown(*neverEntered, device);
}

std::string SampleServer::document(const std::string& url, const std::string& form) {
    const std::string path = url.substr(0, url.find('?'));
    if (auto given = documents.find(path); given != documents.end()) return given->second;
    if (path == "/server.cfg" || path.ends_with("/server_config_test")) return configuration();
    if (path == "/public/guest_user_login_vek" || path == "/public/google_plus_login_vek")
        return accountFor(url);
    return sample::pageAt(world, url, form);
}

// Contains all values of `Update` even if they are 0, since the game keeps most of its earlier ones if they
// are missing.
std::string SampleServer::configuration() const {
    const uint16_t port = namedLoginPort ? namedLoginPort : loginPort();
    return "<Config><Update><GemShowFlag>1</GemShowFlag><isMaintain>0</isMaintain><isUpdate>0</isUpdate>"
           "<version>0</version><version_prompt>0</version_prompt><VEKIDWhiteList>none</VEKIDWhiteList>" +
           update + "</Update><LoginServer><Server><Ip>127.0.0.1</Ip><Port>" + std::to_string(port) +
           "</Port></Server></LoginServer></Config>";
}

// Returns the account for a device, or for an account of another service.
std::string SampleServer::accountFor(const std::string& url) {
    auto query = sample::queryOf(url);
    const int64_t linked = sample::linkedTo(world, query["m_google_plus_token"]);
    const int64_t user = linked ? linked : guestOf(query["m_guest"]);
    if (!user) return R"({"errCode":10030})";  // no town is free
    const std::string id = std::to_string(user);
    // Whether the account is linked is read from the page that answers this, since `documents` can replace
    // that page.
    const bool isLinked =
        document("/public/CheckHasBind?m_id=" + id).find(R"("return":"1")") != std::string::npos;
    return R"({"errCode":0,"result":{"0":{"vekid":")" + id + R"(","access_key":")" +
           sample::accessKeyOf(*world.find(user)) + R"(","hasbind":")" + (isLinked ? "1" : "0") + R"("}}})";
}

// --- Login server

void SampleServer::handleLogin(Client& client, const Request& request) {
    requests.push_back(request);
    if (request.id != numberOf<MSG_REQUEST_LOGIN>) return;
    const auto login = messageOf(request).as<MSG_REQUEST_LOGIN>();
    sample::Account* player = sample::isSimulated(login.userId) ? nullptr : world.find(login.userId);
    if (!knowsAccount || login.userId <= 0 || !player ||
        text(login.accessKey) != sample::accessKeyOf(*player)) {
        reply(*client.peer, MSG_RESP_CLIENTLOGIN{.result = MSG_RESP_CLIENTLOGIN::UnknownAccount});
        if (loginRefused) loginRefused();
        return;
    }
    // Comes first, so that nobody enters the game server with other tables.
    if (!offeredTables.empty()) {
        MSG_RESP_VERSION_VALID offer{.result = MSG_RESP_VERSION_VALID::UpdateIsOffered};
        setText(offer.address, offeredTables);
        reply(*client.peer, offer);
    }
    MSG_RESP_LOGINSERVERVALIDATE m{};
    m.port = gamePort();
    setText(m.address, "127.0.0.1");
    const std::string ticket = sample::secret(sizeof m.ticket - 1);
    setText(m.ticket, ticket);
    m_tickets[login.userId] = ticket;
    reply(*client.peer, m);
}

// --- Game server

// Connects a client with its account. Closes the player's other connections: an old one, or that of another
// device.
void SampleServer::logIn(Client& client, int64_t userId) {
    if (client.account) client.account->online = false;  // the client had another account until now
    client.account = world.find(userId);
    if (!client.account) return;
    client.cipher.InitializeK(m_sessions[userId].key);
    for (auto& other : m_gameClients)
        if (other.get() != &client && other->account == client.account) {
            other->account = nullptr;
            other->peer->hangUp();
        }
    client.account->online = true;
    if (!std::exchange(client.account->returnsUntil, 0)) {
        client.account->outbox.clear();
        m_delayed[userId].clear();
    }
}

void SampleServer::enter(Client& client, const MSG_REQUEST_GAMELOGIN& login) {
    const auto ticket = m_tickets.find(login.userId);
    const bool known = ticket != m_tickets.end() && text(login.ticket) == ticket->second;
    MSG_RESP_GAMESERVERLOGIN m{.result = known ? gameLoginResult
                                               : uint8_t(MSG_RESP_GAMESERVERLOGIN::UnknownTicket)};
    std::string key =
        (connectionKey + sample::secret(sizeof m.connectionKey)).substr(0, sizeof m.connectionKey);
    key.copy(m.connectionKey, sizeof m.connectionKey);
    reply(*client.peer, m);
    if (m.result != m.Accepted) return;
    // Games use the key up to its first zero byte, and pad it with zeros.
    key = key.c_str();
    key.resize(sizeof m.connectionKey);
    m_sessions[login.userId] = {key};
    if (sample::Account* player = world.find(login.userId)) player->returnsUntil = 0;
    logIn(client, login.userId);
}

void SampleServer::comeBack(Client& client, const MSG_REQUEST_WEAKNET_LOGIN& request) {
    const auto session = m_sessions.find(request.userId);
    sample::Account* player = world.find(request.userId);
    // After this time, the messages that waited for the player are lost, so he has to log in again.
    const bool inTime = player && player->isReachable();
    const bool known =
        mayResume && inTime && session != m_sessions.end() &&
        session->second.key == std::string_view(request.connectionKey, sizeof request.connectionKey);
    constexpr uint32_t accepted = 0, refused = 1;
    reply(*client.peer, MSG_RESP_WEAKNETLOGIN{.result = known ? accepted : refused,
                                              .lastReceived = known ? session->second.lastSequence : 0});
    if (!known) return;
    // The old connection may still be open: without `returnsUntil`, `logIn` would delete the messages that
    // wait for the player.
    player->returnsUntil = sample::now();
    logIn(client, request.userId);
}

bool SampleServer::isPlaying(const Client& client) {
    return client.account && m_sessions[client.account->userId].hasLoginData;
}

void SampleServer::handleGame(Client& client, Request request) {
    if (client.account)
        client.cipher.Decrypt(reinterpret_cast<uint8_t*>(request.bytes.data()) + sizeof(MsgHead),
                              request.bytes.size() - sizeof(MsgHead));
    requests.push_back(request);
    const Message message = messageOf(request);
    if (request.id == numberOf<MSG_REQUEST_GAMELOGIN>)
        return enter(client, message.as<MSG_REQUEST_GAMELOGIN>());
    if (request.id == numberOf<MSG_REQUEST_WEAKNET_LOGIN>)
        return comeBack(client, message.as<MSG_REQUEST_WEAKNET_LOGIN>());
    if (!client.account) return;
    Session& session = m_sessions[client.account->userId];
    // A few requests have their number elsewhere. Since there are no gaps, it is the next one.
    const auto sequence = int32_t(message.as<MSG_REQUEST_PLAIN>().sequence);
    session.lastSequence = sequence ? sequence : session.lastSequence + 1;
    if (auto answer = m_answers.find(request.id); answer != m_answers.end()) return answer->second(request);
    if (request.id == numberOf<MSG_REQUEST_LANGUAGE>) {
        // An unknown language becomes English: each new number would build another table of texts, while all
        // players wait.
        const uint32_t wanted = message.as<MSG_REQUEST_LANGUAGE>().language;
        client.account->language = sample::isSpoken(wanted) ? wanted : sample::English;
        if (!std::exchange(session.hasLoginData, true))
            sample::sendLoginData(*client.account, roleInfoFirst, mayResume);
        return;
    }
    m_changed = true;
    sample::answerRequest(*client.account, message);
}
