// A server on loopback for tests. It takes one connection at a time, and sends only what the test writes.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Net/Message.h"

class TestServer {
public:
    TestServer();
    ~TestServer();
    TestServer(const TestServer&) = delete;

    uint16_t port() const { return m_port; }
    // Accepts the next client, which replaces the previous one. The client must have begun to connect.
    void accept();
    void hangUp();

    // Send something to the client.
    void write(const std::string& bytes);
    template <MessageRecord Record>
    void write(const Record& record) {
        write(std::string(reinterpret_cast<const char*>(&record), sizeof record));
    }
    // Returns the messages that the client has sent since the last call, each with its head.
    std::vector<std::string> requests();

private:
    int m_listener = -1, m_client = -1;  // sockets; -1: none
    uint16_t m_port = 0;
    std::string m_received;  // bytes that `requests` hasn't returned yet
};
