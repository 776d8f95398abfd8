#include "Classes/Logic/Update/AssetsManagerEx.h"

#include <curl/curl.h>
#include <sys/stat.h>
#include <unzip.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/UserDefaults.h"
#include "engine/net/Http.h"
#include "engine/scene/Scheduler.h"

namespace UserDefaults = engine::UserDefaults;

namespace {

constexpr const char* Installed = "qz-current-version-code";
constexpr const char* Downloaded = "qz-downloaded-version-code";  // but not unpacked yet
constexpr const char* TotalSize = "qz-downloaded-totalsize";
constexpr const char* Source = "qz-downloaded-source";  // the package whose download has begun

constexpr long Stalled = 5;  // seconds without data until a download fails
constexpr size_t PieceSize = 8'192;

// Statuses of an HTTP server.
constexpr long WholeFile = 200, PartOfFile = 206, NoSuchPart = 416;
constexpr long NotRequested = -1;  // no request was sent, since the file couldn't be created
// Returns the status with which a server sends the file from this byte on.
long statusFrom(long long byte) { return byte > 0 ? PartOfFile : WholeFile; }

long long sizeOf(const std::string& file) { return std::max<int64_t>(0, engine::fileSize(file)); }

// Writes the zip's current entry to a new file, which replaces the old one if its checksum is right.
bool unpackFile(unzFile zip, const std::string& target) {
    if (unzOpenCurrentFile(zip) != UNZ_OK) return false;
    const std::string beside = target + ".new";
    std::FILE* file = std::fopen(beside.c_str(), "wb");
    char piece[PieceSize];
    int got = 0;
    bool good = file != nullptr;
    while (good && (got = unzReadCurrentFile(zip, piece, sizeof piece)) > 0)
        good = std::fwrite(piece, 1, size_t(got), file) == size_t(got);
    good = good && got == 0;
    if (file) good = std::fclose(file) == 0 && good;
    good = unzCloseCurrentFile(zip) == UNZ_OK && good;
    if (good && std::rename(beside.c_str(), target.c_str()) == 0) return true;
    std::remove(beside.c_str());
    return false;
}

// Unpacks the zip's current entry, which is a file or a folder. Refuses one that would be outside of
// `folder`.
bool unpackEntry(unzFile zip, const std::string& folder) {
    char text[512];
    unz_file_info64 entry{};
    if (unzGetCurrentFileInfo64(zip, &entry, text, sizeof text, nullptr, 0, nullptr, 0) != UNZ_OK ||
        entry.size_filename >= sizeof text)
        return false;
    const std::string name(text, entry.size_filename), target = folder + name;
    bool good = engine::staysInside(name);
    if (good && name.back() == '/')
        good = mkdir(target.c_str(), 0755) == 0 || std::filesystem::is_directory(target);
    else if (good)
        good = unpackFile(zip, target);
    if (!good) engine::log("package: can't unpack %s", name.c_str());
    return good;
}

}  // namespace

AssetsManagerEx::AssetsManagerEx(std::string folder, Delegate* delegate)
    : m_folder(std::move(folder)), m_file(m_folder + "qz-res-package.zip"), m_delegate(delegate) {
    engine::Scheduler::schedule(bind(this, &AssetsManagerEx::deliver));
}

AssetsManagerEx::~AssetsManagerEx() {
    m_stop = true;
    if (m_thread.joinable()) m_thread.join();
}

std::string AssetsManagerEx::getVersion() { return UserDefaults::text(Installed); }

void AssetsManagerEx::setVersion(const std::string& version) {
    UserDefaults::set(Installed, version);
    UserDefaults::flush();
}

void AssetsManagerEx::setPackage(const std::string& address, const std::string& version) {
    if (m_running) return;
    m_address = address;
    m_version = version;
}

void AssetsManagerEx::update() {
    if (m_running || m_address.find(".zip") == std::string::npos) return;
    if (m_thread.joinable()) m_thread.join();
    m_received = double(sizeOf(m_file));
    m_total = UserDefaults::number(TotalSize);
    m_percent = -1;
    m_running = true;
    m_thread = std::thread([this] {
        AssetsManagerExDownloadAndUncompress();
        m_running = false;
    });
}

int AssetsManagerEx::GetPercent() const {
    return m_total > 0 ? std::clamp(int(m_received * 100 / m_total), 0, 100) : 0;
}

void AssetsManagerEx::post(std::function<void(Delegate&)> message) {
    std::lock_guard guard(m_lock);
    m_messages.push_back(std::move(message));
}

void AssetsManagerEx::deliver(float) {
    std::function<void(Delegate&)> message;
    {
        std::lock_guard guard(m_lock);
        if (m_messages.empty()) return;
        message = std::move(m_messages.front());
        m_messages.pop_front();
    }
    message(*m_delegate);
}

void AssetsManagerEx::postPercent(int percent) {
    if (percent == m_percent || percent < 0) return;
    m_percent = percent;
    post([percent](Delegate& d) { d.onProgress(percent); });
}

