// Pictures that a service names by their addresses. Each is fetched once and then lies in a folder of the
// device; they come one after the other.
//
//     PictureCache m_pictures{"GiftBag", [this](const std::string& address) { redraw(); }};
//     const std::string file = m_pictures.get(address);        empty: it isn't there yet
#pragma once

#include <deque>
#include <functional>
#include <string>

class PictureCache {
public:
    // Waits so many seconds for the service.
    PictureCache(std::string folder, std::function<void(const std::string& address)> arrived,
                 double seconds = 3)
        : m_folder(std::move(folder)), m_arrived(std::move(arrived)), m_seconds(seconds) {}

    // The picture's file. When it isn't there: empty, and it is fetched.
    std::string get(const std::string& address);
    // Where the picture belongs; empty when the address names no file.
    std::string fileOf(const std::string& address) const;

private:
    void fetchNext();

    std::string m_folder;
    std::function<void(const std::string&)> m_arrived;
    double m_seconds;
    std::deque<std::string> m_queue;  // the first is on its way
};
