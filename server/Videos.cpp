// The videos of battles: games can upload them, and download them to watch a battle.
#include <algorithm>
#include <random>

#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/Mail.h"
#include "server/Pages.h"

namespace sample {

// Videos that games have uploaded, or that `keepVideo` has stored. In World::sharedData().
struct Films {
    static constexpr size_t Most = 30;
    std::map<uint32_t, std::string> videos;  // by id; empty until the video is stored
    uint32_t last = 0;                       // unused: the last id when ids were still counted
    auto fields() { return std::tie(videos, last); }
};
// Ids of a player's videos, the oldest first. If he has `Most`, a new one replaces his oldest.
struct OwnFilms {
    static constexpr size_t Most = 6;
    std::vector<uint32_t> ids;
    auto fields() { return std::tie(ids); }
};

uint32_t nextVideo(Account& me) {
    // Lower ids are for videos that the servers record: of raids in the mail, and of defences of guild
    // domains.
    static std::uniform_int_distribution<uint32_t> ids(1'000'000'000, INT32_MAX);
    static std::random_device chance;
    auto& videos = me.world.sharedData().get<Films>().videos;
    std::vector<uint32_t>& own = me.get<OwnFilms>().ids;
    if (own.size() >= OwnFilms::Most) {
        videos.erase(own.front());
        own.erase(own.begin());
    }
    if (videos.size() >= Films::Most) videos.erase(videos.begin());
    own.push_back(ids(chance));
    videos[own.back()] = {};
    return own.back();
}

void keepVideo(World& world, uint32_t id, std::string video) {
    auto& videos = world.sharedData().get<Films>().videos;
    if (const auto place = videos.find(id); place != videos.end()) place->second = std::move(video);
}

// Stores an uploaded video, if its id was given for a battle and has none yet. False if the id is unknown:
// the game then sends it again later.
static bool acceptUpload(World& world, uint32_t id, const std::string& video) {
    auto& videos = world.sharedData().get<Films>().videos;
    const auto place = videos.find(id);
    if (place == videos.end()) return !videoOfNight(world, id).empty();  // the servers have recorded it
    if (place->second.empty()) place->second = video;
    return true;
}

// Returns the video with this id, wherever it is stored; empty if there is none.
static std::string findVideo(World& world, uint32_t id) {
    const auto& videos = world.sharedData().get<Films>().videos;
    if (const auto uploaded = videos.find(id); uploaded != videos.end()) return uploaded->second;
    if (std::string night = videoOfNight(world, id); !night.empty()) return night;
    for (const auto& [userId, account] : world.accounts()) {
        const auto& fights = account->get<Mail>().fights;
        if (const auto fight = fights.find(id); fight != fights.end()) return fight->second.video;
    }
    return {};
}

void InstallVideos() {
    // With a `filename`, the game uploads a video. Otherwise it downloads the one with the id `video`.
    onPage("/video", [](World& world, Query& query) -> std::string {
        const auto idIn = [](const std::string& text) { return uint32_t(std::atoll(text.c_str())); };
        const std::string& name = query["filename"];
        if (name.empty()) return findVideo(world, idIn(query["video"]));
        return acceptUpload(world, idIn(name), query["video"]) ? "Thank you." : "";
    });
}

}  // namespace sample
