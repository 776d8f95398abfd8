#include "Classes/Logic/scene/node/EffectNode.h"

#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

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

    const float unit = NodeManager::GetInstance()->inverseScale();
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
    m_info->blend(*m_sprite);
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
    m_wait = std::min(m_wait, 0.f);  // ends the wait, if there is one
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
    m_sprite->run(Sequence::create(action, Call::create(bind(this, &EffectNode::actionEnded))));
}

void EffectNode::actionEnded() {
    if (--m_pending <= 0) reportPlayStop();
}

// --- Updates of each frame

void EffectNode::startFade(const Fade& fade) {
    m_fade = fade;
    showFade();
    schedule(bind(this, &EffectNode::runFade));
}

void EffectNode::showFade() {
    m_info->blend(*m_sprite);
    if (m_info->hasBlend()) m_sprite->setOpacityModifyRGB(true);
    m_sprite->setOpacity(byteOf(m_fade.alpha));
}

void EffectNode::runFade(float dt) {
    Fade& fade = m_fade;
    fade.alpha += fade.speed * dt;
    bool isOver = false;
    if (fade.speed < 0 && fade.alpha <= fade.low) {
        isOver = fade.rounds == 1;
        if (fade.rounds > 0) --fade.rounds;
        fade.speed = -fade.speed;
        fade.alpha = fade.low;
    } else if (fade.speed > 0 && fade.alpha >= fade.high) {
        fade.speed = -fade.speed;
        fade.alpha = fade.high;
    }
    showFade();
    if (!isOver) return;
    unschedule(bind(this, &EffectNode::runFade));
    actionEnded();
}

void EffectNode::runWait(float dt) {
    m_wait -= dt;
    if (m_wait > 0) return;
    m_wait = -1;
    unschedule(bind(this, &EffectNode::runWait));
    m_sprite->setVisible(true);
    Play(m_status);
}
