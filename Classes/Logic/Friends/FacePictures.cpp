#include "Classes/Logic/Friends/FacePictures.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

std::string FacePictures::typeOf(const std::string& picture) {
    constexpr size_t shortest = 9, begins = 10;
    if (picture.size() < shortest) return "bmp";
    const std::string begin = picture.substr(0, begins);
    for (const char* png : {"png", "PNG"})
        if (begin.find(png) != begin.npos) return "png";
    if (begin.starts_with("\xFF\xD8")) return "jpg";
    return begin.starts_with("GIF") ? "gif" : "bmp";
}

bool FacePictures::isWaiting(int64_t who) const {
    return std::ranges::find(m_waiting, who, &Face::who) != m_waiting.end();
}

void FacePictures::fetch(Face face) {
    if (isWaiting(face.who)) return;
    m_waiting.push_back(std::move(face));
    next();
}

void FacePictures::next() {
    if (m_isFetching || m_waiting.empty()) return;
    m_isFetching = true;
    const Face face = m_waiting.front();
    m_waiting.pop_front();
    // A copy of `face`, since the lists can change until the picture arrives.
    engine::fetch({.url = face.url, .connectSeconds = 3}, [this, face](const engine::HttpResponse& response) {
        m_isFetching = false;
        if (!response.ok())
            engine::log("faces: no picture of %lld: %s", static_cast<long long>(face.who),
                        response.error.c_str());
        else if (!response.body.empty())
            keep(face, response.body);
        next();
    });
}

void FacePictures::keep(const Face& face, const std::string& picture) {
    engine::makeFolder(face.file.substr(0, face.file.rfind('/')));
    if (engine::writeFile(face.typed ? face.file + "." + typeOf(picture) : face.file, picture))
        m_arrived(face.who);
}
