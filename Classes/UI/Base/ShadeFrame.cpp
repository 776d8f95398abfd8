#include "Classes/UI/Base/ShadeFrame.h"

#include "Classes/Platform/base/Screens.h"
#include "Classes/Widgets/D_Image.h"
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
}

void ShadeFrame::Vanish(bool animated) {
    if (!IsShow()) return;
    m_pImgBkg->stopActions();
    if (animated)
        m_pImgBkg->run(Sequence::create(
            {FadeOut::create(fadeSeconds), Call::create(bind(this, &ShadeFrame::vanished))}));
    else
        vanished();
}

// Beside a pop-up there is nothing to touch; only the chat's emoji go away.
void ShadeFrame::_btnClick(D_Control*) { Screens::close("EmojiWorldFrame", false); }
