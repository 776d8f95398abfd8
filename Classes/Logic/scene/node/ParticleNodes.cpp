#include "Classes/Logic/scene/node/ParticleNodes.h"

#include <climits>

#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/ParticleTool.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/SpriteBatch.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int foremost = INT_MAX;

const ParticleEntry* entryOf(const NodeInfo* info, int status) {
    const auto* entry = info ? info->entry<ParticleEntry>(status) : nullptr;
    return entry && !entry->settings.empty() ? entry : nullptr;
}

}  // namespace

// --- ExplodeNode

void ExplodeNode::Play(int status) {
    const ParticleEntry* entry = entryOf(m_info, status);
    if (!entry) return;
    m_running = entry->settings.size() > 1 ? 2 : 1;
    for (int i = 0; i < m_running; ++i) {
        const ParticleSettings& settings = i ? entry->settings.back() : entry->settings.front();
        if (!m_bursts[i]) {
            m_bursts[i] = ParticleTool::create(settings, bind(this, &ExplodeNode::burstEnded));
            addChild(m_bursts[i]);
        }
        m_bursts[i]->SetSettings(settings);
        m_bursts[i]->Play(entry->count);
    }
}

bool ExplodeNode::burstEnded(ParticleTool*) {
    if (--m_running == 0) reportPlayStop();
    return true;
}

// --- FountainNode

void FountainNode::Play(int count) {
    const ParticleEntry* entry = entryOf(m_info, 0);
    if (!entry) return;
    if (!m_burst) {
        m_burst = ParticleTool::create(entry->settings[0], bind(this, &FountainNode::burstEnded));
        addChild(m_burst);
    }
    m_burst->SetSettings(entry->settings[0]);
    m_burst->Play(std::max<int>(std::min<int>(count, entry->most), entry->least));
}

// --- SimpleParticleNode

void SimpleParticleNode::Play(int status) {
    if (!entryOf(m_info, status)) status = 0;
    m_entry = entryOf(m_info, status);
    m_status = m_entry ? status : -1;
    if (!m_entry) return;
    if (m_delay >= 0 && m_entry->DelayTime != 0) {
        float seconds = m_entry->DelayTime;
        m_delay = seconds > 0 ? seconds : random01() * -seconds;
        Scheduler::schedule(bind(this, &SimpleParticleNode::runDelay));
        return;
    }
    m_offset = {};
    m_stepsLeft = -1;
    if (m_entry->NodeType == ParticleEntry::AlongLine) layLine();
    removeChildren();
    AddParticle();
    m_repeats = m_entry->Interval > 0;
    if (!m_repeats) return;
    m_untilNext = m_entry->Interval;
    Scheduler::schedule(bind(this, &SimpleParticleNode::repeat));
}

void SimpleParticleNode::runDelay(float dt) {
    m_delay -= dt * QZ_SAME_NAME::ActionManager::GetInstance()->GetSpeedUp();
    if (m_delay > 0) return;
    m_delay = -1;
    Scheduler::unschedule(bind(this, &SimpleParticleNode::runDelay));
    Play(m_status);
}

// Computes the steps along a line: `Dis` along its longer side, and in proportion along the other.
void SimpleParticleNode::layLine() {
    float dx = m_entry->dx, dy = m_entry->dy, longer = std::max(std::abs(dx), std::abs(dy));
    float length = m_entry->Dis;
    if (length <= 0 || longer <= 0) return;
    m_step = Point{dx, dy} * (length / longer);
    m_stepsLeft = std::max(int(longer / length + 0.5f) - 1, 0);
}

void SimpleParticleNode::AddParticle() {
    const ParticleSettings& settings = m_entry->settings[0];
    auto* tool = ParticleTool::create(settings, bind(this, &SimpleParticleNode::burstEnded));
    tool->setPosition(Point{float(settings.x), float(settings.y)} + m_offset);
    addChild(tool);
    tool->Play(m_entry->count);
}

void SimpleParticleNode::repeat(float dt) {
    m_untilNext -= dt * QZ_SAME_NAME::ActionManager::GetInstance()->GetSpeedUp();
    if (m_untilNext > 0) return;
    m_untilNext = m_entry->Interval;
    if (m_stepsLeft >= 0) {
        if (m_stepsLeft-- <= 0) {
            m_repeats = false;
            m_stepsLeft = 0;
            Scheduler::unschedule(bind(this, &SimpleParticleNode::repeat));
            return;
        }
        m_offset = m_offset + m_step;
    }
    AddParticle();
}