// --- On the thread

void AssetsManagerEx::AssetsManagerExDownloadAndUncompress() {
    const bool isDownloaded = UserDefaults::text(Downloaded) == m_version && sizeOf(m_file) > 0;
    if (!isDownloaded) {
        post([](Delegate& d) { d.onUpdateStatus(Delegate::Downloading); });
        if (!downLoad()) return;
        UserDefaults::set(Downloaded, m_version);
        UserDefaults::flush();
    }

    post([](Delegate& d) { d.onUpdateStatus(Delegate::Unpacking); });
    const bool unpacked = uncompress();
    if (m_stop) return;  // the package isn't deleted, so that the next update can unpack it
    // After a failure the package is downloaded again.
    if (unpacked) UserDefaults::set(Installed, m_version);
    for (const char* key : {Downloaded, Source}) UserDefaults::set(key, "");
    UserDefaults::set(TotalSize, 0.0);
    UserDefaults::flush();
    std::remove(m_file.c_str());
    if (unpacked)
        post([](Delegate& d) { d.onSuccess(); });
    else
        post([](Delegate& d) { d.onError(Delegate::Uncompress); });
}

bool AssetsManagerEx::downLoad() {
    // Deletes the downloaded part of another package.
    const std::string source = m_version + ' ' + m_address;
    if (UserDefaults::text(Source) != source) {
        std::remove(m_file.c_str());
        UserDefaults::set(Source, source);
        UserDefaults::set(TotalSize, 0.0);
        UserDefaults::flush();
        m_total = 0;
    }

    long status = 0;
    const long long begun = sizeOf(m_file);
    bool good = transfer(begun, status);
    // The server can't continue from there: the file has changed, for example, or is already complete. So
    // this begins anew.
    if (!good && !m_stop && begun > 0 && (status == WholeFile || status == NoSuchPart))
        good = transfer(0, status);
    if (!good && !m_stop && status != NotRequested) post([](Delegate& d) { d.onError(Delegate::Network); });
    return good;
}

struct AssetsManagerEx::Download {
    AssetsManagerEx& manager;
    CURL* curl;
    std::FILE* file;
    long long from;

    // Whether the server sends the requested part of the package, not a redirection or an error page.
    bool isPackage() const {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        return status == statusFrom(from);
    }

    static size_t write(char* bytes, size_t size, size_t count, void* self) {
        auto& download = *static_cast<Download*>(self);
        if (!download.isPackage()) return 0;  // ends the transfer
        return std::fwrite(bytes, size, count, download.file) * size;
    }

    static int progress(void* self, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t) {
        auto& download = *static_cast<Download*>(self);
        AssetsManagerEx& manager = download.manager;
        if (manager.m_stop) return 1;  // ends the transfer
        if (expected <= 0 || !download.isPackage()) return 0;
        const auto total = double(expected + download.from);
        manager.m_received = double(received + download.from);
        if (manager.m_total != total) {
            manager.m_total = total;
            UserDefaults::set(TotalSize, total);
            UserDefaults::flush();
        }
        manager.postPercent(int(manager.m_received * 100 / total));
        return 0;
    }
};

// Downloads the file from byte `from` on. Sets `status` to the status of the server's answer. `NotRequested`:
// no request was sent, and the error has already been reported.
bool AssetsManagerEx::transfer(long long from, long& status) {
    std::FILE* file = std::fopen(m_file.c_str(), from > 0 ? "ab" : "wb");
    if (!file) {
        status = NotRequested;
        post([](Delegate& d) { d.onError(Delegate::CreateFile); });
        return false;
    }
    CURL* curl = curl_easy_init();
    Download download{*this, curl, file, from};
    engine::setAddress(curl, m_address);
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, Stalled);
    curl_easy_setopt(curl, CURLOPT_RESUME_FROM_LARGE, curl_off_t(from));
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Download::write);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &download);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, Download::progress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &download);
    const CURLcode result = curl_easy_perform(curl);
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_cleanup(curl);
    const bool written = std::fclose(file) == 0;
    if (result != CURLE_OK) engine::log("package: %s (status %ld)", curl_easy_strerror(result), status);
    return result == CURLE_OK && written && status == statusFrom(from);
}

bool AssetsManagerEx::uncompress() {
    unzFile zip = unzOpen64(m_file.c_str());
    unz_global_info64 info{};
    bool good = zip && unzGetGlobalInfo64(zip, &info) == UNZ_OK;
    for (uint64_t i = 0; good && !m_stop && i < info.number_entry; ++i) {
        postPercent(int(i * 100 / info.number_entry));
        good = unpackEntry(zip, m_folder);
        const bool isLast = i + 1 == info.number_entry;
        if (good && !isLast) good = unzGoToNextFile(zip) == UNZ_OK;
    }
    if (zip) unzClose(zip);
    if (good) postPercent(100);
    return good && !m_stop;
}
