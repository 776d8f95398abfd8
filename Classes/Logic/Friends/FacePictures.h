// Downloads pictures of people, one after the other, and saves them as files.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>

class FacePictures {
public:
    struct Face {
        int64_t userId = 0;
        std::string url;
        std::string file;       // the path where the picture is saved
        bool addsType = false;  // the file gets an ending that depends on the picture, such as ".png"
    };
    // `saved`: called when the picture of a user has been saved.
    explicit FacePictures(std::function<void(int64_t userId)> saved) : m_saved(std::move(saved)) {}

    void fetch(Face face);
    bool isWaiting(int64_t userId) const;  // whether his picture is queued; false while it is downloaded
    // Cancels the waiting downloads. The current one still finishes.
    void clear() { m_waiting.clear(); }

    // Returns the picture's type by its first bytes: "png", "jpg", "gif", or "bmp" for all others.
    static std::string typeOf(const std::string& picture);

private:
    void next();
    void keep(const Face& face, const std::string& picture);

    std::function<void(int64_t)> m_saved;
    std::deque<Face> m_waiting;
    bool m_isFetching = false;
};
