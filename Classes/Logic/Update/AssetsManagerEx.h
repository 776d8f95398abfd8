// Downloads a package of resources and unpacks it, on a thread of its own. An interrupted download continues
// where it stopped, if the server can do that. Unpacked files replace those that shipped with the game, since
// the search paths find them first.
#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

#include "engine/base/Ref.h"

// Gets the progress on the main thread, at most one call per frame.
class AssetsManagerExDelegateProtocol {
public:
    enum ErrorCode { CreateFile = 0, Network = 1, Uncompress = 3 };
    enum UpdateStatus { Downloading = 0, Unpacking = 2 };

    virtual ~AssetsManagerExDelegateProtocol() = default;
    virtual void onError(ErrorCode) {}
    virtual void onProgress(int) {}  // percent of the current status
    virtual void onSuccess() {}
    virtual void onUpdateStatus(UpdateStatus) {}
};

class AssetsManagerEx : public engine::Ref {
public:
    // `folder` ends in "/", and has to exist. `delegate` has to live as long as this object.
    AssetsManagerEx(std::string folder, AssetsManagerExDelegateProtocol* delegate);
    ~AssetsManagerEx() override;

    // Sets the package that `update` installs. Does nothing while an update is running.
    void setPackage(const std::string& address, const std::string& version);
    // Starts the update. Does nothing while one is running, or if the address doesn't name a zip.
    void update();
    int GetPercent() const;  // how many percent of the package are downloaded

    // The version that was installed or set last; empty: none yet.
    static std::string getVersion();
    static void setVersion(const std::string& version);
    static void deleteVersion() { setVersion({}); }

private:
    using Delegate = AssetsManagerExDelegateProtocol;
    struct Download;

    void deliver(float);  // each frame: sends the delegate the oldest of `m_messages`

    // These functions run on `m_thread`.
    // Lets the main thread call `message` with the delegate.
    void post(std::function<void(Delegate&)> message);
    void postPercent(int percent);  // does nothing if the percentage hasn't changed
    void AssetsManagerExDownloadAndUncompress();
    // These three return false if they have failed or were stopped.
    bool downLoad();
    bool transfer(long long from, long& status);  // downloads from byte `from` on; sets the HTTP status
    bool uncompress();

    std::string m_folder, m_file;  // `m_folder`: where files are unpacked; `m_file`: the downloaded package
    std::string m_address, m_version;  // address and version of the package to install
    Delegate* m_delegate;

    std::thread m_thread;
    std::atomic<bool> m_running = false, m_stop = false;
    std::atomic<double> m_received = 0, m_total = 0;  // bytes of the package: received so far, and in all
    int m_percent = -1;                               // what `postPercent` has sent last

    std::mutex m_lock;  // protects `m_messages`
    std::deque<std::function<void(Delegate&)>> m_messages;
};
