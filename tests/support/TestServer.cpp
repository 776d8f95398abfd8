#include "tests/support/TestServer.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

TestServer::TestServer() {
    m_listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(m_listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    EXPECT_EQ(listen(m_listener, 4), 0);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
}

TestServer::~TestServer() {
    hangUp();
    close(m_listener);
}

void TestServer::accept() {
    hangUp();
    pollfd wait{m_listener, POLLIN, 0};
    ASSERT_EQ(poll(&wait, 1, 5000), 1) << "nobody connects";
    m_client = ::accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC);
    m_received.clear();
}

void TestServer::hangUp() {
    if (m_client != -1) close(m_client);
    m_client = -1;
}

void TestServer::write(const std::string& bytes) {
    EXPECT_EQ(send(m_client, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
}

std::vector<std::string> TestServer::requests() {
    char piece[4096];
    for (ssize_t got; (got = recv(m_client, piece, sizeof piece, MSG_DONTWAIT)) > 0;)
        m_received.append(piece, got);
    std::vector<std::string> messages;
    while (m_received.size() >= sizeof(MsgHead)) {
        size_t length = uint8_t(m_received[0]) | uint8_t(m_received[1]) << 8;
        if (length < sizeof(MsgHead) || m_received.size() < length) break;
        messages.push_back(m_received.substr(0, length));
        m_received.erase(0, length);
    }
    return messages;
}
