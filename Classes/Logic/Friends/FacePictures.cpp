#include "Classes/Logic/Friends/FacePictures.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

std::string FacePictures::typeOf(const std::string& picture) {
    constexpr size_t shortest = 9;  // shorter data are no picture
    if (picture.size() < shortest) return "bmp";
    const std::string begin = picture.substr(0, 10);
    const auto has = [&](const char* name) { return begin.find(name) != begin.npos; };
    if (has("PNG") || has("png")) return "png";
    if (begin.starts_with("\xFF\xD8")) return "jpg";
    return begin.starts_with("GIF") ? "gif" : "bmp";
}

bool FacePictures::isWaiting(int64_t userId) const {
    return std::ranges::find(m_waiting, userId, &Face::userId) != m_waiting.end();
}

void FacePictures::fetch(Face face) {
    if (isWaiting(face.userId)) return;
    m_waiting.push_back(std::move(face));
    next();
}

void FacePictures::next() {
    if (m_isFetching || m_waiting.empty()) return;
    m_isFetching = true;
    const Face face = m_waiting.front();
    m_waiting.pop_front();
    // The function has a copy of `face`, since the lists can change until the picture arrives.
    engine::fetch({.url = face.url, .connectSeconds = 3}, [this, face](const engine::HttpResponse& response) {
        m_isFetching = false;
        if (!response.ok())
            engine::log("faces: no picture of %lld: %s", static_cast<long long>(face.userId),
                        response.error.c_str());
        else if (!response.body.empty())
            keep(face, response.body);
        next();
    });
}

void FacePictures::keep(const Face& face, const std::string& picture) {
    engine::makeFolder(face.file.substr(0, face.file.rfind('/')));
    const std::string ending = face.addsType ? "." + typeOf(picture) : "";
    if (engine::writeFile(face.file + ending, picture)) m_saved(face.userId);
}
