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

enum OfferStatus { Unknown = -1, VideoLoads = 1, NoVideo = 2 };
constexpr uint32_t TextVideoLoads = 38900, TextNoVideo = 38901;
constexpr int VideoPlacement = 1;

constexpr uint32_t EditionsWithVideos[] = {4072713305, 4071993305};

int offerStatus = Unknown;

}  // namespace

bool IsTapJoyPlacementContentVideoOfferOpen() {
    return clientConfig().offerWall && GameLogic::Instance()->serverConfig().shown.videoOffers &&
           std::ranges::count(EditionsWithVideos, g_GameID) && offerStatus != NoVideo;
}

void MyReqTapJoyPlacementVideoOffer() {
    if (IsTapJoyPlacementContentVideoOfferOpen())
        PlatformImpl::getInstance()->TapjoyLink(ownId(), VideoPlacement);
}

void OnPlacementContentStatus(int status) {
    offerStatus = status;
    if (status == VideoLoads) say(TextVideoLoads);
    if (status == NoVideo) say(TextNoVideo);
    offersChanged(status == NoVideo);
}

void ResetTapJoyStatus() {
    offerStatus = Unknown;
    offersChanged(true);
}

bool IsLiveWebcastOpen() { return GameLogic::Instance()->serverConfig().shown.liveWebcast; }

// The web page is made for one version of the game. The server's configuration sets it, or else the build.
bool IsHeroPropWebShowOpen() {
    const std::string& said = GameLogic::Instance()->serverConfig().heroPageVersion;
    return !clientConfig().homePage.empty() &&
           (said.empty() ? buildText("heroPageVersion") : said) == PlatformImpl::getInstance()->GameVersion();
}

void GotoHeroPropWebShow() { PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().homePage); }

bool IsInstagrameOpen() {
    for (const Json::Value& product : buildSettings()["instagramEditions"])
        if (product.isUInt() && product.asUInt() == g_GameID) return true;
    return false;
}
