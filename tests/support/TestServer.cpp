#include "tests/support/TestServer.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>

TestServer::TestServer() {
    m_listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(m_listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    constexpr int mostWaiting = 4;
    EXPECT_EQ(listen(m_listener, mostWaiting), 0);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
}

TestServer::~TestServer() {
    hangUp();
    close(m_listener);
}

void TestServer::accept() {
    hangUp();
    constexpr int patience = 5'000;  // ms
    pollfd next{.fd = m_listener, .events = POLLIN, .revents = 0};
    ASSERT_EQ(poll(&next, 1, patience), 1) << "nobody connects";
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
        MsgHead head;
        std::memcpy(&head, m_received.data(), sizeof head);
        if (head.length < sizeof head || head.length > m_received.size()) break;
        messages.push_back(m_received.substr(0, head.length));
        m_received.erase(0, head.length);
    }
    return messages;
}
