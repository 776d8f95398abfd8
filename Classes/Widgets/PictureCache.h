// Fetches pictures that a service offers at their addresses, one after the other. Each is then stored in a
// folder of the device, so that it is fetched only once.
//
//     PictureCache m_pictures{"GiftBag", [this](const std::string& address) { redraw(); }};
//     const std::string file = m_pictures.get(address);        empty: it isn't there yet
//
// A cache has to exist until its last picture has arrived, as members of screens do.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <utility>

class PictureCache {
public:
    // `folder` is in the game's writable folder. `arrived` is called once a picture is stored. `seconds` is
    // how long to wait for the service.
    PictureCache(std::string folder, std::function<void(const std::string& address)> arrived,
                 double seconds = 3)
        : m_folder(std::move(folder)), m_arrived(std::move(arrived)), m_seconds(seconds) {}

    // Returns the path of the picture's file. If it isn't there yet, fetches it and returns an empty text.
    std::string get(const std::string& address);
    // Returns the path at which the picture is or will be stored; empty if the address contains no file name.
    std::string fileOf(const std::string& address) const;

private:
    void fetchNext();

    std::string m_folder;
    std::function<void(const std::string&)> m_arrived;
    double m_seconds;
    std::deque<std::string> m_queue;  // addresses; the first one is being fetched
};
