// Fetches documents over HTTP without holding up the game.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct HttpRequest {
    std::string url;
    double connectSeconds = 30, readSeconds = 60;
};

struct HttpResponse {
    int status = 0;  // 0: no answer at all
    std::string body;

    bool ok() const { return status >= 200 && status < 300; }
};

// GET. `done` runs on the main thread, in a later frame.
void fetch(HttpRequest request, std::function<void(const HttpResponse&)> done);

}  // namespace engine
