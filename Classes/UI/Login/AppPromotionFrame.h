// A picture that advertises another application. It is fetched once and kept.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/PictureCache.h"

class D_Image;

class AppPromotionFrame : public FormBase {
public:
    AppPromotionFrame() : FormBase("AppPromotion.xml") {}
    static AppPromotionFrame* Instance() { return single<AppPromotionFrame>(); }

    void Show() override;
    // Once a run, to players who have found their feet and nothing else to look at. True when it is shown.
    bool AutoShow();
    void SetAutoShow(bool shown) { m_bAutoShown = shown; }
    // After the promotion has become known.
    void DownImg();

protected:
    void _initUI() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _clickEvt(D_Control*);
    void showPicture();

    PictureCache m_pictures{"AppPromotion",
                            [this](const std::string&) {
                                if (IsShow()) showPicture();
                            },
                            30};
    D_Image* m_pAppImg = nullptr;
    bool m_bAutoShown = false;
};
