// Fetches and sends documents over HTTP without holding up the game.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
    std::string url;
    double connectSeconds = 30;
    double readSeconds = 60;  // without a single byte
    double totalSeconds = 0;  // for the whole transfer; 0: no limit

    std::string method = "GET";
    std::vector<std::string> headers;  // "Name: value"
    std::string body;
    // A POST with any of these is a form.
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

// Several run at once. `done` comes exactly once, on the main thread and in a later frame, whatever happens;
// what it holds lives until then.
void fetch(HttpRequest request, std::function<void(const HttpResponse&)> done);

// Where a transfer goes that uses libcurl itself, where it may be sent on to, and whom it trusts: the
// certificates that ship with the game, since libcurl can't read those of every device. The first call reads
// them, and has to come from the main thread.
void setAddress(void* curl, const std::string& url);

// Whether somebody still waits for an answer.
bool isFetching();

// Drops what is under way, undelivered. The next fetch starts anew.
void endFetches();

}  // namespace engine
