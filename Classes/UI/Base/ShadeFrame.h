// Darkens what is behind an exclusive window, and takes the touches there.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "engine/render/RenderTexture.h"

class D_Image;

class ShadeFrame : public BaseFrame {
public:
    static ShadeFrame* Instance() { return single<ShadeFrame>(); }

    void Show() override;
    void Close(bool animated = false) override;
    // Called before a question that closes the other windows: a picture of them stays visible behind it.
    void keepInSight();
    bool showsPicture() const { return m_picture && m_picture->getParent(); }
    // Closes the shade. If `animated`, it fades out before.
    void Vanish(bool animated);

private:
    friend class BaseFrame;
    ShadeFrame() : BaseFrame("shade.xml") {}
    void _initUI() override;
    void _btnClick(D_Control*);  // closes the emojis of the chat; other windows stay open
    void vanished() { Close(false); }
    void forgetPicture();

    D_Image* m_pImgBkg = nullptr;
    engine::Ptr<engine::RenderTexture> m_picture;  // of the windows behind a question; null without one
};
