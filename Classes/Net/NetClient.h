// A TCP connection to a login or game server, which reads and writes whole messages. No function blocks:
// connecting continues in `Process`, and host names are looked up on another thread.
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

    // Does nothing if the name is empty or the port 0. The address found for a name is stored for the next
    // connect.
    void SetHost(const std::string& host, uint16_t port);

    // Closes an open connection, and starts to connect. Call `Process` until IsConnecting returns false,
    // after `seconds` at most. Then GetStatus shows whether it worked.
    void Connect(int seconds);
    bool IsConnecting() const { return m_step != Step::Idle; }
    void DisConnect();
    Status GetStatus() const { return m_status; }

    // Continues to connect. `PickMsg` calls it, too.
    void Process();

    // The id of a message that no server sends: `PickMsg` returns it when the connection has ended.
    static constexpr uint16_t ConnectionClosed = 11;
    // Reads once and returns the oldest complete message. When the connection has ended, it returns the
    // messages that had still arrived, then `ConnectionClosed`, and the status is `Closed`.
    std::optional<Message> PickMsg();

    // Sends the whole message, or ends the connection and returns false.
    bool SendMsg(const void* data, size_t length);

private:
    enum class Step { Idle, Resolving, Connecting };
    struct Lookup;

    void open(const in_addr& address);
    void finish(Status status);  // `Connected` or `Closed`
    void closeSocket();
    void read();                        // from the socket into `m_buffer`
    std::optional<Message> cutFrame();  // takes the oldest complete message from `m_buffer`
    void drop(size_t bytes);            // removes the oldest bytes from `m_buffer`

    std::string m_host;
    uint16_t m_port = 0;
    std::optional<in_addr> m_address;  // of `m_host`, once it is known
    std::shared_ptr<Lookup> m_lookup;  // set while `m_host` is looked up

    int m_socket = -1;
    Step m_step = Step::Idle;
    Status m_status = New;
    double m_deadline = 0;  // for connecting; in milliseconds of `Time::now`
    bool m_ended = false;   // nothing more can be read or written
    std::array<uint8_t, 8192> m_buffer;
    size_t m_buffered = 0;  // how many bytes of `m_buffer` are filled
};
