// TCP on loopback for a server that one loop drives: nothing here waits.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Peer {
public:
    explicit Peer(int socket) : m_socket(socket) { ++open; }
    ~Peer();
    Peer(const Peer&) = delete;

    // False once the other side has gone.
    bool receive();
    void send(std::string_view bytes);
    // What the socket takes, at most `most` bytes a call.
    void flush(size_t most);
    // After everything has been sent.
    void hangUp() { m_hangsUp = true; }
    bool isOver() const { return m_over || (m_hangsUp && m_out.empty()); }

    std::string in;
    // Who hasn't said by then who he is, or what he wants, makes room for others.
    bool isLate() const { return std::chrono::steady_clock::now() > m_came + std::chrono::seconds(30); }
    static inline int open = 0;

private:
    // Of what comes in one turn, so that the others have theirs; and of what waits in either direction.
    static constexpr size_t AtOnce = 65'536, Most = 4'000'000;
    int m_socket;
    std::chrono::steady_clock::time_point m_came = std::chrono::steady_clock::now();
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
