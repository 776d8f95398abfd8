// A `Worker` thread runs all transfers with libcurl. Their responses return to the main thread, where
// `arrived` calls `done`.
#include "engine/net/Http.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/base/MainThread.h"
#include "engine/files/Files.h"

namespace engine {

namespace {

// One request and its answer. Between `fetch` and the end of the transfer only the worker uses it.
struct Transfer {
    Transfer(int number, HttpRequest what) : id(number), request(std::move(what)), easy(curl_easy_init()) {}
    ~Transfer() {
        curl_easy_cleanup(easy);
        curl_mime_free(form);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer&) = delete;

    int id;
    HttpRequest request;
    HttpResponse response;
    CURL* easy;
    curl_mime* form = nullptr;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
};

// The largest answer in bytes, so that no server can fill the memory.
constexpr size_t LargestAnswer = 32 << 20;

// libcurl calls these two functions for each part of an answer. Their second parameter is always 1.
size_t receiveBody(char* bytes, size_t, size_t count, void* transfer) {
    std::string& body = static_cast<Transfer*>(transfer)->response.body;
    if (count > LargestAnswer - body.size()) return 0;  // ends the transfer with an error
    body.append(bytes, count);
    return count;
}

size_t receiveHeader(char* bytes, size_t, size_t count, void* transfer) {
    std::string& headers = static_cast<Transfer*>(transfer)->response.headers;
    // A redirection has headers of its own; only those of the last answer are kept.
    if (std::string_view(bytes, count).starts_with("HTTP/")) headers.clear();
    headers.append(bytes, count);
    return count;
}

// Makes the form that a POST with fields or a file sends.
curl_mime* makeForm(CURL* easy, const HttpRequest& r) {
    curl_mime* form = curl_mime_init(easy);
    for (const auto& [name, value] : r.fields) {
        curl_mimepart* part = curl_mime_addpart(form);
        curl_mime_name(part, name.c_str());
        curl_mime_data(part, value.data(), value.size());
    }
    if (!r.filePath.empty()) {
        curl_mimepart* part = curl_mime_addpart(form);
        curl_mime_name(part, r.fileField.c_str());
        curl_mime_filedata(part, r.filePath.c_str());
    }
    return form;
}

void prepare(Transfer& t) {
    const HttpRequest& r = t.request;
    auto set = [&t](CURLoption option, auto value) { curl_easy_setopt(t.easy, option, value); };
    setAddress(t.easy, r.url);
    set(CURLOPT_PRIVATE, &t);
    set(CURLOPT_ERRORBUFFER, t.error);
    set(CURLOPT_WRITEFUNCTION, receiveBody);
    set(CURLOPT_WRITEDATA, &t);
    set(CURLOPT_HEADERFUNCTION, receiveHeader);
    set(CURLOPT_HEADERDATA, &t);
    set(CURLOPT_CONNECTTIMEOUT_MS, long(r.connectSeconds * 1000));
    set(CURLOPT_TIMEOUT_MS, long(r.totalSeconds * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second
    set(CURLOPT_LOW_SPEED_TIME, std::max(1L, long(r.readSeconds)));

    for (const std::string& line : r.headers) t.headers = curl_slist_append(t.headers, line.c_str());
    set(CURLOPT_HTTPHEADER, t.headers);

    if (r.method == "GET" || r.method == "DELETE") {
        set(CURLOPT_CUSTOMREQUEST, r.method.c_str());
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
    } else if (r.fields.empty() && r.filePath.empty()) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(r.body.size()));
        set(CURLOPT_POSTFIELDS, r.body.c_str());
        set(CURLOPT_CUSTOMREQUEST, r.method.c_str());
    } else {  // libcurl always sends forms by POST
        t.form = makeForm(t.easy, r);
        set(CURLOPT_MIMEPOST, t.form);
    }
}

// Runs all transfers at once in a single thread.
class Worker {
public:
    Worker() : m_multi(curl_multi_init()), m_thread([this] { run(); }) {}
    ~Worker() {
        m_quit = true;
        curl_multi_wakeup(m_multi);
        m_thread.join();
        for (auto& [easy, transfer] : m_running) curl_multi_remove_handle(m_multi, easy);
        m_running.clear();
        curl_multi_cleanup(m_multi);
    }

