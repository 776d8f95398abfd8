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
    // Shows it once per start of the game, to players who are no beginners and have nothing else to look at.
    // Returns whether it was shown.
    bool AutoShow();
    void SetAutoShow(bool shown) { m_bAutoShown = shown; }
    // Downloads the picture, once the promotion is known.
    void DownImg();

protected:
    void _initUI() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _clickEvt(D_Control*);
    void showPicture();

    static constexpr double WaitSeconds = 30;  // how long to wait for the service
    PictureCache m_pictures{"AppPromotion",
                            [this](const std::string&) {
                                if (IsShow()) showPicture();
                            },
                            WaitSeconds};
    D_Image* m_pAppImg = nullptr;
    bool m_bAutoShown = false;
};
