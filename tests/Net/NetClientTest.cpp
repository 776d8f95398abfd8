// The connection to a server, and how its bytes are divided into messages. TestServer.h is the other side.
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include "Classes/Net/NetClient.h"
#include "tests/support/TestServer.h"

namespace {

struct NetClientTest : testing::Test {
    TestServer server;
    CNetClient client;

    bool connect(const std::string& host = "127.0.0.1") {
        client.SetHost(host, server.port());
        client.Connect(3);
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

std::string frame(uint16_t length, uint16_t id) {
    std::string bytes(std::max<size_t>(length, 4), 'x');
    MsgHead head{length, id};
    std::memcpy(bytes.data(), &head, sizeof head);
    return bytes;
}

TEST_F(NetClientTest, each_poll_returns_one_complete_message) {
    ASSERT_TRUE(connect());
    std::string third = frame(1024, 9);
    server.write(frame(4, 7) + frame(12, 8) + third.substr(0, 1023));
    EXPECT_EQ(poll(3), (std::vector{7, 8, 0}));
    server.write(third.substr(1023));
    EXPECT_EQ(poll(2), (std::vector{9, 0}));
}

TEST_F(NetClientTest, a_message_with_a_bad_length_clears_the_buffer) {
    ASSERT_TRUE(connect());
    for (uint16_t length : {3, 1025, 0}) {
        server.write(frame(length, 5) + frame(4, 7));
        EXPECT_EQ(poll(2), (std::vector{0, 0})) << length;
        server.write(frame(4, 8));
        EXPECT_EQ(poll(1), (std::vector{8}));
    }
}

TEST_F(NetClientTest, messages_without_an_id_are_skipped) {
    ASSERT_TRUE(connect());
    for (int i = 0; i < 20; ++i) server.write(frame(1000, 0));
    server.write(frame(4, 7));
    std::vector<int> ids = poll(40);
    EXPECT_EQ(std::count(ids.begin(), ids.end(), 7), 1);
    EXPECT_EQ(client.GetStatus(), CNetClient::Connected);
}

TEST_F(NetClientTest, a_full_buffer_does_not_close_the_connection) {
    ASSERT_TRUE(connect());
    std::string many;
    for (int i = 0; i < 5000; ++i) many += frame(4, 7);
    server.write(many);
    std::vector<int> ids = poll(5000);
    EXPECT_EQ(std::count(ids.begin(), ids.end(), 7), 5000);
}

TEST_F(NetClientTest, messages_before_the_end_of_a_connection_are_still_delivered) {
    ASSERT_TRUE(connect());
    server.write(frame(8, 533) + frame(8, 5012) + frame(12, 9).substr(0, 5));
    server.hangUp();
    EXPECT_EQ(poll(5), (std::vector<int>{533, 5012, CNetClient::ConnectionClosed, 0, 0}));
    EXPECT_EQ(client.GetStatus(), CNetClient::Closed);
}

TEST_F(NetClientTest, writing_to_a_closed_peer_ends_the_connection_and_nothing_else) {
    ASSERT_TRUE(connect());
    server.hangUp();
    std::string message = frame(1024, 1);
    for (int i = 0; i < 10 && client.SendMsg(message.data(), message.size()); ++i) usleep(1000);
    EXPECT_FALSE(client.SendMsg(message.data(), message.size()));
    EXPECT_EQ(poll(2), (std::vector<int>{CNetClient::ConnectionClosed, 0}));
}

TEST_F(NetClientTest, host_names_are_resolved_and_refused_connections_reported) {
    EXPECT_TRUE(connect("localhost"));
    client.SetHost("no-such-host.invalid", 5);
    client.Connect(3);
    EXPECT_TRUE(client.IsConnecting());  // `Connect` doesn't block
    client.DisConnect();
    EXPECT_FALSE(client.IsConnecting());
    client.SetHost("127.0.0.1", 1);
    client.Connect(3);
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
