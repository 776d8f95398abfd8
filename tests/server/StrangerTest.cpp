// Connections that don't come from the game: what they send reaches no player's town, and blocks no other
// client.
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <map>
#include <memory>
#include <set>

#include "Classes/Encrypt/Langh.h"
#include "Classes/Net/LoginRecords.h"
#include "server/GameTexts.h"
#include "server/SampleServer.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

// A connection to one of the servers.
class Line {
public:
    explicit Line(uint16_t port) : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(port);
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    ~Line() { close(m_socket); }
    Line(const Line&) = delete;

    // Sends as many bytes as the socket takes.
    void say(std::string_view bytes) {
        send(m_socket, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    }
    template <MessageRecord Record>
    void say(const Record& record) {
        say({reinterpret_cast<const char*>(&record), sizeof record});
    }
    // Adds the bytes that have arrived to `heard`.
    void listen() {
        char piece[4096];
        ssize_t got = 0;
        while ((got = recv(m_socket, piece, sizeof piece, MSG_DONTWAIT)) > 0)
            heard.append(piece, size_t(got));
        isOpen = got < 0 && errno == EAGAIN;
    }
    std::string heard;
    bool isOpen = true;  // whether the connection was open at the last `listen`

private:
    int m_socket;
};

struct Stranger : Valley {
    SampleServer server;
    const int mostOpen = Peer::mostOpen;  // restored at the end
    ~Stranger() override { Peer::mostOpen = mostOpen; }

