#include "engine/render/PictureReader.h"

#include "engine/files/Files.h"

namespace engine {

namespace {
constexpr size_t MostBytes = 48 << 20;  // the greatest size of all pictures in `m_ready` together

// Larger than any texture, since sprites may show parts beside it, which repeat its edge.
constexpr float Far = 1'000'000;

// The part of a picture that has to be drawn, since pixels of zeros change nothing. One more row on each side
// is for the filter.
Rect filledPart(const Image& image) {
    const int width = image.getWidth(), height = image.getHeight();
    if (!image.hasAlpha()) return everywhere();
    const auto isFilled = [](uint32_t pixel) { return pixel != 0; };
    int left = width, right = 0, top = height, bottom = 0;
    for (int y = 0; y < height; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(image.pixels() + size_t(y) * image.rowBytes());
        const int first = int(std::find_if(row, row + width, isFilled) - row);
        if (first == width) continue;
        const auto last =
            std::find_if(std::reverse_iterator(row + width), std::reverse_iterator(row + right), isFilled);
        left = std::min(left, first);
        right = int(last.base() - row);
        top = std::min(top, y);
        bottom = y + 1;
    }
    if (bottom == 0) return everywhere();
    const float x = left > 1 ? float(left - 1) : -Far, y = top > 1 ? float(top - 1) : -Far;
    return {x, y, (right < width - 1 ? float(right + 1) : Far) - x,
            (bottom < height - 1 ? float(bottom + 1) : Far) - y};
}

}  // namespace

Rect everywhere() { return {-Far, -Far, 2 * Far, 2 * Far}; }

ReadPicture readPicture(const std::string& path) {
    const auto bytes = readPath(path);
    ReadPicture picture{Ptr<Image>::adopt(bytes ? Image::decode(*bytes) : nullptr), {}};
    if (!picture.image) return picture;
    if (picture.image->becomesPremultiplied()) picture.image->premultiply();
    picture.filled = filledPart(*picture.image);
    picture.image->addAlpha();
    return picture;
}

PictureReader& PictureReader::shared() {
    static PictureReader reader;
    return reader;
}

PictureReader::~PictureReader() { end(); }

void PictureReader::end() {
    {
        std::lock_guard guard(m_lock);
        m_ends = true;
    }
    m_wanted.notify_all();
    if (m_thread.joinable()) m_thread.join();
    m_ends = false;
}

void PictureReader::preload(const std::string& file) {
    std::lock_guard guard(m_lock);
    if (m_current == file || m_ready.contains(file) || !m_queued.insert(file).second) return;
    m_queue.push_back(file);
    m_searchPaths = searchPaths();
    if (!m_thread.joinable()) m_thread = std::thread([this] { work(); });
    m_wanted.notify_one();
}

bool PictureReader::isReading() {
    std::lock_guard guard(m_lock);
    return !m_current.empty() || !m_queued.empty();
}

ReadPicture PictureReader::take(const std::string& file, const std::string& path) {
    {
        std::unique_lock guard(m_lock);
        m_queued.erase(file);
        m_done.wait(guard, [&] { return m_current.empty() || m_current != file; });  // `file` may be empty
        if (auto ready = m_ready.extract(file)) {
            m_bytes -= ready.mapped().picture.image->size();
            // Meanwhile another file of that name may have appeared in an earlier search path.
            if (ready.mapped().path == path) return std::move(ready.mapped().picture);
        }
    }
    return readPicture(path);
}

void PictureReader::forget() {
    end();
    m_queue.clear();
    m_queued.clear();
    m_ready.clear();
    m_order.clear();
    m_bytes = 0;
}

// Drops the oldest pictures if all together are too large, since some are never taken.
void PictureReader::makeRoom() {
    while (!m_order.empty()) {
        const auto oldest = m_ready.find(m_order.front());
        if (oldest != m_ready.end()) {
            if (m_bytes <= MostBytes) return;
            m_bytes -= oldest->second.picture.image->size();
            m_ready.erase(oldest);
        }
        m_order.pop_front();
    }
}

void PictureReader::work() {
    std::unique_lock guard(m_lock);
    for (;;) {
        m_wanted.wait(guard, [&] { return m_ends || !m_queue.empty(); });
        if (m_ends) return;
        std::string next = std::move(m_queue.front());
        m_queue.pop_front();
        if (!m_queued.erase(next)) continue;  // `take` has read it meanwhile
        m_current = std::move(next);
        const std::vector<std::string> folders = m_searchPaths;
        guard.unlock();
        const std::string path = fullPath(m_current, folders);
        ReadPicture picture = readPicture(path);
        guard.lock();
        if (picture.image) {
            m_bytes += picture.image->size();
            m_ready[m_current] = {path, std::move(picture)};
            m_order.push_back(m_current);
            makeRoom();
        }
        m_current.clear();
        m_done.notify_all();
    }
}

}  // namespace engine
