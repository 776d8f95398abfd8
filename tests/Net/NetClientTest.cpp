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

// The bytes of a message with any id; by default it is only a head.
std::string bytesOf(uint16_t id, size_t length = sizeof(MsgHead)) {
    std::string bytes(std::max(length, sizeof(MsgHead)), 'x');
    MsgHead head{uint16_t(length), id};
    std::memcpy(bytes.data(), &head, sizeof head);
    return bytes;
}

TEST_F(NetClientTest, each_poll_returns_one_complete_message) {
    ASSERT_TRUE(connect());
    const std::string third = bytesOf(9, MaxMessage);
    server.write(bytesOf(7) + bytesOf(8, 12) + third.substr(0, MaxMessage - 1));
    EXPECT_EQ(poll(3), (std::vector{7, 8, 0}));
    server.write(third.substr(MaxMessage - 1));  // the last byte of the third message
    EXPECT_EQ(poll(2), (std::vector{9, 0}));
}

TEST_F(NetClientTest, a_message_with_a_bad_length_clears_the_buffer) {
    ASSERT_TRUE(connect());
    for (size_t length : {sizeof(MsgHead) - 1, MaxMessage + 1, size_t(0)}) {
        server.write(bytesOf(5, length) + bytesOf(7));
        EXPECT_EQ(poll(2), (std::vector{0, 0})) << length;
        server.write(bytesOf(8));
        EXPECT_EQ(poll(1), (std::vector{8}));
    }
}

TEST_F(NetClientTest, messages_without_an_id_are_skipped) {
    ASSERT_TRUE(connect());
    // More bytes than fit into the client's buffer.
    for (int i = 0; i < 20; ++i) server.write(bytesOf(0, 1000));
    server.write(bytesOf(7));
    const std::vector<int> ids = poll(40);
    EXPECT_EQ(std::count(ids.begin(), ids.end(), 7), 1);
    EXPECT_EQ(client.GetStatus(), CNetClient::Connected);
}

TEST_F(NetClientTest, a_full_buffer_does_not_close_the_connection) {
    ASSERT_TRUE(connect());
    constexpr int count = 5000;  // more messages than fit into the client's buffer
    std::string many;
    for (int i = 0; i < count; ++i) many += bytesOf(7);
    server.write(many);
    EXPECT_EQ(poll(count), std::vector(count, 7));
}

TEST_F(NetClientTest, messages_before_the_end_of_a_connection_are_still_delivered) {
    ASSERT_TRUE(connect());
    constexpr uint16_t refused = numberOf<MSG_RESP_CLIENTLOGIN>, banned = numberOf<MSG_RESP_BANROLE>;
    const std::string partOfAMessage = bytesOf(9, 12).substr(0, 5);
    server.write(bytesOf(refused, 8) + bytesOf(banned, 8) + partOfAMessage);
    server.hangUp();
    EXPECT_EQ(poll(5), (std::vector<int>{refused, banned, CNetClient::ConnectionClosed, 0, 0}));
    EXPECT_EQ(client.GetStatus(), CNetClient::Closed);
}

TEST_F(NetClientTest, writing_to_a_closed_peer_ends_the_connection_and_nothing_else) {
    ASSERT_TRUE(connect());
    server.hangUp();
    const std::string message = bytesOf(1, MaxMessage);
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
    constexpr int files = 1030, neededLimit = 1100;
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    if (limit.rlim_max < neededLimit) GTEST_SKIP();
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
    std::vector<int> opened;
    while (opened.empty() || opened.back() < files) opened.push_back(open("/dev/null", O_RDONLY));
    EXPECT_TRUE(connect());
    for (int file : opened) close(file);
}

}  // namespace
