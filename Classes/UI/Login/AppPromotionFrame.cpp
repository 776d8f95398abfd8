#include "Classes/UI/Login/AppPromotionFrame.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

namespace {

constexpr uint32_t MostPowerOfBeginners = 299;  // battle power

AppPromotion& promotion() { return InfoFeeds::Instance()->promotion; }
bool hasPicture() { return !promotion().picture.empty() && engine::exists(promotion().picture); }

}  // namespace

void AppPromotionFrame::_initUI() {
    FormBase::_initUI();
    find(m_pAppImg, "AppImg");
    m_pAppImg->SetEnabled(true);
    m_pAppImg->SetZoomEnable(false);
    onClick(m_pAppImg, &AppPromotionFrame::_clickEvt);
}

void AppPromotionFrame::DownImg() {
    AppPromotion& offer = promotion();
    const size_t fileName = offer.image.rfind('/') + 1;  // where the file's name begins in the address
    const bool hasExtension = offer.image.find('.', fileName) != std::string::npos;
    if (!offer.isOffered() || !hasExtension) return;
    offer.picture = m_pictures.fileOf(offer.image);
    m_pictures.get(offer.image);
}

void AppPromotionFrame::showPicture() {
    if (hasPicture()) m_pAppImg->SetImage(promotion().picture);
}

void AppPromotionFrame::Show() {
    FormBase::Show();
    showPicture();
    m_bAutoShown = true;
    if (hasPicture()) g_nAppLastNoticeTime = engine::Time::calendar();
}

bool AppPromotionFrame::AutoShow() {
    const bool wasOpen = m_bAutoShown || m_pFrame;  // the layout is loaded when the window first opens
    const bool isBusy =
        StepManager::Instance()->IsRunning() || GameLogic::Instance()->GetState() != StateMainCity;
    const bool isBeginner = ownBattlePower() <= MostPowerOfBeginners;
    if (wasOpen || isBusy || isBeginner || !promotion().isOffered() || !hasPicture()) return false;
    // Not by `Show`, so that the picture doesn't count as seen today.
    FormBase::Show();
    showPicture();
    return true;
}

void AppPromotionFrame::_clickEvt(D_Control*) {
    Close(true);
    PlatformImpl::getInstance()->OpenGrowserSkip(promotion().clickUrl);
}

void AppPromotionFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    // Lets the service count the players who have closed the picture. A tap on the picture itself isn't
    // reported.
    engine::fetch({InfoFeeds::promotionAddress()}, [](const engine::HttpResponse&) {});
}
