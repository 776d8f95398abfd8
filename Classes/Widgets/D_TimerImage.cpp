/*
 * Shows a picture through a `ProgressTimer` child, which exists only while a picture with a usable
 * size is set. `SetImage` replaces that child, so the percentage and any running animation end
 * with the old one. The percentage functions pass their work on to the child.
 */
#include "Classes/Widgets/D_TimerImage.h"

#include "engine/actions/Actions.h"
#include "engine/render/ProgressTimer.h"
#include "engine/render/Sprite.h"

using namespace engine;

D_TimerImage::D_TimerImage(float width, float height, int timerType)
    : D_Control(CtrlTimerImage), m_timerType(timerType) {
    setContentSize({width, height});
}

D_TimerImage::~D_TimerImage() = default;

void D_TimerImage::SetImage(D_CtrlImgType kind, const std::string& name) {
    if (name.empty()) return;
    ClearImage();
    m_picture = {kind, name};
    m_picture.resolve();
    Sprite* sprite = makeSprite(m_picture);
    Size size = sprite->getContentSize();
    // Guards the divisions below. `m_picture` already holds the new name here, but there is no
    // timer.
    if (size.width <= 0 || size.height <= 0) return;
    m_timer = ProgressTimer::create(sprite);
    m_timer->setAnchor({0, 0});
    // Each axis has its own factor: a 50x100 picture in a 100x100 control gets 2 and 1.
    m_timer->setScale(getContentSize().width / size.width, getContentSize().height / size.height);
    addChild(m_timer);
}

void D_TimerImage::ClearImage() {
    if (m_timer) m_timer->remove();
    m_timer = nullptr;
}

void D_TimerImage::setPercentage(float percent) {
    if (m_timer) m_timer->setPercentage(percent);
}

float D_TimerImage::getPercentage() const { return m_timer ? m_timer->getPercentage() : 0; }

void D_TimerImage::SetProgressValue(float percent, float seconds) {
    if (!m_timer) return;
    m_timer->setReverse(false);
    // An older animation would otherwise go on changing the percentage.
    m_timer->stopActions();
    if (seconds > 0)
        m_timer->run(PercentTo::create(seconds, percent));
    else
        m_timer->setPercentage(percent);
}

void D_TimerImage::RunCDTime(float seconds, const EventHandler& ended) {
    if (!m_timer) return;
    m_timer->setReverse(true);  // so that the picture vanishes clockwise
    m_timer->stopActions();
    // If `SetProgressValue` or another `RunCDTime` stops this sequence early, `ended` isn't
    // called.
    m_timer->run(Sequence::create(PercentFromTo::create(seconds, 100, 0),
                                  Call::create(bind(this, [this, ended] { ended(this); }))));
}

void D_TimerImage::setOpacity(uint8_t opacity) {
    if (m_timer) m_timer->setOpacity(opacity);
}

D_Control* D_TimerImage::Clone() {
    auto* copy = makeControl<D_TimerImage>(getContentSize().width, getContentSize().height, m_timerType);
    copy->SetImage(m_picture.kind, m_picture.name);
    // Needs the timer from `SetImage`. A running animation isn't copied, only its present
    // percentage.
    copy->setPercentage(getPercentage());
    copy->AttributeClone(this);
    return copy;
}
