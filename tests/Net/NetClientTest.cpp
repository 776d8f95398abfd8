// The connection to a server, and how its bytes are divided into messages. TestServer.h is the other side.
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetClient.h"
#include "tests/support/TestServer.h"

namespace {

constexpr int ConnectSeconds = 3;
constexpr uint16_t PortWithoutServer = 1;

struct NetClientTest : testing::Test {
    TestServer server;
    CNetClient client;

    bool connect(const std::string& host = "127.0.0.1") {
        client.SetHost(host, server.port());
        client.Connect(ConnectSeconds);
        while (client.IsConnecting()) client.Process();
        if (client.GetStatus() != CNetClient::Connected) return false;
        server.accept();
        return true;
    }

    // The ids of the next messages; 0 for a poll that returned none.
    std::vector<int> poll(int count) {
        std::vector<int> ids;
        for (int i = 0; i < count; ++i) {
            auto message = client.PickMsg();
            ids.push_back(message ? message->id() : 0);
        }
        return ids;
    }
};

// The bytes of a message; by default it is only a head.
std::string frame(uint16_t id, size_t length = sizeof(MsgHead)) {
    std::string bytes(std::max(length, sizeof(MsgHead)), 'x');
    MsgHead head{uint16_t(length), id};
    std::memcpy(bytes.data(), &head, sizeof head);
    return bytes;
}

TEST_F(NetClientTest, each_poll_returns_one_complete_message) {
    ASSERT_TRUE(connect());
    std::string third = frame(9, MaxMessage);
    server.write(frame(7) + frame(8, 12) + third.substr(0, MaxMessage - 1));
    EXPECT_EQ(poll(3), (std::vector{7, 8, 0}));
    server.write(third.substr(MaxMessage - 1));
    EXPECT_EQ(poll(2), (std::vector{9, 0}));
}

TEST_F(NetClientTest, a_message_with_a_bad_length_clears_the_buffer) {
    ASSERT_TRUE(connect());
    for (size_t length : {sizeof(MsgHead) - 1, MaxMessage + 1, size_t(0)}) {
        server.write(frame(5, length) + frame(7));
        EXPECT_EQ(poll(2), (std::vector{0, 0})) << length;
        server.write(frame(8));
        EXPECT_EQ(poll(1), (std::vector{8}));
    }
}

TEST_F(NetClientTest, messages_without_an_id_are_skipped) {
    ASSERT_TRUE(connect());
    for (int i = 0; i < 20; ++i) server.write(frame(0, 1000));
    server.write(frame(7));
    std::vector<int> ids = poll(40);
    EXPECT_EQ(std::count(ids.begin(), ids.end(), 7), 1);
    EXPECT_EQ(client.GetStatus(), CNetClient::Connected);
}

TEST_F(NetClientTest, a_full_buffer_does_not_close_the_connection) {
    ASSERT_TRUE(connect());
    std::string many;
    for (int i = 0; i < 5000; ++i) many += frame(7);
    server.write(many);
    std::vector<int> ids = poll(5000);
    EXPECT_EQ(std::count(ids.begin(), ids.end(), 7), 5000);
}

TEST_F(NetClientTest, messages_before_the_end_of_a_connection_are_still_delivered) {
    ASSERT_TRUE(connect());
    constexpr uint16_t refused = numberOf<MSG_RESP_CLIENTLOGIN>, banned = numberOf<MSG_RESP_BANROLE>;
    const std::string partOfAMessage = frame(9, 12).substr(0, 5);
    server.write(frame(refused, 8) + frame(banned, 8) + partOfAMessage);
    server.hangUp();
    EXPECT_EQ(poll(5), (std::vector<int>{refused, banned, CNetClient::ConnectionClosed, 0, 0}));
    EXPECT_EQ(client.GetStatus(), CNetClient::Closed);
}

TEST_F(NetClientTest, writing_to_a_closed_peer_ends_the_connection_and_nothing_else) {
    ASSERT_TRUE(connect());
    server.hangUp();
    std::string message = frame(1, MaxMessage);
    for (int i = 0; i < 10 && client.SendMsg(message.data(), message.size()); ++i) usleep(1000);
    EXPECT_FALSE(client.SendMsg(message.data(), message.size()));
    EXPECT_EQ(poll(2), (std::vector<int>{CNetClient::ConnectionClosed, 0}));
}

TEST_F(NetClientTest, host_names_are_resolved_and_refused_connections_reported) {
    EXPECT_TRUE(connect("localhost"));
    client.SetHost("no-such-host.invalid", PortWithoutServer);
    client.Connect(ConnectSeconds);
    EXPECT_TRUE(client.IsConnecting());  // `Connect` doesn't block
    client.DisConnect();
    EXPECT_FALSE(client.IsConnecting());
    client.SetHost("127.0.0.1", PortWithoutServer);
    client.Connect(ConnectSeconds);
    while (client.IsConnecting()) client.Process();
    EXPECT_EQ(client.GetStatus(), CNetClient::Closed);
}

TEST_F(NetClientTest, works_above_1024_open_files) {
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    if (limit.rlim_max < 1100) GTEST_SKIP();
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
    std::vector<int> files;
    while (files.empty() || files.back() < 1030) files.push_back(open("/dev/null", O_RDONLY));
    EXPECT_TRUE(connect());
    for (int file : files) close(file);
}

}  // namespace