    void add(std::unique_ptr<Transfer> transfer) {
        {
            std::lock_guard lock(m_mutex);
            m_new.push_back(std::move(transfer));
        }
        curl_multi_wakeup(m_multi);
    }

private:
    void run() {
        while (!m_quit) {
            for (auto& transfer : takeNew()) {
                curl_multi_add_handle(m_multi, transfer->easy);
                m_running[transfer->easy] = std::move(transfer);
            }
            int count = 0;  // libcurl requires it, but nothing here reads it
            curl_multi_perform(m_multi, &count);
            while (CURLMsg* message = curl_multi_info_read(m_multi, &count))
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            // Waits for data. `curl_multi_wakeup` ends this earlier.
            constexpr int longestWait = 1000;  // milliseconds
            curl_multi_poll(m_multi, nullptr, 0, longestWait, nullptr);
        }
    }

    std::vector<std::unique_ptr<Transfer>> takeNew() {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_new, {});
    }

    void finish(CURL* easy, CURLcode result);

    CURLM* m_multi;
    std::mutex m_mutex;
    std::vector<std::unique_ptr<Transfer>> m_new;
    std::map<CURL*, std::unique_ptr<Transfer>> m_running;
    std::atomic<bool> m_quit = false;
    std::thread m_thread;  // last: it uses all of the above
};

// Only the main thread uses these values.
std::unique_ptr<Worker> worker;
int lastId = 0;
// The `done` of each open request, by its id.
std::map<int, std::function<void(const HttpResponse&)>> waiting;

void arrived(int id, const HttpResponse& response) {
    auto done = waiting.extract(id);  // empty after `endFetches`
    if (!done.empty() && done.mapped()) done.mapped()(response);
}

void Worker::finish(CURL* easy, CURLcode result) {
    curl_multi_remove_handle(m_multi, easy);
    std::unique_ptr<Transfer> transfer = std::move(m_running.extract(easy).mapped());
    HttpResponse& response = transfer->response;
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    if (status) response.status = int(status);
    if (result != CURLE_OK)
        response.error = transfer->error[0] ? transfer->error : curl_easy_strerror(result);
    runOnMainThread([id = transfer->id, response = std::move(response)] { arrived(id, response); });
}

}  // namespace

void fetch(HttpRequest request, std::function<void(const HttpResponse&)> done) {
    if (!worker) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        worker = std::make_unique<Worker>();
    }
    auto transfer = std::make_unique<Transfer>(++lastId, std::move(request));
    prepare(*transfer);
    waiting[transfer->id] = std::move(done);
    worker->add(std::move(transfer));
}

void setAddress(void* curl, const std::string& url) {
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    // Otherwise a transfer that is cancelled or takes too long first waits for the name server: 10 s or more if
    // that is silent.
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // An address may contain a player's key, so an encrypted request is only redirected to encrypted ones.
    const bool isEncrypted = strncasecmp(url.c_str(), "https:", 6) == 0;
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, isEncrypted ? "https" : "http,https");

    static const std::string certificates = readShipped("cacert.pem").value_or("");
    if (certificates.empty()) return;
    curl_blob bytes{const_cast<char*>(certificates.data()), certificates.size(), CURL_BLOB_NOCOPY};
    curl_easy_setopt(curl, CURLOPT_CAINFO_BLOB, &bytes);
}

bool isFetching() { return !waiting.empty(); }

void endFetches() {
    worker.reset();
    // Empties the list first: objects that are deleted with their callbacks may use it.
    std::exchange(waiting, {}).clear();
}

}  // namespace engine
