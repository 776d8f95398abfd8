// Requests and answers of a session with a game server, and what happens after a lost connection.
// TestServer.h is the other side.
#include "Classes/Encrypt/Langh.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/NetHooks.h"
#include "engine/base/Time.h"
#include "tests/support/TestServer.h"

namespace {

const std::string SessionKey = "ABCDEFGHIJKL";  // only its first 8 bytes encipher requests
constexpr uint16_t PortWithoutServer = 1;
constexpr int PerFrame = 3;  // how many messages a frame sends and handles, as in the game

struct Request {
    MsgHead head;
    uint32_t sequence;
    char body[12];
};
static_assert(sizeof(Request) == 20);

// Deciphers a request, as the server does it.
void decipher(std::string& request) {
    Langh cipher;
    cipher.InitializeK(SessionKey);
    cipher.Decrypt(reinterpret_cast<uint8_t*>(request.data()) + sizeof(MsgHead),
                   request.size() - sizeof(MsgHead));
}

// Returns the sequence numbers of these requests.
std::vector<int> numbers(std::vector<std::string> requests) {
    std::vector<int> all;
    for (std::string& bytes : requests) {
        decipher(bytes);
        const Message request({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        all.push_back(int(request.as<Request>().sequence));
    }
    return all;
}

// A client that is connected to a game server and has a session.
struct NetMessageTest : testing::Test {
    TestServer server;
    NetMessage& net = *NetMessage::Instance();
    bool inMainCity = false;
    int closed = 0;                 // how often the session has ended
    std::vector<uint16_t> handled;  // ids of the messages that the test has handled

    NetMessageTest() {
        netHooks() = {};
        netHooks().userId = [] { return int64_t(0x1122334455667788); };
        netHooks().inMainCity = [this] { return inMainCity; };
        netHooks().closed = [this] { ++closed; };
        net.Init();
        net.gameServer = {.address = "127.0.0.1", .port = server.port()};
        bool connected = false;
        net.GameSrvConnect("127.0.0.1", server.port(), [&](bool ok) { connected = ok; });
        EXPECT_EQ(g_GameSrvConnetState, LinkConnecting);
        server.accept();
        finishConnect();
        EXPECT_TRUE(connected);
        EXPECT_EQ(g_GameSrvConnetState, LinkUp);
        net.StartSession(SessionKey);
    }
    ~NetMessageTest() override {
        net.CloseConnect();
        g_ReConnectNum = 0;
        netHooks() = {};
        for (uint16_t id : handled) {
            Messages::on(id, nullptr);
            Messages::whenReady(id, nullptr);
        }
    }

    void on(uint16_t id, Messages::Handler handler) {
        Messages::on(id, std::move(handler));
        handled.push_back(id);
    }

    void finishConnect() {
        for (int i = 0; i < 1000; ++i) net.ProcessConnect();
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) net.NetMessageProcess(PerFrame);
    }

    // Sends `count` requests.
    void ask(int count) {
        for (int i = 0; i < count; ++i) {
            auto m = request<Request>(uint16_t(2000 + i));
            setText(m.body, "something");
            EXPECT_TRUE(send(m));
        }
    }

    // Loses the connection, connects again, and returns the request to resume the session.
    std::string loseAndResume() {
        g_GameSrvConnetState = LinkLost;
        server.hangUp();
        constexpr int lengthOfFrame = 33;  // ms
        net.CheckWeakNet(lengthOfFrame);
        server.accept();
        finishConnect();
        EXPECT_EQ(g_GameSrvConnetState, LinkConnecting);
        auto sent = server.requests();
        return sent.size() == 1 ? sent[0] : std::string();
    }
};

TEST_F(NetMessageTest, requests_are_numbered_and_enciphered_in_whole_blocks) {
    auto m = request<MSG_REQUEST_LANGUAGE>();
    m.language = 2;
    send(m);
    EXPECT_TRUE(server.requests().empty());  // requests wait for `NetMessageProcess`
    frames(1);

    auto sent = server.requests();
    ASSERT_EQ(sent.size(), 1u);
    const std::string& bytes = sent[0];
    ASSERT_EQ(bytes.size(), sizeof m);
    // Blocks are encrypted as a whole. The last four bytes fill none, and stay plain.
    EXPECT_EQ(bytes.substr(offsetof(MSG_REQUEST_LANGUAGE, language)), std::string("\2\0\0\0", 4));
    EXPECT_NE(bytes.substr(offsetof(MSG_REQUEST_LANGUAGE, sequence), 4), std::string("\1\0\0\0", 4));
    EXPECT_EQ(numbers(sent), (std::vector{1}));
}

TEST_F(NetMessageTest, a_request_has_exactly_the_bytes_of_its_record) {
    RequestVelmoraCash();
    MultiPve_RequestBattleInfo(0, 0);  // a request without any fields
    frames(1);
    auto sent = server.requests();
    ASSERT_EQ(sent.size(), 2u);
    decipher(sent[0]);
    // Length, message 4001, sequence number, user id.
    EXPECT_EQ(sent[0], std::string("\x10\0\xA1\x0F\1\0\0\0\x88\x77\x66\x55\x44\x33\x22\x11", 16));
    EXPECT_EQ(sent[1], std::string("\4\0\x22\x10", 4));
}

TEST_F(NetMessageTest, each_frame_sends_a_limited_number_of_requests) {
    ask(PerFrame + 2);
    frames(1);
    EXPECT_EQ(numbers(server.requests()), (std::vector{1, 2, 3}));
    frames(1);
    EXPECT_EQ(numbers(server.requests()), (std::vector{4, 5}));
}

TEST_F(NetMessageTest, impossible_lengths_are_refused) {
    constexpr int ofLogin = numberOf<MSG_REQUEST_LOGIN>, other = 2000;
    struct Long {
        Head<Long, ofLogin, other> head;
        char bytes[MaxMessage - sizeof(MsgHead)];
    } m{};
    for (uint16_t length : {0, 3, 7, 1025, 65535}) {
        m.head = {other};
        m.head.length = length;
        EXPECT_FALSE(net.SendNetMessage(m.head)) << length;
    }
    m.head = {ofLogin};
    m.head.length = 3;
    EXPECT_FALSE(net.SendNetMessage(m.head));
    frames(1);
    EXPECT_TRUE(server.requests().empty());
}

TEST_F(NetMessageTest, replies_reach_their_handler_and_any_message_is_a_sign_of_life) {
    int alive = 0, answered = 0, heard = 0;
    netHooks().alive = [&] { ++alive; };
    netHooks().answered = [&] { ++answered; };
    constexpr uint16_t withHandler = 1347, withoutHandler = 9999;
    on(withHandler, [&](const Message&) { ++heard; });
    for (uint16_t id : {withoutHandler, withHandler}) server.write(MsgHead{sizeof(MsgHead), id});
    for (int i = 0; i < 100 && alive < 2; ++i) frames(1);
    EXPECT_EQ(alive, 2);
    EXPECT_EQ(answered, 1);
    EXPECT_EQ(heard, 1);
}

TEST_F(NetMessageTest, resuming_a_session_repeats_requests_that_the_server_missed) {
    ask(5);
    frames(2);
    auto before = server.requests();
    ASSERT_EQ(before.size(), 5u);

    using Resume = MSG_REQUEST_WEAKNET_LOGIN;
    const std::string resume = loseAndResume();
    ASSERT_EQ(resume.size(), sizeof(Resume));
    EXPECT_EQ(resume.substr(0, 8), std::string("\x60\0\x27\x02\0\0\0\0", 8));  // 96 bytes, message 551
    EXPECT_EQ(resume.substr(offsetof(Resume, userId), 8), "\x88\x77\x66\x55\x44\x33\x22\x11");
    EXPECT_EQ(resume.substr(offsetof(Resume, connectionKey)), SessionKey + std::string(4, '\0'));

    ask(1);  // queued while the answer is on its way
    constexpr bool accepted = true;
    constexpr int lastReceived = 3;
    net.Server_RespWeakNetLogin(accepted, lastReceived);
    EXPECT_EQ(g_GameSrvConnetState, LinkUp);
    frames(1);
    auto after = server.requests();
    EXPECT_EQ(numbers(after), (std::vector{4, 5, 6}));
    EXPECT_EQ(after[0], before[3]);
    EXPECT_EQ(after[1], before[4]);
    EXPECT_EQ(closed, 0);
}

TEST_F(NetMessageTest, resuming_a_session_unlocks_buttons_that_wait_for_an_answer) {
    int refreshed = 0;
    RequestLock draw{[&] { ++refreshed; }}, idle, whileLost;
    EXPECT_TRUE(draw.take());
    EXPECT_FALSE(draw.take());
    loseAndResume();
    EXPECT_TRUE(draw.isTaken());
    EXPECT_TRUE(whileLost.take());
    constexpr bool accepted = true;
    net.Server_RespWeakNetLogin(accepted, 0);
    EXPECT_FALSE(draw.isTaken());
    EXPECT_TRUE(draw.answered()) << "the answer can still arrive";
    EXPECT_FALSE(draw.answered()) << "only once";
    EXPECT_EQ(refreshed, 2);
    EXPECT_TRUE(whileLost.isTaken()) << "its request is only sent now";
    loseAndResume();
    net.Server_RespWeakNetLogin(accepted, 0);
    EXPECT_FALSE(whileLost.isTaken()) << "its answer may be lost, too";
}

TEST(RequestLock, a_button_whose_answer_never_comes_can_be_tapped_again) {
    RequestLock draw;
    EXPECT_TRUE(draw.take());
    RequestLock::advance(10);  // seconds
    EXPECT_FALSE(draw.take());
    RequestLock::advance(10);
    EXPECT_TRUE(draw.take());
}

TEST_F(NetMessageTest, a_session_is_resumed_only_if_no_request_is_lost) {
    struct Case {
        int written;  // requests that the game has sent
        bool accepted;
        int last;  // number of the last request that the server has received
        bool resumed;
    };
    constexpr Case cases[] = {
        {.written = 5, .accepted = true, .last = 5, .resumed = true},
        {.written = 5, .accepted = true, .last = 4, .resumed = true},
        {.written = 5, .accepted = true, .last = 6, .resumed = false},
        {.written = 5, .accepted = false, .last = 5, .resumed = false},
        // The last received request must be newer than the oldest kept one.
        {.written = 5, .accepted = true, .last = 1, .resumed = false},
        // Of 60 requests the last 50 are kept: 11 to 60.
        {.written = 60, .accepted = true, .last = 11, .resumed = false},
        {.written = 60, .accepted = true, .last = 12, .resumed = true},
    };
    int refused = 0;
    for (const Case& c : cases) {
        net.StartSession(SessionKey);
        g_GameSrvConnetState = LinkUp;
        ask(c.written);
        frames(c.written / PerFrame + 1);
        server.requests();
        loseAndResume();
        net.Server_RespWeakNetLogin(c.accepted, c.last);
        EXPECT_EQ(g_GameSrvConnetState, c.resumed ? LinkUp : LinkNone) << c.last;
        refused += !c.resumed;
        EXPECT_EQ(closed, refused) << c.last;
    }
}

TEST_F(NetMessageTest, a_new_session_forgets_the_requests_of_the_old_one) {
    ask(PerFrame + 1);
    frames(1);
    server.requests();
    net.StartSession(SessionKey.substr(0, 8) + "xxxx");
    ask(1);
    frames(1);
    EXPECT_EQ(numbers(server.requests()), (std::vector{1}));
}

TEST_F(NetMessageTest, while_the_connection_is_lost_the_town_drops_purchases_and_keeps_other_requests) {
    ask(1);
    g_GameSrvConnetState = LinkLost;
    inMainCity = true;
    EXPECT_EQ(net.GetSeqId(), 1);
    EXPECT_EQ(net.GetSeqId(), 1);
    EXPECT_TRUE(net.SendNetMessage(MsgHead{sizeof(MsgHead), 2000}));
    EXPECT_FALSE(sendOnce(request<Request>(2000)));
    ask(1);
    constexpr bool force = true;
    EXPECT_EQ(net.GetSeqId(force), 3);
    g_GameSrvConnetState = LinkUp;
    frames(1);
    EXPECT_EQ(numbers(server.requests()), (std::vector{1, 2}));
}

TEST_F(NetMessageTest, a_change_that_has_waited_for_the_connection_is_not_sent_twice) {
    constexpr double longerThanAnswersTake = 6'000;  // ms
    const auto change = [] { return sendAnyway(request<Request>(2000)); };
    ask(2);
    frames(1);
    g_GameSrvConnetState = LinkLost;
    EXPECT_TRUE(change());
    engine::Time::step(longerThanAnswersTake);
    EXPECT_FALSE(change()) << "while the connection is lost";
    loseAndResume();
    constexpr bool accepted = true;
    net.Server_RespWeakNetLogin(accepted, 2);
    EXPECT_FALSE(change()) << "its request is only sent now";
    frames(1);
    EXPECT_EQ(numbers(server.requests()), (std::vector{3}));
    loseAndResume();
    net.Server_RespWeakNetLogin(accepted, 3);
    EXPECT_FALSE(change()) << "the server has received it, and its answer may only be late";
    engine::Time::step(longerThanAnswersTake);
    EXPECT_TRUE(change()) << "the answer is lost";
}

TEST_F(NetMessageTest, a_lost_connection_is_given_up_after_twenty_attempts) {
    net.gameServer.port = PortWithoutServer;
    g_GameSrvConnetState = LinkLost;
    constexpr int lengthOfFrame = 900;  // ms
    int checks = 0;
    for (; g_GameSrvConnetState == LinkLost; ++checks) {
        net.CheckWeakNet(lengthOfFrame);
        finishConnect();
    }
    EXPECT_EQ(checks, 20 + 1);
    EXPECT_EQ(closed, 1);
}

TEST_F(NetMessageTest, a_long_frame_counts_as_several_attempts) {
    net.gameServer.port = PortWithoutServer;
    g_GameSrvConnetState = LinkLost;
    net.CheckWeakNet(2500);
    EXPECT_EQ(g_ReConnectNum, 2);
}

TEST_F(NetMessageTest, a_resume_without_an_answer_is_given_up_after_ten_seconds) {
    g_GameSrvConnetState = LinkConnecting;
    net.CheckWeakNet(9999);  // the lengths of frames are added
    EXPECT_EQ(g_GameSrvConnetState, LinkConnecting);
    net.CheckWeakNet(1);
    EXPECT_EQ(g_GameSrvConnetState, LinkNone);
    EXPECT_EQ(closed, 1);
}

TEST_F(NetMessageTest, a_message_that_has_to_wait_delays_those_behind_it) {
    constexpr uint16_t town = 20'001, gate = 20'002;
    std::vector<int> heard;
    bool ready = false;
    for (uint16_t id : {town, gate}) on(id, [&](const Message& m) { heard.push_back(m.id()); });
    Messages::whenReady(town, [&](const Message&) { return ready; });
    const auto arrive = [&] {
        for (uint16_t id : {town, gate}) server.write(MsgHead{sizeof(MsgHead), id});
    };
    arrive();
    frames(5);
    EXPECT_TRUE(heard.empty());
    ready = true;
    frames(1);
    EXPECT_EQ(heard, (std::vector<int>{town, gate}));

    ready = false;  // after some frames the message is handled all the same
    arrive();
    frames(20);
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(NetMessageTest, a_failed_connect_is_reported_once) {
    int failures = 0;
    net.LoginConnect("127.0.0.1", PortWithoutServer, [&](bool ok) { failures += !ok; });
    for (int i = 0; i < 100 && !failures; ++i) finishConnect();
    finishConnect();
    EXPECT_EQ(failures, 1);
    net.LoginConnect("127.0.0.1", PortWithoutServer, [&](bool) { ++failures; });
    net.CloseConnect();
    finishConnect();
    EXPECT_EQ(failures, 1);
}

}  // namespace
