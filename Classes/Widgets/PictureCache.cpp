#include "Classes/Widgets/PictureCache.h"

#include <algorithm>

#include "Classes/Platform/base/Helpers.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/render/Image.h"

std::string PictureCache::fileOf(const std::string& address) const {
    const size_t slash = address.rfind('/');
    const std::string name = slash == std::string::npos ? "" : address.substr(slash + 1);
    const bool strange =
        std::ranges::any_of(name, [](char c) { return c == '\\' || uint8_t(c) < ' ' || c == '\x7f'; });
    if (strange || name.find_first_not_of('.') == std::string::npos) return {};
    return GetWritablePath() + m_folder + "/" + name;
}

std::string PictureCache::get(const std::string& address) {
    const std::string file = fileOf(address);
    if (file.empty() || engine::exists(file)) return file;
    if (std::ranges::find(m_queue, address) != m_queue.end()) return {};
    m_queue.push_back(address);
    if (m_queue.size() == 1) fetchNext();
    return {};
}

void PictureCache::fetchNext() {
    if (m_queue.empty()) return;
    engine::fetch({m_queue.front(), m_seconds, m_seconds}, [this](const engine::HttpResponse& response) {
        const std::string address = m_queue.front();
        CreateFolder(m_folder);
        // Only pictures are stored: an error page would stay there for ever.
        if (response.ok() && engine::Image::create(response.body) &&
            engine::writeFile(fileOf(address), response.body))
            m_arrived(address);
        else
            engine::log("%s: no picture from %s", m_folder.c_str(), address.c_str());
        // Stays in the queue until here, so that `get` starts no second fetch if `m_arrived` calls it.
        m_queue.pop_front();
        fetchNext();
    });
}