bool SimpleParticleNode::burstEnded(ParticleTool* tool) {
    if (m_entry->Interval > 0)
        tool->remove();  // a series never reports its end
    else
        reportPlayStop();
    return true;
}

void SimpleParticleNode::onEnter() {
    OwnPaceNode::onEnter();
    if (m_repeats) Scheduler::schedule(bind(this, &SimpleParticleNode::repeat));
}

void SimpleParticleNode::onExit() {
    Scheduler::unschedule(bind(this, &SimpleParticleNode::repeat));
    OwnPaceNode::onExit();
}

// --- ChimneyNode

void ChimneyNode::Play(int status) {
    stop();
    m_entry = m_info ? m_info->entry<ChimneyEntry>(status) : nullptr;
    m_batch = m_entry ? SpriteBatch::create(m_entry->SmokeFileName) : nullptr;
    if (!m_batch) return;
    m_status = status;
    m_sincePuff = 0;
    Sprite* still = Sprite::create(m_batch->getTexture());  // a puff that stays at the chimney
    InitSmoke(*still);
    addChild(still, foremost);
    addChild(m_batch);
}

void ChimneyNode::stop() {
    m_batch = nullptr;
    m_puffs.clear();
    removeChildren();
}

void ChimneyNode::onEnter() {
    INode::onEnter();
    schedule(bind(this, &ChimneyNode::smoke));
}

void ChimneyNode::InitSmoke(Sprite& puff) const {
    auto somewhere = [this] { return m_entry->Randomdx >= 1 ? float(randomInt() % m_entry->Randomdx) : 0; };
    puff.setScale(m_entry->BeginScale);
    puff.setOpacity(byteOf(m_entry->BeginAlpha));
    float x = somewhere();
    puff.setPosition(x, somewhere());
}

ChimneyNode::Puff& ChimneyNode::freePuff() {
    for (Puff& puff : m_puffs)
        if (!puff.used) return puff;
    Sprite* sprite = Sprite::create(m_batch->getTexture());
    m_batch->addChild(sprite, foremost - int(m_puffs.size()));  // drawn behind the older ones
    float range = m_entry->RightX - m_entry->LeftX;
    m_puffs.push_back({sprite, m_entry->LeftX + range * random01()});
    return m_puffs.back();
}

void ChimneyNode::smoke(float dt) {
    if (!m_batch || m_entry->WhiteSmokeDuration <= 0) return;
    const ChimneyEntry& e = *m_entry;
    float part = dt / e.WhiteSmokeDuration;
    for (Puff& puff : m_puffs) {
        if (!puff.used) continue;
        Sprite& sprite = *puff.sprite;
        puff.alpha += part * (e.EndAlpha - e.BeginAlpha);
        puff.used = puff.alpha > e.EndAlpha;
        sprite.setVisible(puff.used);
        if (!puff.used) continue;
        sprite.setPosition(sprite.getPosition() + Point{puff.drift, e.WhiteSmokeMoveLen} * part);
        sprite.setScale(sprite.getScale() + part * (e.EndScale - e.BeginScale));
        sprite.setOpacity(byteOf(puff.alpha));
    }
    m_sincePuff += dt;
    if (m_sincePuff < e.PopInterval) return;
    m_sincePuff = 0;
    for (int i = 0; i < e.SmokeNum; ++i) {
        Puff& puff = freePuff();
        puff.used = true;
        puff.alpha = e.BeginAlpha;
        puff.sprite->setVisible(true);
        InitSmoke(*puff.sprite);
    }
}

// --- ParticleNode

void ParticleNode::Play(int status) {
    stop();
    m_status = status;
    auto* system = m_info ? ParticleSystem::create("animation/particle/" + m_info->file) : nullptr;
    if (!system) return;
    system->setScale(2 * NodeManager::GetInstance()->inverseScale());
    m_left = system->getDuration();
    if (m_left != -1) {
        m_left = std::max(m_left, system->getLife());
        system->setRemovedWhenFinished(true);
        Scheduler::schedule(bind(this, &ParticleNode::count));
    }
    addChild(system);
}

void ParticleNode::count(float dt) {
    m_left -= dt;
    if (m_left > 0) return;
    stop();
    PlayEndCallback();
}

void ParticleNode::stop() {
    Scheduler::unschedule(bind(this, &ParticleNode::count));
    removeChildren();
}

void ParticleNode::ResumeActions() {
    stop();
    if (m_left != -1)
        PlayEndCallback();
    else
        Play(m_status);
}
