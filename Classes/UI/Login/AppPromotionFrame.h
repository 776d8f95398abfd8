// Shows a picture that advertises another app. It is downloaded once, and then stored.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/PictureCache.h"

class D_Image;

class AppPromotionFrame : public FormBase {
public:
    AppPromotionFrame() : FormBase("AppPromotion.xml") {}
    static AppPromotionFrame* Instance() { return single<AppPromotionFrame>(); }

    void Show() override;
    // Shows the promotion in the town, to players who are no beginners, unless it was already open since the
    // start of the game. Returns whether it was shown.
    bool AutoShow();
    void SetAutoShow(bool shown) { m_bAutoShown = shown; }  // each login sets it to false
    // Downloads the picture. Called once the promotion is known.
    void DownImg();

protected:
    void _initUI() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _clickEvt(D_Control*);  // opens the page of the app
    void showPicture();

    static constexpr double WaitSeconds = 30;  // how long to wait for the service
    PictureCache m_pictures{"AppPromotion",
                            [this](const std::string&) {
                                if (IsShow()) showPicture();
                            },
                            WaitSeconds};
    D_Image* m_pAppImg = nullptr;
    bool m_bAutoShown = false;  // whether `Show` was called since the last login
};
