#include "engine/render/PictureReader.h"

#include <algorithm>

namespace engine {

namespace {
// Nobody reads on before some of it has been taken.
constexpr size_t MostBytes = 48 << 20;
}  // namespace

PictureReader& PictureReader::shared() {
    static PictureReader reader;
    return reader;
}

PictureReader::~PictureReader() {
    {
        std::lock_guard guard(m_lock);
        m_ends = true;
    }
    m_wanted.notify_all();
    if (m_thread.joinable()) m_thread.join();
}

void PictureReader::expect(const std::string& path) {
    std::lock_guard guard(m_lock);
    if (m_current == path || m_ready.contains(path) ||
        std::find(m_queue.begin(), m_queue.end(), path) != m_queue.end())
        return;
    m_queue.push_back(path);
    if (!m_thread.joinable()) m_thread = std::thread([this] { work(); });
    m_wanted.notify_one();
}

ReadPicture PictureReader::take(const std::string& path) {
    {
        std::unique_lock guard(m_lock);
        std::erase(m_queue, path);
        m_done.wait(guard, [&] { return m_current != path; });
        if (auto ready = m_ready.extract(path)) {
            m_bytes -= ready.mapped().image->size();
            m_wanted.notify_one();
            return std::move(ready.mapped());
        }
    }
    return readPicture(path);
}

void PictureReader::forget() {
    std::unique_lock guard(m_lock);
    m_queue.clear();
    m_done.wait(guard, [&] { return m_current.empty(); });
    m_ready.clear();
    m_bytes = 0;
}

void PictureReader::work() {
    std::unique_lock guard(m_lock);
    for (;;) {
        m_wanted.wait(guard, [&] { return m_ends || (!m_queue.empty() && m_bytes < MostBytes); });
        if (m_ends) return;
        m_current = std::move(m_queue.front());
        m_queue.pop_front();
        guard.unlock();
        ReadPicture picture = readPicture(m_current);
        guard.lock();
        if (picture.image) {
            m_bytes += picture.image->size();
            m_ready[m_current] = std::move(picture);
        }
        m_current.clear();
        m_done.notify_all();
    }
}

}  // namespace engine
