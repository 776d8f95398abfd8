// Reads and unpacks pictures in another thread before they are needed, so that frames seldom wait for them.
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
// Reads a picture at once, on any thread, and prepares it for a texture: with 4 bytes a pixel, and
// premultiplied if it is a PNG.
ReadPicture readPicture(const std::string& path);
// Returns the value of `filled` for a picture that has to be drawn as a whole.
Rect everywhere();

class PictureReader {
public:
    static PictureReader& shared();
    ~PictureReader();

    // Queues a picture for the other thread, which also searches for the file, by its name.
    void preload(const std::string& file);
    bool isReading();  // whether preloaded pictures are still being read
    // Returns the picture that was preloaded as `file`, or else reads it now. Waits if it is just being read.
    // `path`: where the file is now.
    ReadPicture take(const std::string& file, const std::string& path);
    void forget();  // drops pictures that weren't taken; ends the thread until the next `preload`

private:
    void end();
    void work();
    void makeRoom();

    std::mutex m_lock;  // guards the values below, which both threads use
    // `m_wanted`: a name was queued, or the thread has to end. `m_done`: a picture has been read.
    std::condition_variable m_wanted, m_done;
    std::deque<std::string> m_queue;           // names to be read; some may have been taken meanwhile
    std::unordered_set<std::string> m_queued;  // the names that still have to be read
    std::string m_current;                     // the name that is being read, or empty
    struct Ready {
        std::string path;
        ReadPicture picture;
    };
    std::vector<std::string> m_searchPaths;          // a copy for the other thread
    std::unordered_map<std::string, Ready> m_ready;  // pictures that were read, and wait for `take`, by name
    // Names of read pictures, oldest first; `take` may have removed some from `m_ready`.
    std::deque<std::string> m_order;
    size_t m_bytes = 0;  // size of all pictures in `m_ready`
    bool m_ends = false;
    std::thread m_thread;  // runs from a `preload` until `forget`
};

}  // namespace engine
