#include <algorithm>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/PlatformImpl.h"

namespace {

enum OfferStatus { Unknown = -1, VideoLoads = 1, NoVideo = 2 };  // numbers of the advertising service
enum : uint32_t { TextVideoLoads = 38900, TextNoVideo = 38901 };

constexpr uint32_t EditionsWithVideos[] = {4072713305, 4071993305};  // by `g_GameID`

int offerStatus = Unknown;  // an `OfferStatus`, or another number of the service

}  // namespace

bool IsTapJoyPlacementContentVideoOfferOpen() {
    return clientConfig().offerWall && GameLogic::Instance()->serverConfig().shown.videoOffers &&
           std::ranges::count(EditionsWithVideos, g_GameID) && offerStatus != NoVideo;
}

void MyReqTapJoyPlacementVideoOffer() {
    constexpr int video = 1;  // 1: shows a video; 0: shows a list of offers
    if (IsTapJoyPlacementContentVideoOfferOpen()) PlatformImpl::getInstance()->TapjoyLink(ownId(), video);
}

void OnPlacementContentStatus(int status) {
    offerStatus = status;
    if (status == VideoLoads) say(TextVideoLoads);
    if (status == NoVideo) say(TextNoVideo);
    offersChanged(status == NoVideo);
}

void ResetTapJoyStatus() {
    offerStatus = Unknown;
    constexpr bool noVideo = true;  // also true if the game doesn't know, as here
    offersChanged(noVideo);
}

bool IsLiveWebcastOpen() { return GameLogic::Instance()->serverConfig().shown.liveWebcast; }

// The web page is made for one version of the game. The server's configuration sets it, or else the build.
bool IsHeroPropWebShowOpen() {
    if (clientConfig().homePage.empty()) return false;
    std::string version = GameLogic::Instance()->serverConfig().heroPageVersion;
    if (version.empty()) version = buildText("heroPageVersion");
    return version == PlatformImpl::getInstance()->GameVersion();
}

void GotoHeroPropWebShow() { PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().homePage); }

bool IsInstagrameOpen() {
    for (const Json::Value& product : buildSettings()["instagramEditions"])
        if (product.isUInt() && product.asUInt() == g_GameID) return true;
    return false;
}