    // Lets the servers work until the condition is true. Returns false if it never was.
    bool until(Line& line, auto condition) {
        for (int i = 0; i < 1'000; ++i) {
            server.step();
            line.listen();
            if (condition()) return true;
            usleep(100);
        }
        return false;
    }
    template <class Record>
    Record answer(uint16_t port, const MessageRecord auto& request) {
        Line line(port);
        line.say(request);
        EXPECT_TRUE(until(line, [&] { return line.heard.size() >= sizeof(MsgHead); }));
        return Message({reinterpret_cast<const uint8_t*>(line.heard.data()), line.heard.size()}).as<Record>();
    }
    std::string page(const std::string& path) {
        Line line(server.httpPort());
        line.say("GET " + path + " HTTP/1.1\r\n\r\n");
        EXPECT_TRUE(until(line, [&] { return !line.isOpen; }));
        return line.heard;
    }
    struct Town {
        int64_t user = 0;
        std::string key;  // the access key
        bool operator==(const Town&) const = default;
    };
    // Requests a town for a phone. `user` is 0 and `key` empty if all are taken.
    Town townOf(const std::string& phone) {
        const std::string reply = page("/public/guest_user_login_vek?m_guest=" + phone);
        const auto valueOf = [&](const std::string& name) -> std::string {
            const std::string before = '"' + name + "\":\"";
            const size_t at = reply.find(before);
            if (at == reply.npos) return "";
            const size_t begins = at + before.size();
            return reply.substr(begins, reply.find('"', begins) - begins);
        };
        return {std::atoll(valueOf("vekid").c_str()), valueOf("access_key")};
    }
    // Returns the login server's answer to a player. If he may log in, it contains a ticket for the game
    // server.
    MSG_RESP_LOGINSERVERVALIDATE knock(int64_t user, const std::string& key) {
        MSG_REQUEST_LOGIN m{.userId = user};
        setText(m.accessKey, key);
        return answer<MSG_RESP_LOGINSERVERVALIDATE>(server.loginPort(), m);
    }
    // Returns the first request that a player sends to the game server.
    static MSG_REQUEST_GAMELOGIN gameLogin(int64_t user, const std::string& ticket) {
        MSG_REQUEST_GAMELOGIN m{.userId = user};
        setText(m.ticket, ticket);
        return m;
    }
};
constexpr int64_t NoTown = 0;
const std::vector<std::string> phones = {"a", "b", "c", "d", "e"};  // one phone for each town

TEST_F(Stranger, each_phone_has_a_town_of_its_own_and_only_its_key_opens_it) {
    std::set<int64_t> towns;
    Town last;
    for (const std::string& phone : phones) {
        last = townOf(phone);
        towns.insert(last.user);
    }
    EXPECT_EQ(towns.size(), phones.size());
    EXPECT_EQ(townOf(phones.back()), last);  // the same phone gets the same town
    EXPECT_EQ(townOf("f").user, NoTown);

    const auto enter = [&](int64_t user, const std::string& ticket) {
        return answer<MSG_RESP_GAMESERVERLOGIN>(server.gamePort(), gameLogin(user, ticket)).result == 0;
    };
    const auto letIn = knock(last.user, last.key);
    ASSERT_EQ(letIn.head.id, numberOf<MSG_RESP_LOGINSERVERVALIDATE>);
    const Town wrong[] = {{last.user, ""}, {Tilda, last.key}, {FirstSimulated, last.key}, {-1, last.key}};
    for (const auto& [user, key] : wrong) {
        EXPECT_EQ(knock(user, key).head.id, numberOf<MSG_RESP_CLIENTLOGIN>) << user;
        EXPECT_FALSE(enter(user, key)) << user;
    }
    EXPECT_FALSE(enter(Tilda, text(letIn.ticket)));
    EXPECT_TRUE(enter(last.user, text(letIn.ticket)));
}

TEST_F(Stranger, a_phone_gets_its_own_town_again_unless_somebody_plays_it) {
    server.guest = Newcomer;
    const Town home = townOf("a");
    server.guest = Tilda;
    EXPECT_EQ(townOf("a"), home);
    server.world.find(home.user)->online = true;
    EXPECT_EQ(townOf("a").user, Tilda);  // the phone's own town is being played, so that it gets another one
}

TEST_F(Stranger, a_town_that_was_never_entered_is_given_to_the_next_phone) {
    std::map<std::string, Town> towns;
    for (const std::string& phone : phones) towns[phone] = townOf(phone);
    const std::string absent = phones.back();
    for (const auto& [phone, town] : towns) {
        if (phone == absent) continue;
        Account& player = *server.world.find(town.user);
        signIn(player);
        player.online = false;
    }
    EXPECT_EQ(townOf("f").user, NoTown);  // the last player may still log in
    wait(Hour);
    const Town given = townOf("f");
    EXPECT_EQ(given.user, towns[absent].user);
    EXPECT_NE(given.key, towns[absent].key);
    EXPECT_EQ(townOf(absent).user, NoTown);
    towns.erase(absent);
    for (const auto& [phone, town] : towns) EXPECT_EQ(townOf(phone), town);
}

TEST_F(Stranger, silent_connections_do_not_block_others) {
    Peer::mostOpen = 20;
    std::vector<std::unique_ptr<Line>> silent;
    for (uint16_t port : {server.httpPort(), server.loginPort(), server.gamePort()})
        for (int i = 0; i < 12; ++i) {
            silent.push_back(std::make_unique<Line>(port));
            server.step();
        }
    EXPECT_EQ(townOf("a").user, Tilda);
    EXPECT_LE(Peer::open, Peer::mostOpen);
}

TEST_F(Stranger, flooding_connections_do_not_block_others) {
    const std::string much(1 << 16, 'x');
    for (const auto& [port, begins] :
         {std::pair(server.httpPort(), std::string("GET /")),
          {server.httpPort(), std::string("GET / HTTP/1.1\r\nContent-Length: -1\r\n\r\n")},
          {server.gamePort(), std::string("\xff\xff\x01\x00", 4)}}) {  // the longest message
        Line line(port);
        line.say(begins);
        for (int i = 0; i < 100 && line.isOpen; ++i) {
            line.say(much);
            server.step();
            line.listen();
        }
        EXPECT_EQ(townOf("a").user, Tilda);
    }
}

// For each language that players use, the server keeps the texts in memory. So it accepts only languages that
// exist.
TEST_F(Stranger, a_player_with_an_unknown_language_gets_english) {
    constexpr uint32_t german = 4, nobodys = 1'000;
    const auto [user, key] = townOf("a");
    const std::string ticket = text(knock(user, key).ticket);
    Line line(server.gamePort());
    line.say(gameLogin(user, ticket));
    ASSERT_TRUE(until(line, [&] { return line.heard.size() >= sizeof(MSG_RESP_GAMESERVERLOGIN); }));
    MSG_RESP_GAMESERVERLOGIN welcome{};
    std::memcpy(&welcome, line.heard.data(), sizeof welcome);
    Langh cipher;
    cipher.InitializeK({welcome.connectionKey, sizeof welcome.connectionKey});
    for (const auto& [named, spoken] : {std::pair(german, german), {nobodys, English}}) {
        SCOPED_TRACE(spoken);
        MSG_REQUEST_LANGUAGE asks{.userId = user, .language = named};
        cipher.Encrypt(reinterpret_cast<uint8_t*>(&asks) + sizeof(MsgHead), sizeof asks - sizeof(MsgHead));
        line.say(asks);
        EXPECT_TRUE(
            until(line, [&, spoken = spoken] { return server.world.find(user)->language == spoken; }));
    }
}

// A game sends many requests at once, and is closed immediately after.
TEST_F(Stranger, requests_sent_just_before_a_connection_closes_are_handled) {
    constexpr int many = 40;
    {
        Line line(server.gamePort());
        for (int i = 0; i < many; ++i) line.say(MSG_REQUEST_PLAIN{{sizeof(MSG_REQUEST_PLAIN), ReadChat}, 0});
    }
    for (int i = 0; i < 5; ++i) server.step();
    EXPECT_EQ(server.count(ReadChat), many);
}

}  // namespace
}  // namespace sample
