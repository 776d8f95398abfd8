// One TCP connection to a login or game server, cut into messages. Nothing here ever waits: connecting goes
// on in Process, and names are looked up on a thread of their own.
#pragma once

#include <netinet/in.h>

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "Classes/Net/Message.h"

class CNetClient {
public:
    enum Status { New = 0, Connected = 1, Closed = 2 };

    CNetClient() = default;
    CNetClient(const CNetClient&) = delete;
    CNetClient& operator=(const CNetClient&) = delete;
    ~CNetClient() { DisConnect(); }

    // Ignored without a name or port. The address found for a name is kept for the next connect.
    void SetHost(const std::string& host, uint16_t port);

    // Starts connecting, after closing what was open. IsConnecting ends within the seconds given; the status
    // tells how.
    void Connect(int seconds);
    bool IsConnecting() const { return m_step != Step::Idle; }
    void DisConnect();
    Status GetStatus() const { return m_status; }

    // Takes a started connect further. PickMsg does it too.
    void Process();

    // Reads once and takes the oldest complete message. A connection that ended gives what had still arrived,
    // then one message with the id 11, and is Closed.
    std::optional<Message> PickMsg();

    // All or nothing: a message that can't go out whole ends the connection.
    bool SendMsg(const void* data, size_t length);

private:
    enum class Step { Idle, Resolving, Connecting };
    struct Lookup;

    void open(const in_addr& address);
    void finish(bool connected);
    void closeSocket();
    void read();
    std::optional<Message> cutFrame();
    void drop(size_t bytes);

    std::string m_host;
    uint16_t m_port = 0;
    std::optional<in_addr> m_address;
    std::shared_ptr<Lookup> m_lookup;

    int m_socket = -1;
    Step m_step = Step::Idle;
    Status m_status = New;
    double m_deadline = 0;
    bool m_ended = false;  // nothing more can be read or written
    std::array<uint8_t, 8192> m_buffer;
    size_t m_buffered = 0;
};
