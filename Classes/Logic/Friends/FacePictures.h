// Pictures of people from outside: fetched one after the other, and kept as files.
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
        std::string file;  // where it goes; an ending is added when `typed`
        bool typed = false;
    };
    explicit FacePictures(std::function<void(int64_t who)> arrived) : m_arrived(std::move(arrived)) {}

    void fetch(Face face);
    bool isWaiting(int64_t who) const;
    // Whoever waits. What is under way still arrives.
    void clear() { m_waiting.clear(); }

    // By what the first bytes say: png, jpg, gif or bmp.
    static std::string typeOf(const std::string& picture);

private:
    void next();
    void keep(const Face& face, const std::string& picture);

    std::function<void(int64_t)> m_arrived;
    std::deque<Face> m_waiting;
    bool m_isFetching = false;
};
