#include "Classes/UI/Base/ShadeFrame.h"

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr float fadeSeconds = 0.1f;
constexpr Color3 lit{255, 255, 255}, shaded{112, 112, 112};  // of windows; `shaded`: as behind the shade
}  // namespace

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
    if (!m_picture) return;
    m_picture->stopActions();
    m_picture->setColor(lit);
    layout()->GetRoot()->addChild(m_picture, -1);
}

void ShadeFrame::Vanish(bool animated) {
    if (!IsShow()) return;
    m_pImgBkg->stopActions();
    if (!animated) return vanished();
    const Ptr<Call> end = Call::create(bind(this, &ShadeFrame::vanished));
    if (!showsPicture()) {
        m_pImgBkg->run(Sequence::create({FadeOut::create(fadeSeconds), end}));
        return;
    }
    // A picture stays until the question has closed: the window that it shows may return then. It lights up in
    // front of the shade, so that the town around it stays as dark as it is.
    layout()->GetRoot()->reorder(m_picture, 1);
    m_picture->setColor(shaded);
    m_picture->run(TintTo::create(fadeSeconds, lit));
    m_pImgBkg->run(Sequence::create({Delay::create(2 * fadeSeconds), end}));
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
        }
        m_picture->draw(window->layout()->GetRoot());
    }
}

// A tap beside a pop-up only closes the chat's emoji.
void ShadeFrame::_btnClick(D_Control*) { Screens::close("EmojiWorldFrame", false); }
