/*
 * Answers a request for a picture from the device's folder, or else queues its address. `get`
 * starts a fetch only if the queue was empty; from then on each response stores its picture, takes
 * its address off the queue and starts the next fetch. An address that failed leaves the queue as
 * well, so a later `get` tries it again.
 */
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
    constexpr char deleteCharacter = '\x7f';
    // Without the cast, bytes from 0x80 on, as in UTF-8 names, would be negative where `char` is
    // signed, and so count as below the space.
    const bool hasStrangeCharacter = std::ranges::any_of(
        name, [](char c) { return c == '\\' || uint8_t(c) < ' ' || c == deleteCharacter; });
    const bool isFolder = name.find_first_not_of('.') == std::string::npos;  // ".", ".." or empty
    if (hasStrangeCharacter || isFolder) return {};
    return GetWritablePath() + m_folder + "/" + name;
}

std::string PictureCache::get(const std::string& address) {
    const std::string file = fileOf(address);
    // An address without a usable name ends here, so the queue holds only those for which `fileOf`
    // returns a path.
    if (file.empty() || engine::exists(file)) return file;
    if (std::ranges::find(m_queue, address) != m_queue.end()) return {};
    m_queue.push_back(address);
    if (m_queue.size() == 1) fetchNext();
    return {};
}

void PictureCache::fetchNext() {
    if (m_queue.empty()) return;
    const engine::HttpRequest request{
        .url = m_queue.front(), .connectSeconds = m_seconds, .readSeconds = m_seconds};
    engine::fetch(request, [this](const engine::HttpResponse& response) {
        const std::string address = m_queue.front();
        CreateFolder(m_folder);
        // Only pictures are stored, since an error page would never be replaced.
        if (response.ok() && engine::Image::create(response.body) &&
            engine::writeFile(fileOf(address), response.body))
            m_arrived(address);
        else
            engine::log("%s: no picture from %s", m_folder.c_str(), address.c_str());
        // The address stays in the queue until here, so that `get` starts no second fetch if `m_arrived`
        // calls it.
        m_queue.pop_front();
        fetchNext();
    });
}
