#include "Classes/Net/NetClient.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Time.h"

// Shared with the thread that looks up the address, which may run on after the client is deleted.
struct CNetClient::Lookup {
    std::atomic<bool> done = false;
    std::optional<in_addr> address;
};

void CNetClient::SetHost(const std::string& host, uint16_t port) {
    if (host.empty() || port == 0) return;
    if (host != m_host) m_address.reset();
    m_host = host;
    m_port = port;
}

void CNetClient::Connect(int seconds) {
    DisConnect();
    m_status = New;
    m_ended = false;
    m_buffered = 0;
    m_deadline = engine::Time::now() + seconds * 1000.0;

    in_addr address;
    if (!m_address && inet_pton(AF_INET, m_host.c_str(), &address) == 1) m_address = address;
    if (m_address) return open(*m_address);

    m_step = Step::Resolving;
    m_lookup = std::make_shared<Lookup>();
    std::thread([lookup = m_lookup, host = m_host] {
        addrinfo wanted{};
        wanted.ai_family = AF_INET;
        wanted.ai_socktype = SOCK_STREAM;
        addrinfo* found = nullptr;
        if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) == 0 && found) {
            lookup->address = reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr;
            freeaddrinfo(found);
        }
        lookup->done = true;
    }).detach();
}

void CNetClient::open(const in_addr& address) {
    m_step = Step::Connecting;
    m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int sendSize = 32'768, receiveSize = 65'536;
    if (m_socket == -1 || setsockopt(m_socket, SOL_SOCKET, SO_SNDBUF, &sendSize, sizeof sendSize) != 0 ||
        setsockopt(m_socket, SOL_SOCKET, SO_RCVBUF, &receiveSize, sizeof receiveSize) != 0)
        return finish(Closed);
    // Sends small requests at once, without waiting until the one before is acknowledged.
    int atOnce = 1;
    setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);

    sockaddr_in to{};
    to.sin_family = AF_INET;
    to.sin_addr = address;
    to.sin_port = htons(m_port);
    if (connect(m_socket, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0)
        finish(Connected);
    else if (errno != EINPROGRESS)
        finish(Closed);
}

void CNetClient::Process() {
    if (m_step == Step::Resolving && m_lookup->done) {
        m_address = m_lookup->address;
        m_lookup.reset();
        if (m_address)
            open(*m_address);
        else
            finish(Closed);
    }
    if (m_step == Step::Connecting) {
        pollfd wait{m_socket, POLLOUT, 0};
        if (poll(&wait, 1, 0) > 0) {
            int error = 0;
            socklen_t size = sizeof error;
            const bool isKnown = getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0;
            finish(isKnown && error == 0 ? Connected : Closed);
        }
    }
    if (IsConnecting() && engine::Time::now() >= m_deadline) finish(Closed);
}

void CNetClient::finish(Status status) {
    m_step = Step::Idle;
    m_lookup.reset();
    m_status = status;
    if (status == Closed) closeSocket();
}

void CNetClient::closeSocket() {
    if (m_socket != -1) close(m_socket);
    m_socket = -1;
}

void CNetClient::DisConnect() {
    if (m_socket != -1 || IsConnecting()) finish(Closed);
}

void CNetClient::read() {
    if (m_ended || m_buffered == m_buffer.size()) return;
    ssize_t got = recv(m_socket, m_buffer.data() + m_buffered, m_buffer.size() - m_buffered, 0);
    if (got > 0)
        m_buffered += size_t(got);
    else if (got == 0 || (errno != EAGAIN && errno != EINPROGRESS && errno != EINTR))
        m_ended = true;
}

std::optional<Message> CNetClient::cutFrame() {
    while (m_buffered >= sizeof(MsgHead)) {
        MsgHead head;
        std::memcpy(&head, m_buffer.data(), sizeof head);
        if (head.length < sizeof head || head.length > MaxMessage) {
            engine::log("network: discarded %zu bytes, since message %d has the impossible length %d",
                        m_buffered, head.id, head.length);
            m_buffered = 0;  // where the next message begins is unknown
            break;
        }
        if (m_buffered < head.length) break;
        Message message({m_buffer.data(), head.length});
        drop(head.length);
        if (head.id != 0) return message;  // messages without a number are skipped
    }
    return std::nullopt;
}

void CNetClient::drop(size_t bytes) {
    m_buffered -= bytes;
    std::memmove(m_buffer.data(), m_buffer.data() + bytes, m_buffered);
}

std::optional<Message> CNetClient::PickMsg() {
    Process();
    if (m_status != Connected) return std::nullopt;
    read();
    if (auto message = cutFrame()) return message;
    if (!m_ended) return std::nullopt;
    finish(Closed);
    return Message(MsgHead{sizeof(MsgHead), ConnectionClosed});
}

bool CNetClient::SendMsg(const void* data, size_t length) {
    if (m_status != Connected || m_ended) return false;
    // MSG_NOSIGNAL: otherwise a signal would end the process if the server has closed the connection.
    if (send(m_socket, data, length, MSG_NOSIGNAL) != ssize_t(length)) m_ended = true;
    return !m_ended;
}
