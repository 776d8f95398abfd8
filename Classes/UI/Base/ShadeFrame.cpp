#include "Classes/UI/Base/ShadeFrame.h"

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr float fadeSeconds = 0.1f;
}

void ShadeFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_pImgBkg, "ImgBkg");
    m_pImgBkg->SetReleaseTexture(false);
    onClick(m_pImgBkg, &ShadeFrame::_btnClick, Silent);
}

void ShadeFrame::Show() {
    BaseFrame::Show();
    m_pImgBkg->stopActions();
    m_pImgBkg->setVisible(true);
    m_pImgBkg->setOpacity(255);
    if (m_picture) layout()->GetRoot()->addChild(m_picture, -1);
}

void ShadeFrame::Vanish(bool animated) {
    if (!IsShow()) return;
    m_pImgBkg->stopActions();
    if (!animated) return vanished();
    // A picture stays until the question has closed: the window that it shows may return then.
    const float longer = showsPicture() ? fadeSeconds : 0;
    m_pImgBkg->run(Sequence::create({FadeOut::create(fadeSeconds), Delay::create(longer),
                                     Call::create(bind(this, &ShadeFrame::vanished))}));
}

void ShadeFrame::Close(bool animated) {
    forgetPicture();
    BaseFrame::Close(animated);
}

// Removes the picture if it is shown. A picture that was taken for the next question stays.
void ShadeFrame::forgetPicture() {
    if (!m_picture || !m_picture->getParent()) return;
    m_picture->remove();
    m_picture = nullptr;
}

void ShadeFrame::keepInSight() {
    // While all screens close, no question opens that needs the picture.
    if (FrameManager::Instance()->IsClosingAll()) return;
    // A question that follows another one has the same windows behind it.
    if (showsPicture()) return m_picture->remove();
    m_picture = nullptr;
    const Size screen = D_UI::Instance()->GetScreenSize();
    for (const BaseFrame* window : FrameManager::Instance()->GetShownFrames()) {
        if (!window->IsShow() || !window->darkensOthers()) continue;
        const bool isQuestion = window->layout()->GetRoot()->getZ() > 0;  // see `AboveOtherWindows`
        if (isQuestion) continue;
        if (!m_picture) {
            m_picture = RenderTexture::create(int(screen.width), int(screen.height));
            m_picture->setPosition(screen.width / 2, screen.height / 2);
            // The town around the windows stays dark while this shade fades out.
            if (IsShow()) m_picture->draw(layout()->GetRoot());
        }
        m_picture->draw(window->layout()->GetRoot());
    }
}

// A tap beside a pop-up only closes the chat's emoji.
void ShadeFrame::_btnClick(D_Control*) { Screens::close("EmojiWorldFrame", false); }
