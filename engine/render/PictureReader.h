// Reads and unpacks pictures beside the game, so that no frame has to wait for those that were expected.
#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/render/Image.h"

namespace engine {

struct ReadPicture {
    Ptr<Image> image;  // null when missing or broken
    Rect filled;       // see Texture::getFilledPart
};
ReadPicture readPicture(const std::string& path);

class PictureReader {
public:
    static PictureReader& shared();
    ~PictureReader();

    // By its name: where the file lies is found there, too.
    void preload(const std::string& file);
    bool isReading();  // some of what was expected
    // At once when it has been read; else it is read here and now.
    ReadPicture take(const std::string& file, const std::string& path);
    void forget();  // what nobody has taken; its thread ends until the next wish

private:
    void end();
    void work();
    void makeRoom();

    std::mutex m_lock;
    std::condition_variable m_wanted, m_done;
    std::deque<std::string> m_queue;           // some have been taken before their turn
    std::unordered_set<std::string> m_queued;  // those that haven't
    std::string m_current;
    struct Ready {
        std::string path;
        ReadPicture picture;
    };
    std::vector<std::string> m_searchPaths;
    std::unordered_map<std::string, Ready> m_ready;
    std::deque<std::string> m_read;  // oldest first; some have been taken
    size_t m_bytes = 0;              // that they fill
    bool m_ends = false;
    std::thread m_thread;  // begins with the first wish
};

}  // namespace engine
