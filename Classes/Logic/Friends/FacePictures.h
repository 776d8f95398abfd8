// Downloads pictures of people, one after the other, and saves them as files.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>

class FacePictures {
public:
    struct Face {
        int64_t who = 0;
        std::string url;
        std::string file;  // where it is saved; `typed` adds the ending
        bool typed = false;
    };
    explicit FacePictures(std::function<void(int64_t who)> arrived) : m_arrived(std::move(arrived)) {}

    void fetch(Face face);
    bool isWaiting(int64_t who) const;
    // Cancels the waiting downloads. The current one still finishes.
    void clear() { m_waiting.clear(); }

    // Returns the picture's type from its first bytes: png, jpg, gif or bmp.
    static std::string typeOf(const std::string& picture);

private:
    void next();
    void keep(const Face& face, const std::string& picture);

    std::function<void(int64_t)> m_arrived;
    std::deque<Face> m_waiting;
    bool m_isFetching = false;
};
