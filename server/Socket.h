// TCP on loopback for a server that runs in one loop: no call blocks.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A connection to a client.
class Peer {
public:
    explicit Peer(int socket) : m_socket(socket) { ++open; }
    ~Peer();
    Peer(const Peer&) = delete;

    // Appends received bytes to `in`, until it has `most` bytes or a few more. The next call reads the rest.
    void receive(size_t most);
    // Adds bytes for the next calls of `flush`. If the client leaves too much unread, the connection is over.
    void send(std::string_view bytes);
    // Sends as much as the socket accepts, at most `most` bytes.
    void flush(size_t most);
    // Closes the connection after everything has been sent.
    void hangUp() { m_hangsUp = true; }
    // Whether the connection is closed. Its owner then deletes the peer.
    bool isOver() const { return m_over || (m_hangsUp && m_out.empty()); }

    std::string in;  // received bytes that aren't handled yet
    // The most connections: of the 1,024 files that a process may usually open, the rest is for other files.
    static inline int mostOpen = 900;
    static inline int open = 0;              // how many connections there are now
    const uint64_t number = ++s_lastNumber;  // the oldest connection has the lowest number

private:
    static inline uint64_t s_lastNumber = 0;
    int m_socket;
    std::string m_out;
    bool m_hangsUp = false, m_over = false;
};

// A port at which clients connect.
class Listener {
public:
    // Port 0: any free one.
    explicit Listener(uint16_t port);
    ~Listener();
    Listener(const Listener&) = delete;

    static constexpr int Queue = 16;  // connections that wait to be accepted
    uint16_t port() const { return m_port; }
    std::unique_ptr<Peer> accept();  // null if no client waits

private:
    int m_socket;
    uint16_t m_port = 0;
};
