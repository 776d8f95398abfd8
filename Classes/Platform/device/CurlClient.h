// Sends HTTP requests one after the other, in their order: for large things such as backups.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

struct CurlRequest {
    enum Type { Get, Post, Put, Delete, None };

    Type type = None;  // None sends nothing, but still gets an answer
    std::string url;
    std::string body;                 // of a PUT
    std::string filePath, fieldName;  // a POST sends this file, and the edition's id
    std::string tag;                  // for the caller's own use
    std::vector<std::string> headers;
    int totalSeconds = 60;  // after this time, the transfer fails
};

struct CurlResponse {
    CurlRequest request;
    bool succeeded = false;
    int code = -1;  // HTTP status; -1: no answer, and `error` has the reason for the log
    std::string body, headers, error;
};

class CurlClient {
public:
    static CurlClient* getInstance();

    // `done` is called in a later frame, even after errors, unless the game ends before.
    void send(CurlRequest request, std::function<void(const CurlResponse&)> done);

private:
    struct Waiting {
        CurlRequest request;
        std::function<void(const CurlResponse&)> done;
    };
    void next();                                 // sends the first of `m_waiting`
    void deliver(const CurlResponse& response);  // the answer to the first one; then sends the next

    std::deque<Waiting> m_waiting;  // the first one is being sent
};
