// Fetches a package of resources and unpacks it, on a thread of its own: a download that broke off goes on
// from where it stopped, and what is unpacked replaces shipped files through the search paths.
#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <string>
#include <thread>

#include "engine/base/Ref.h"

// Hears how it goes, on the main thread, one message a frame.
class AssetsManagerExDelegateProtocol {
public:
    enum ErrorCode { CreateFile = 0, Network = 1, Uncompress = 3 };
    enum UpdateStatus { Downloading = 0, Unpacking = 2 };

    virtual ~AssetsManagerExDelegateProtocol() = default;
    virtual void onError(ErrorCode) {}
    virtual void onProgress(int) {}  // percent of the present status
    virtual void onSuccess() {}
    virtual void onUpdateStatus(UpdateStatus) {}
};

class AssetsManagerEx : public engine::Ref {
public:
    // The folder ends in "/" and must be there.
    AssetsManagerEx(std::string folder, AssetsManagerExDelegateProtocol* delegate);
    ~AssetsManagerEx() override;

    void setPackage(const std::string& address, const std::string& version);
    // Nothing while it runs, or without the address of a zip.
    void update();
    int GetPercent() const;

    // Of the installed package; empty when there is none.
    static std::string getVersion();
    static void setVersion(const std::string& version);
    static void deleteVersion() { setVersion({}); }

private:
    using Delegate = AssetsManagerExDelegateProtocol;
    struct Download;

    void post(std::function<void(Delegate&)> message);
    void deliver(float);
    void postPercent(int percent);

    // On the thread.
    void AssetsManagerExDownloadAndUncompress();
    bool downLoad();
    bool transfer(long long from, long& status);
    bool uncompress();

    std::string m_folder, m_file, m_address, m_version;
    Delegate* m_delegate;

    std::thread m_thread;
    std::atomic<bool> m_running = false, m_stop = false;
    std::atomic<double> m_received = 0, m_total = 0;  // bytes
    int m_percent = -1;                               // as posted last

    std::mutex m_lock;
    std::deque<std::function<void(Delegate&)>> m_messages;
};
