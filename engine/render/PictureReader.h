// Reads and unpacks pictures beside the game, so that no frame has to wait for those that were expected.
#pragma once

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <thread>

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

    void expect(const std::string& path);
    // At once when it has been read; else it is read here and now.
    ReadPicture take(const std::string& path);
    void forget();  // what nobody has taken

private:
    void work();

    std::mutex m_lock;
    std::condition_variable m_wanted, m_done;
    std::deque<std::string> m_queue;
    std::string m_current;
    std::map<std::string, ReadPicture> m_ready;
    size_t m_bytes = 0;  // that they fill
    bool m_ends = false;
    std::thread m_thread;  // begins with the first wish
};

}  // namespace engine
