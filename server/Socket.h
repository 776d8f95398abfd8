// TCP on loopback for a server that one loop drives: nothing here waits.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class Peer {
public:
    explicit Peer(int socket) : m_socket(socket) { ++open; }
    ~Peer();
    Peer(const Peer&) = delete;

    // What has come, until so much waits in `in`: the rest waits at the other side.
    void receive(size_t most);
    void send(std::string_view bytes);
    // What the socket takes, at most `most` bytes a call.
    void flush(size_t most);
    // After everything has been sent.
    void hangUp() { m_hangsUp = true; }
    bool isOver() const { return m_over || (m_hangsUp && m_out.empty()); }

    std::string in;
    // Of the 1,024 files that a process may usually have; the others are tables, read when somebody first asks.
    static inline int mostOpen = 900;
    static inline int open = 0;
    const uint64_t number = ++s_came;  // the lowest one came first

private:
    static inline uint64_t s_came = 0;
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

    static constexpr int Queue = 16;  // who waits to be let in
    uint16_t port() const { return m_port; }
    std::unique_ptr<Peer> accept();

private:
    int m_socket;
    uint16_t m_port = 0;
};
