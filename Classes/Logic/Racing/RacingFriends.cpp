#include "Classes/Logic/Racing/RacingFriends.h"

#include <initializer_list>

#include "Classes/Logic/Friends/FacePictures.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

PerAccount<RacingFriends> racingFriends{PlayerHub::Clear::RacingFriends};

namespace {

Signal<int64_t> changed;

FacePictures& faces() {
    static FacePictures pictures([](int64_t userId) { changed(userId); });
    return pictures;
}

// The width and height of friends' pictures in the partner's app, in pixels.
int faceSize() { return partnerApp() == PartnerApp::Messenger ? 40 : 46; }

// The path of a friend's picture, without the ending of the file name.
std::string faceFile(int64_t userId) {
    return engine::formatText("%sFace/%lld_%d_%d", engine::writablePath(), userId, faceSize(), faceSize());
}

// Returns the file with the friend's picture. Tries the endings in this order; empty: no such file exists.
std::string findFace(int64_t userId, std::initializer_list<const char*> endings) {
    for (const char* ending : endings)
        if (const std::string file = faceFile(userId) + ending; engine::exists(file)) return file;
    return {};
}

void refreshBadge() { City::recount(TipMail); }

void InitRacingSNSFriends(const MSG_RESP_RACINGSNSFRIEND& m) {
    const auto asked = Message::entries(m.asked, m.askedCount);
    const auto friends = Message::entries(m.friends, m.offerCount);
    racingFriends->asked = {asked.begin(), asked.end()};
    racingFriends->offers.clear();
    for (size_t i = 0; i < friends.size(); ++i) racingFriends->offers[friends[i]] = m.offers[i];
    refreshBadge();
}

void Server_RespBroadCastRacingTimes(const MSG_RESP_BROADCASTRACINGTIME& m) {
    racingFriends->offers[m.friendId] = m.count;
    refreshBadge();
}

}  // namespace

PartnerApp partnerApp() {
    // The kinds of accounts, as the partner's login numbers them. Some kinds belong to neither app.
    switch (GetMainPlayer()->partner.kind) {
        case 1:
        case 3: return PartnerApp::Messenger;
        case 2:
        case 4: return PartnerApp::Chat;
        default: return PartnerApp::None;
    }
}

void RacingFriends::onChange(std::function<void(int64_t)> listener) { changed.listen(std::move(listener)); }

std::string RacingFriends::faceOf(int64_t userId) { return findFace(userId, {".jpg", ".png"}); }

const MSG_RESP_VELMORAFRIENDINFO* RacingFriends::GetVelmoraFriendInfo(int64_t userId) const {
    if (const auto known = m_friends.find(userId); known != m_friends.end()) return &known->second;
    RequestVelmoraFriendInfo(userId);
    return nullptr;
}

void RacingFriends::Server_RespVelmoraFriendInfo(const MSG_RESP_VELMORAFRIENDINFO& m) {
    m_friends.insert_or_assign(m.userId, m);
    if (faces().isWaiting(m.userId)) return;
    // Pictures of the last two types are never shown, but needn't be downloaded again.
    if (findFace(m.userId, {".jpg", ".png", ".bmp", ".gif"}).empty())
        faces().fetch({.userId = m.userId,
                       .url = text(m.picture) + "/" + std::to_string(faceSize()),
                       .file = faceFile(m.userId),
                       .addsType = true});
    const bool isFound = m.result == 0;
    if (isFound) changed(m.userId);
}

void RacingFriends::DoRequestAcceptRacingNum(int64_t friendId, uint16_t value) {
    RequestAcceptRacingNum(friendId, value);
    ++accepted;
    offers.erase(friendId);
    refreshBadge();
}

void RacingFriends::newDay() {
    if (offers.empty()) return;
    offers.clear();
    accepted = 0;
}

void InstallRacingFriends() {
    Messages::on<MSG_RESP_RACINGSNSFRIEND>(InitRacingSNSFriends);
    Messages::on<MSG_RESP_BROADCASTRACINGTIME>(Server_RespBroadCastRacingTimes);
    Messages::on(*racingFriends, &RacingFriends::Server_RespVelmoraFriendInfo);
}
