// TCP on loopback for a server that one loop drives: nothing here waits.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Peer {
public:
    explicit Peer(int socket) : m_socket(socket) {}
    ~Peer();
    Peer(const Peer&) = delete;

    // False once the other side has gone.
    bool receive();
    void send(std::string_view bytes) { m_out += bytes; }
    // What the socket takes, at most `most` bytes a call.
    void flush(size_t most);
    // After everything has been sent.
    void hangUp() { m_hangsUp = true; }
    bool isOver() const { return m_over || (m_hangsUp && m_out.empty()); }

    std::string in;

private:
    int m_socket;
    std::string m_out;
    bool m_hangsUp = false, m_over = false;
};

class Listener {
public:
    // Port 0: any free one.
    explicit Listener(uint16_t port);
    ~Listener();
    Listener(const Listener&) = delete;

    uint16_t port() const { return m_port; }
    std::unique_ptr<Peer> accept();

private:
    int m_socket;
    uint16_t m_port = 0;
};
