#include "Classes/Platform/device/CurlClient.h"

#include <iterator>
#include <memory>

#include "Classes/Platform/base/Globals.h"
#include "engine/base/MainThread.h"
#include "engine/net/Http.h"

CurlClient* CurlClient::getInstance() {
    // Never destroyed, since transfers that are cancelled at the program's end still use it.
    static auto* client = new CurlClient;
    return client;
}

void CurlClient::send(CurlRequest request, std::function<void(const CurlResponse&)> done) {
    m_waiting.push_back({std::move(request), std::move(done)});
    if (m_waiting.size() == 1) next();
}

void CurlClient::next() {
    const CurlRequest& request = m_waiting.front().request;
    if (request.type == CurlRequest::None)
        return engine::runOnMainThread(
            [this] { deliver({.request = m_waiting.front().request, .succeeded = true}); });

    constexpr const char* methods[] = {"GET", "POST", "PUT", "DELETE"};
    static_assert(std::size(methods) == CurlRequest::None);
    engine::HttpRequest http;
    http.method = methods[request.type];
    http.url = request.url;
    http.headers = request.headers;
    http.totalSeconds = request.totalSeconds;
    if (request.type == CurlRequest::Put) http.body = request.body;
    if (request.type == CurlRequest::Post) {
        http.fields = {{"g_id", std::to_string(g_GameID)}};
        http.fileField = request.fieldName;
        http.filePath = request.filePath;
    }
    // When the game ends, its transfers are cancelled without an answer. The queue is then emptied, so that
    // the next request is sent.
    struct Turn {
        CurlClient& client;
        bool answered = false;
        ~Turn() {
            if (!answered) client.m_waiting.clear();
        }
    };
    auto turn = std::make_shared<Turn>(*this);
    engine::fetch(std::move(http), [this, turn](const engine::HttpResponse& response) {
        turn->answered = true;
        deliver({.request = m_waiting.front().request,
                 .succeeded = response.ok(),
                 .code = response.status,
                 .body = response.body,
                 .headers = response.headers,
                 .error = response.error});
    });
}

void CurlClient::deliver(const CurlResponse& response) {
    auto done = std::move(m_waiting.front().done);
    m_waiting.pop_front();
    if (!m_waiting.empty()) next();
    if (done) done(response);
}
