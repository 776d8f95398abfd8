#include "Classes/Logic/scene/node/EffectNode.h"

#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

uint8_t byteOf(float value) { return uint8_t(std::clamp(int(value), 0, 255)); }

}  // namespace

EffectNode::EffectNode() : m_sprite(Sprite::create()) { addChild(m_sprite); }

void EffectNode::setVisible(bool visible) {
    if (m_wait <= 0) INode::setVisible(visible);
}

// --- Playing

void EffectNode::Play(int status) {
    StopFlashing();
    if (m_wait <= 0) start(status);
}

void EffectNode::start(int id) {
    // Undoes what the steps of an earlier play have changed.
    if (m_scale == Point())
        m_scale = {getScaleX(), getScaleY()};
    else
        setScale(m_scale.x, m_scale.y);
    m_sprite->setScale(m_mirrored ? -1 : 1, 1);
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    m_status = status ? id : -1;
    if (!status) return;

    float unit = NodeManager::GetInstance()->inverseScale();
    m_sprite->setPosition(unit * float(m_info->base.offsetX), unit * float(m_info->base.offsetY));
    showPicture(*status);
    m_sprite->stopActions();
    unschedule(bind(this, &EffectNode::runFade));
    m_pending = 0;
    const auto* list = m_info->entry<EffectStepsEntry>(id);
    if (!list) return;
    for (const EffectStepsEntry::Step& step : list->steps) {
        runStep(step);
        if (m_wait > 0) return;  // after the wait, the list begins anew
    }
    if (m_info->blendSource > 0) m_sprite->setBlend(m_info->blendSource, m_info->blendDestination);
}

void EffectNode::showPicture(const NodeStatus& status) {
    if (m_info->Type == NodeType::AnimatedEffect) {
        if (const NodeStatus* frames = m_info->status(0)) Animator::GetInstance()->StartPlay(this, *frames);
        return;
    }
    Texture* texture = Animator::GetInstance()->GetTexture(status);
    m_sprite->setVisible(texture);
    if (texture) m_sprite->init(texture);
}

void EffectNode::stop() {
    stopActions();
    m_sprite->stopActions();
    m_sprite->setVisible(false);
    unschedule(bind(this, &EffectNode::runFade));
    unschedule(bind(this, &EffectNode::runWait));
    m_wait = std::min(m_wait, 0.f);
}

void EffectNode::ResumeActions() {
    stopActions();
    m_sprite->stopActions();
    if (m_wait > 0) schedule(bind(this, &EffectNode::runWait));
    Play(m_status);
}

float EffectNode::MoveTo(float, float x, float y) {
    if (!m_info || m_info->statuses.size() < 2) {
        turnOrFace(x, y);
        return 0;
    }
    m_mirrored = Facing::mirrored(facing);
    facing = int8_t(Facing::drawn(facing));
    Play(facing);
    return 0;
}

void EffectNode::runAction(FiniteAction* action) {
    ++m_pending;
    m_sprite->run(Sequence::create(action, Call::create(bind(this, &EffectNode::end))));
}

void EffectNode::end() {
    if (--m_pending <= 0) reportPlayStop();
}

// --- Updates of each frame

void EffectNode::startFade(const Fade& fade) {
    m_fade = fade;
    showFade();
    schedule(bind(this, &EffectNode::runFade));
}

void EffectNode::showFade() {
    if (m_info->blendSource > 0) {
        m_sprite->setBlend(m_info->blendSource, m_info->blendDestination);
        m_sprite->setOpacityModifyRGB(true);
    }
    m_sprite->setOpacity(byteOf(m_fade.alpha));
}

void EffectNode::runFade(float dt) {
    Fade& f = m_fade;
    f.alpha += f.speed * dt;
    bool over = false;
    if (f.speed < 0 && f.alpha <= f.low) {
        over = f.rounds > 0 && --f.rounds == 0;
        f.speed = -f.speed;
        f.alpha = f.low;
    } else if (f.speed > 0 && f.alpha >= f.high) {
        f.speed = -f.speed;
        f.alpha = f.high;
    }
    showFade();
    if (!over) return;
    unschedule(bind(this, &EffectNode::runFade));
    end();
}

void EffectNode::runWait(float dt) {
    m_wait -= dt;
    if (m_wait > 0) return;
    m_wait = -1;
    unschedule(bind(this, &EffectNode::runWait));
    m_sprite->setVisible(true);
    Play(m_status);
}
