// Fetches and sends documents over HTTP while the game runs on.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
    std::string url;
    double connectSeconds = 30;
    double readSeconds = 60;  // the longest time without any data
    double totalSeconds = 0;  // for the whole transfer; 0: no limit

    // "GET", "DELETE", "POST" or "PUT". Only "GET" and "DELETE" follow redirections.
    std::string method = "GET";
    std::vector<std::string> headers;  // "Name: value"
    std::string body;
    // A "POST" with `fields` or `filePath` sends a form in place of `body`. `fields` are names and values; the
    // file is sent under the name `fileField`.
    std::vector<std::pair<std::string, std::string>> fields;
    std::string fileField, filePath;
};

struct HttpResponse {
    int status = -1;  // -1: no answer at all
    std::string body;
    std::string headers;
    std::string error;  // in words, for the log

    bool ok() const { return status == 200 && error.empty(); }
};

// Sends a request; several run at once. `done` is called exactly once, on the main thread and in a later
// frame, even after errors, unless `endFetches` cancels it. What `done` holds lives until then.
void fetch(HttpRequest request, std::function<void(const HttpResponse&)> done);

// For transfers that use libcurl directly, with the handle `curl`: sets the address, the protocols to which
// it may be redirected, and the trusted certificates. These ship with the game, since libcurl can't read
// those of every device.
void setAddress(void* curl, const std::string& url);

// Whether an answer is still awaited.
bool isFetching();

// Cancels all requests; their `done` isn't called. The next `fetch` works as usual.
void endFetches();

}  // namespace engine
