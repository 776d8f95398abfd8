// HTTP requests that are sent one after the other, in their order: for large things such as backups.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

struct CurlRequest {
    enum Type { Get, Post, Put, Delete, None };

    Type type = None;  // None answers without asking anybody
    std::string url;
    std::string body;                 // of a PUT
    std::string filePath, fieldName;  // a POST sends this file, and which edition of the game it comes from
    std::string tag;                  // the caller's own
    std::vector<std::string> headers;
    int totalSeconds = 60;
};

struct CurlResponse {
    CurlRequest request;
    bool succeeded = false;
    int code = -1;
    std::string body, headers, error;
};

class CurlClient {
public:
    static CurlClient* getInstance();

    // `done` comes in a later frame, whatever happens.
    void send(CurlRequest request, std::function<void(const CurlResponse&)> done);

private:
    struct Waiting {
        CurlRequest request;
        std::function<void(const CurlResponse&)> done;
    };
    void next();
    void deliver(const CurlResponse& response);

    std::deque<Waiting> m_waiting;  // the first one is under way
};
