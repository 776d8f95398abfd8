#include "server/Socket.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>

// Whether the last call can be repeated: it would have had to wait, or was interrupted.
static bool mayTryAgain() { return errno == EAGAIN || errno == EINTR; }

Peer::~Peer() {
    close(m_socket);
    --open;
}

void Peer::receive(size_t most) {
    char piece[4096];
    while (in.size() < most) {
        const ssize_t got = recv(m_socket, piece, sizeof piece, MSG_DONTWAIT);
        if (got <= 0) {
            // If `got` is 0, the client has closed the connection.
            const bool isOpen = got < 0 && mayTryAgain();
            if (!isOpen) m_over = true;
            return;
        }
        in.append(piece, size_t(got));
    }
}

void Peer::send(std::string_view bytes) {
    constexpr size_t mostUnread = 4'000'000;  // bytes, enough for many towns
    if (m_out.size() + bytes.size() > mostUnread) m_over = true;
    if (!m_over) m_out += bytes;
}

void Peer::flush(size_t most) {
    if (m_out.empty() || m_over) return;
    ssize_t sent = ::send(m_socket, m_out.data(), std::min(m_out.size(), most), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (sent > 0) m_out.erase(0, size_t(sent));
    if (sent < 0 && !mayTryAgain()) m_over = true;
}

Listener::Listener(uint16_t port) : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    int yes = 1;
    setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(m_socket, any, size) || listen(m_socket, Queue) || getsockname(m_socket, any, &size)) {
        close(m_socket);
        throw std::runtime_error("port " + std::to_string(port) + " is taken");
    }
    m_port = ntohs(address.sin_port);
}

Listener::~Listener() { close(m_socket); }

std::unique_ptr<Peer> Listener::accept() {
    int socket = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket < 0) return nullptr;
    int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    return std::make_unique<Peer>(socket);
}
